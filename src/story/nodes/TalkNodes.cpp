/*
 * Shows spoken lines in a plain panel, a battle panel with two sides and a phone call, and rings
 * for a call to come. speak() or show() fills the node and keeps the script's callback in _done;
 * while that is set, the end of a touch counts as a tap. In the talk panels a tap first completes
 * a text that is still being typed, and otherwise ends the line or goes to the next one. _done is
 * emptied before it is called, so it runs once and may start new talk at once.
 */
#include "story/nodes/TalkNodes.h"

#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/Place.h"
#include "engine/Stage.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RichText.h"
#include "qel/base/ScreenLayers.h"
#include "qel/utils/Audio.h"
#include "story/RootNode.h"
#include "story/StoryContext.h"
#include "story/StoryRecipes.h"
#include "story/StoryTexts.h"

namespace qel {

namespace {

constexpr float kInterval = 0.03f;
// Marks the typing, so that it can be stopped without touching other actions of the text.
constexpr int kTyping = 65536;

// Starts the text with nothing visible. Typing that still runs from the line before is stopped, or
// two typewriters would count on the same text.
void typeInto(RichText& text, const std::string& words) {
  text.setText(words);
  text.setVisibleCharacters(0);
  text.stopActionsByTag(kTyping);
  text.run(typeWriter(kInterval).tagWith(kTyping));
}

/// True when the tap was spent on completing the text.
bool completed(RichText& text) {
  // A negative count means that all is visible, as this function leaves it. With 5 of 20
  // characters visible a tap completes the text; with 20 of 20, or with an empty text, it is free
  // for the next step.
  if (text.visibleCharacters() < 0 || text.visibleCharacters() >= text.characters()) return false;
  // Otherwise the typewriter would go on and overwrite the -1 with its own count.
  text.stopActionsByTag(kTyping);
  text.setVisibleCharacters(-1);
  return true;
}

void tapSound(Client& client) { client.get<Audio>().play("Se_Click_Common_3"); }

/// The head of the speaker in a panel of such a name.
void showHead(Node& holder, const std::string& model) {
  holder.removeChildren();
  if (!model.empty())
    holder.add(makePortrait(heroOfModel(model), holder.size().width))
        .setPosition(holder.size().width / 2, holder.size().height / 2);
}

}  // namespace

// --- a plain panel

SimpleDialogueNode::SimpleDialogueNode(RootNode& scene, std::string id, const Config&)
    : FrontNode(scene, std::move(id)) {
  addFilling(*this, loadLayout("asset/ui/SimpleDialogue.csb"));
  setVisible(false);
}

void SimpleDialogueNode::speak(const Speak& args, ActionDefinition::Done done) {
  setVisible(true);
  showHead(child("main.head"), args.modelId);
  child<Label>("main.name").setText(storyText(context(), args.name));
  typeInto(child<RichText>("main.content_label"), storyText(context(), args.content));
  _done = std::move(done);
}

bool SimpleDialogueNode::onTouch(const Touch& touch) {
  if (touch.phase != Touch::Phase::Ended || !_done) return true;
  tapSound(client());
  // The first tap during typing just completes the text; the callback waits for the next one.
  if (!completed(child<RichText>("main.content_label"))) std::exchange(_done, {})();
  return true;
}

const ActionTable& SimpleDialogueNode::table() {
  static const ActionTable kActions{{"speak", actions::make(&SimpleDialogueNode::speak)}};
  return kActions;
}

// --- in a battle

BattleDialogueNode::BattleDialogueNode(RootNode& scene, std::string id, const Config&)
    : FrontNode(scene, std::move(id)) {
  addFilling(*this, loadLayout("asset/ui/BattleDialogue.csb"));
  setVisible(false);
  // A side stays hidden until somebody speaks there.
  for (const char* side : {"left", "right"}) child(side).setVisible(false);
}

// Lights the side that speaks and darkens the other. _left and _right remember the model on each
// side, so head and name are built anew just when the model changes.
void BattleDialogueNode::speak(const Speak& args, ActionDefinition::Done done) {
  constexpr float kAside = 420;
  setVisible(true);
  std::string& shown = args.isLeft ? _left : _right;
  _speaking = &child(args.isLeft ? "left" : "right");
  Node& other = child(args.isLeft ? "right" : "left");
  other.run(tintTo(0.15f, Color::hex(0x9A98B4)));
  other.child("next_img").setVisible(false);
  _speaking->child("next_img").setVisible(true);
  _speaking->run(tintTo(0.15f, Color{}));
  if (std::exchange(shown, args.modelId) != args.modelId) {
    showHead(_speaking->child("head"), args.modelId);
    _speaking->child<Label>("name").setText(storyText(context(), args.name));
    // A side slides in when it was hidden; a later speaker on the same side takes the place
    // without moving.
    if (!_speaking->visible()) {
      _speaking->setVisible(true);
      adjustLayoutAround(*this);  // the first to speak finds a node without a size
      const Vec2 home = _speaking->position();
      // The side starts 420 outside its place, the left one to the left and the right one to the
      // right, and swings back home.
      _speaking->setPosition(home + Vec2{args.isLeft ? -kAside : kAside, 0});
      _speaking->run(qel::moveTo(0.25f, home).eased(Ease::outBack));
    }
  }
  typeInto(_speaking->child<RichText>("content_label"), storyText(context(), args.content));
  _done = std::move(done);
}

void BattleDialogueNode::hideBoth(ActionDefinition::Done done) {
  // Forgotten at once: the same model would otherwise count as unchanged in the next speak(), and
  // its side would stay hidden.
  _left.clear(), _right.clear();
  run(sequence({fadeTo(0.2f, 0), call([this, done = std::move(done)] {
                  setVisible(false);
                  // The fade ended at 0, and speak() sets no opacity, so it is restored here while
                  // the node can't be seen.
                  setOpacity(255);
                  for (const char* side : {"left", "right"}) child(side).setVisible(false);
                  done();
                })}));
}

bool BattleDialogueNode::onTouch(const Touch& touch) {
  // This also guards _speaking, which speak() sets before _done.
  if (touch.phase != Touch::Phase::Ended || !_done) return true;
  tapSound(client());
  if (!completed(_speaking->child<RichText>("content_label"))) std::exchange(_done, {})();
  return true;
}

const ActionTable& BattleDialogueNode::table() {
  static const ActionTable kActions{{"speak", actions::make(&BattleDialogueNode::speak)},
                                    {"hide", actions::make(&BattleDialogueNode::hideBoth)}};
  return kActions;
}

// --- on the phone

PhoneDialogueNode::PhoneDialogueNode(RootNode& scene, std::string id, const Config&) : FrontNode(scene, std::move(id)) {
  addFilling(*this, loadLayout("asset/ui/PhoneDialogue.csb"));
  setVisible(false);
}

/// Each end of the string has its own place.
void PhoneDialogueNode::dress(const Speak& args) {
  constexpr float kScale = 2.4f, kDepth = 70;
  struct End {
    const char* side;
    std::string model, place, name;
  };
  // Both ends begin with the model and name of the call itself, for the case that a side has no
  // line.
  End left{"left", args.modelId, "louding", args.name}, right{"right", args.modelId, getScene().getPlace(), args.name};
  for (const Line& line : args.content) {
    // Later lines overwrite earlier ones, so the last line of a side decides who stands there for
    // the whole call. Any location but "Right" counts as left.
    End& end = line.location == "Right" ? right : left;
    end.model = line.modelId;
    // A line without a name borrows that of the call if the model is the same. Otherwise it stays
    // empty, and the label below uses the text id made of the hero and "_Name".
    end.name = !line.name.empty() ? line.name : line.modelId == args.modelId ? args.name : "";
  }
  if (right.place.empty()) right.place = "court";
  for (const End& end : {left, right}) {
    Node& half = child(end.side);
    half.child<Label>("name").setText(storyText(context(), end.name.empty() ? heroOfModel(end.model) + "_Name" : end.name));
    half.child("scenery").removeChildren();
    Place& place = half.child("scenery").make<Place>(end.place, Place::View::Dialogue);
    place.setSize({RootNode::kSize.width, size().height});
    place.setPosition(half.child("scenery").size().width / 2, half.child("scenery").size().height / 2);
    half.child("puppet").removeChildren();
    Figure& figure = half.child("puppet").make<Figure>(heroOfModel(end.model), kScale);
    figure.setPosition(0, -kDepth);
    if (end.side == std::string_view("right")) figure.setScale({-1, 1});
  }
}

// Clears the slips, the bubble and the index of the last call before next() shows the first line.
void PhoneDialogueNode::speak(const Speak& args, ActionDefinition::Done done) {
  setVisible(true);
  dress(args);
  child("messages").removeChildren();
  child("message").setVisible(false);
  _lines = args.content;
  _next = 0;
  // Has to be stored before next(), which calls it at once when there are no lines.
  _done = std::move(done);
  setOpacity(0);
  run(fadeTo(0.2f, 255));
  next();
}

// Turns the line shown so far into a slip and brings the following one into the bubble. With two
// lines, speak() shows the first, a tap after typing shows the second, and the next such tap finds
// _next at 2 and ends the call.
void PhoneDialogueNode::next() {
  if (_next == _lines.size()) {
    if (const auto over = std::exchange(_done, {})) over();
    return;
  }
  constexpr std::size_t kKept = 3;
  Node& messages = child("messages");
  Node& message = child("message");
  if (_next > 0) {
    // _next still stands at the new line here, so the one before it is the line in the bubble.
    const Line& before = _lines[_next - 1];
    Node& slip = messages.add(child(before.location == "Right" ? "slip_right" : "slip_left").clone());
    slip.setVisible(true);
    slip.child<Label>("text").setText(storyText(context(), before.text));
    // One slip is added at a time, so removing the oldest is enough to keep three.
    if (messages.children().size() > kKept) messages.children().front()->remove();
  }
  const Line& line = _lines[_next++];
  message.setVisible(true);
  // The whole text is set before the layout, so the bubble is measured for all its words;
  // typeInto() sets it again below and hides the characters.
  message.child<RichText>("content_label").setText(storyText(context(), line.text));
  adjustLayout(*this);
  // After a quick tap the bubble may still be on its way. It is stopped and put back, or home
  // would be read in the middle of the flight.
  message.stopActions();
  message.returnToLayout();
  adjustLayout(*this);
  const Vec2 home = message.position();
  const bool right = line.location == "Right";
  // The bubble comes from the side of its speaker and grows while it moves.
  message.setPosition(home + Vec2{right ? 260.0f : -260.0f, 20});
  message.setScale(0.4f);
  message.run(qel::moveTo(0.25f, home).eased(Ease::outQuad));
  message.run(scaleTo(0.25f, 1).eased(Ease::outBack));
  typeInto(message.child<RichText>("content_label"), storyText(context(), line.text));
  // The half whose side agrees with `right` is speaking and gets the plain colour; the other is
  // darkened.
  for (const char* side : {"left", "right"})
    child(side).run(tintTo(0.15f, (side[0] == 'r') == right ? Color{} : Color::hex(0x8E8CA8)));
}

bool PhoneDialogueNode::onTouch(const Touch& touch) {
  if (touch.phase != Touch::Phase::Ended || !_done) return true;
  tapSound(client());
  if (!completed(child<RichText>("message.content_label"))) next();
  return true;
}

const ActionTable& PhoneDialogueNode::table() {
  static const ActionTable kActions{{"speak", actions::make(&PhoneDialogueNode::speak)}};
  return kActions;
}

PhoneDialogueTipsNode::PhoneDialogueTipsNode(RootNode& scene, std::string id, const Config&)
    : FrontNode(scene, std::move(id)) {
  addFilling(*this, loadLayout("asset/ui/PhoneTips.csb"));
  setVisible(false);
}

// Slides the notice in and answers by itself after two seconds, unless a tap comes first.
void PhoneDialogueTipsNode::show(const Show& args, ActionDefinition::Done done) {
  constexpr float kRings = 2;
  setVisible(true);
  _done = std::move(done);
  showHead(child("main.head"), args.modelId);
  child<Label>("main.caller.name").setText(storyText(context(), args.text));
  // Laid out before home is read, so the slide ends where the layout wants the panel.
  adjustLayout(*this);
  Node& main = child("main");
  const Vec2 home = main.position();
  main.setPosition(home + Vec2{0, 480});
  main.run(qel::moveTo(0.35f, home).eased(Ease::outBack));
  // The rocking waits 0.4 seconds, a little longer than the slide of 0.35.
  main.run(sequence({delay(0.4f), repeat(sequence({rock(6, 9), delay(0.15f)}), 3)}));
  // Runs on this node and not on the panel, so that stopActions() in answer() reaches it.
  run(sequence({delay(kRings), call([this] { answer(); })}));
}

// Reached by the timer or by a tap. Stopping the actions takes the timer away after an early tap,
// and a second call would find _done empty.
void PhoneDialogueTipsNode::answer() {
  stopActions();
  setVisible(false);
  if (const auto over = std::exchange(_done, {})) over();
}

bool PhoneDialogueTipsNode::onTouch(const Touch& touch) {
  if (touch.phase == Touch::Phase::Ended && _done) tapSound(client()), answer();
  return true;
}

const ActionTable& PhoneDialogueTipsNode::table() {
  static const ActionTable kActions{{"show", actions::make(&PhoneDialogueTipsNode::show)}};
  return kActions;
}

}  // namespace qel
