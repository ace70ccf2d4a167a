/*
 * Plays a call between two ends of a line, each with its own scenery and puppet. speak() copies
 * the lines, sets up both ends and shows the first line. From then on each tap that goes on calls
 * next(), which moves the last message up into the history and brings in the new one. When the
 * lines are used up, next() reports that the call is over, and `_done` is empty until another
 * speak().
 */
#include "story/nodes/PhoneDialogueNode.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/Backdrop.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RichText.h"
#include "qel/base/Client.h"
#include "qel/base/ScreenLayers.h"
#include "qel/utils/Audio.h"
#include "story/RootNode.h"
#include "story/StoryContext.h"
#include "story/StoryRecipes.h"
#include "story/StoryTexts.h"

namespace qel {

PhoneDialogueNode::PhoneDialogueNode(RootNode& scene, std::string id, const Config&) : FrontNode(scene, std::move(id)) {
  addFilling(*this, loadLayout("asset/ui/PhoneDialogue.csb"));
  setVisible(false);
}

/// The puppet at each end is the one that speaks there first.
void PhoneDialogueNode::showBothEnds(const Speak& args) {
  // The right end is at the scene's own place, or at "court" when it has none. The left end is at
  // `from`.
  const std::string own = getScene().getPlace(), home = own.empty() ? "court" : own;
  for (const bool right : {false, true}) {
    Node& scenery = child(right ? "right" : "left").child("scenery");
    scenery.removeChildren();
    addFilling(scenery, std::make_unique<Backdrop>(right ? home : args.from, Backdrop::View::Dialogue));
    // An end that never speaks gets a made-up line with the model and name of `args`.
    const auto first = std::ranges::find(_lines, right, &Line::isRight);
    showSpeaker(first != _lines.end() ? *first : Line{right ? "Right" : "Left", args.modelId, args.name});
  }
}

void PhoneDialogueNode::showSpeaker(const Line& line) {
  constexpr float kScale = 2.4f;
  const std::string side = line.isRight() ? "right" : "left", hero = heroOfModel(line.modelId);
  child<Label>(side + "_name").setText(storyText(context(), line.name.empty() ? hero + "_Name" : line.name));
  Node& puppet = child(side).child("puppet");
  // The figure carries its hero's name, so a puppet that already shows this hero is kept and not
  // built anew for each line.
  if (puppet.find(hero)) return;
  puppet.removeChildren();
  Figure& figure = puppet.make<Figure>(hero, kScale);
  figure.setName(hero);
  if (line.isRight()) figure.setScale({-1, 1});
}

void PhoneDialogueNode::speak(const Speak& args, ActionDefinition::Done done) {
  setVisible(true);
  // The lines are needed until the last tap, long after this call, and missing names are filled in
  // below, so they are copied.
  _lines = args.content;
  for (Line& line : _lines)
    if (line.name.empty() && line.modelId == args.modelId) line.name = args.name;
  showBothEnds(args);
  child("messages").removeChildren();
  child("message").setVisible(false);
  _next = 0;
  _done = std::move(done);
  setOpacity(0);
  run(fadeTo(0.2f, 255));
  // With no lines at all, this calls `done` straight away.
  next();
}

void PhoneDialogueNode::next() {
  if (_next == _lines.size()) {
    // `_done` is emptied first, so the callback can start another call without losing its own
    // `done`.
    if (const auto over = std::exchange(_done, {})) over();
    return;
  }
  constexpr std::size_t kMostMessages = 3;
  Node& messages = child("messages");
  Node& message = child("message");
  if (_next > 0) {
    const Line& before = _lines[_next - 1];
    Node& slip = messages.add(child(before.isRight() ? "slip_right" : "slip_left").clone());
    slip.setVisible(true);
    slip.child<Label>("text").setText(storyText(context(), before.text));
    // The fourth slip pushes out the oldest, so three stay.
    if (messages.children().size() > kMostMessages) messages.children().front()->remove();
  }
  // The index moves on here, so at the next call `_next - 1` is the line now shown.
  const Line& line = _lines[_next++];
  showSpeaker(line);
  client().get<Audio>().play("Se_peg");
  message.setVisible(true);
  message.child<RichText>("content_label").setText(storyMarkup(context(), line.text));
  adjustLayout(*this);
  message.stopActions();
  // A quick tap can interrupt the slide below. The message must be back at its place before `home`
  // is read, or each interruption would shift it further.
  message.returnToLayout();
  adjustLayout(*this);
  const Vec2 home = message.position();
  const bool right = line.isRight();
  // The message starts 260 towards its speaker's end and slides home while it grows.
  message.setPosition(home + Vec2{right ? 260.0f : -260.0f, 20});
  message.setScale(0.4f);
  message.run(qel::moveTo(0.25f, home).eased(Ease::outQuad));
  message.run(scaleTo(0.25f, 1).eased(Ease::outBack));
  _words.write(message.child("content_label"), message.child("next_img"));
  // The end that listens is dimmed. For a line from the right, "left" compares false with true and
  // so gets the grey tint.
  for (const char* side : {"left", "right"})
    child(side).run(tintTo(0.15f, (side[0] == 'r') == right ? Color{} : Color::hex(0x8E8CA8)));
}

bool PhoneDialogueNode::onTouch(const Touch& touch) {
  // Touches are kept from what lies below even when they do nothing here. Only a lifted finger
  // counts, and only during a call.
  if (touch.phase != Touch::Phase::Ended || !_done) return true;
  if (_words.tap([this] { next(); })) tapSound(client());
  return true;
}

const ActionTable& PhoneDialogueNode::table() {
  static const ActionTable kActions{{"speak", actions::make(&PhoneDialogueNode::speak)}};
  return kActions;
}

}  // namespace qel
