/*
 * Plays captions, asides, place cards and the board of troupes as story actions that call `done`
 * when they have run their course. Caption and aside keep `done` in a member, because hurry can
 * cut the waiting short. They empty that member before they call it, so `done` may start the next
 * text at once without its own callback being wiped. The place card and the board give `done` to
 * an action sequence instead, and run for a fixed time.
 */
#include "story/nodes/TextNodes.h"

#include "config/Strings.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/Stage.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/RichText.h"
#include "qel/base/Client.h"
#include "story/RootNode.h"
#include "story/StoryContext.h"
#include "story/StoryTexts.h"

namespace qel {

namespace {
// Tags the typing action, so that it can be stopped without touching other actions on the label.
constexpr int kTyping = 65536;
// Wraps asides, and captions whose props give no size.
constexpr float kWidth = 760;
constexpr float kInterval = 0.04f;
}  // namespace

// --- captions

TextNode::TextNode(RootNode& scene, std::string id, const Config&)
    : StageNode(scene, std::move(id)),
      _card(make<Panel>("night pinned")),
      _label(make<Label>("", Skin::text("26 center"))) {
  _label.setWrapWidth(kWidth);
  _label.setAlign(Align::Center);
  setTouchable(false);
}

void TextNode::setVolatileProps(const StageNodeProps& props) {
  StageNode::setVolatileProps(props);
  // A size of {600, 80} wraps the words at 600. The height isn't used here, since the card follows
  // the text.
  if (props.size.size() == 2) _label.setWrapWidth(props.size[0]);
  setSize({});
}

// Types the text and calls `done` after the last letter. The returned function stops the typing
// and drops `done`, so a stopped caption never reports that it ended.
ActionDefinition::Stop TextNode::typeOut(const TypeOut& args, ActionDefinition::Done done) {
  setOpacity(255);
  write(storyText(context(), args.content));
  // Comes after write, which has measured the words by then, so the card has its full size before
  // the first letter shows.
  _label.setVisibleCharacters(0);
  _typed = std::move(done);
  _label.run(sequence({typeWriter(args.interval), call([this] { std::exchange(_typed, {})(); })}).tagWith(kTyping));
  return [this] { _label.stopActionsByTag(kTyping), _typed = {}; };
}

// Completes a text that is still being typed. The typing action must stop first, because its last
// step would call `_typed` again after it was emptied here. Returns false when nothing is being
// typed, so the tap isn't used up.
bool TextNode::hurry() {
  if (!_typed) return false;
  _label.stopActionsByTag(kTyping);
  _label.setVisibleCharacters(-1);
  std::exchange(_typed, {})();
  return true;
}

void TextNode::setText(const SetText& args) {
  // Typing that went on would hide letters of the new words.
  _label.stopActionsByTag(kTyping);
  write(args.content);
  _label.setVisibleCharacters(-1);
}

/// On a sheet of its size, as all narration stands.
void TextNode::write(const std::string& words) {
  _label.setText(words);
  const Size size = _label.textSize();
  // Leaves 44 on either side and 22 above and below: words of 300 by 40 get a card of 388 by 84.
  _card.setSize({size.width + 88, size.height + 44});
  // An empty text would otherwise leave a bare card of 88 by 44.
  _card.setVisible(!words.empty());
}

const ActionTable& TextNode::table() {
  static const ActionTable kActions{{"typeOut", actions::make(&TextNode::typeOut)},
                                    {"setText", actions::make(&TextNode::setText)}};
  return kActions;
}

// --- asides

AsideNode::AsideNode(RootNode& scene, std::string id, const Config&)
    : StageNode(scene, std::move(id)), _card(make<Panel>("night")), _label(make<Label>("", Skin::text("32 center"))) {
  setVisible(false);
  _label.setWrapWidth(kWidth);
  _label.setAlign(Align::Center);
}

// An empty list of texts ends at once: next hides the node and calls `done` before play returns.
void AsideNode::play(const Play& args, ActionDefinition::Done done) {
  _texts = args.texts;
  _next = 0;
  _done = std::move(done);
  setVisible(true);
  next();
}

// Begins the next text, or ends the aside after the last one. Each text passes through typing,
// then read, then back to here, until `_next` reaches the number of texts.
void AsideNode::next() {
  _label.stopActions();
  if (_next == _texts.size()) {
    setVisible(false);
    if (const auto done = std::exchange(_done, {})) done();
    return;
  }
  _label.setText(storyText(context(), _texts[_next++]));
  const Size words = _label.textSize();
  _card.setSize({words.width + 100, words.height + 60});
  _label.setVisibleCharacters(0);
  // The text before has faded the label to 0.
  _label.setOpacity(255);
  _typing = true;
  _label.run(sequence({typeWriter(kInterval), call([this] { read(); })}));
}

// Keeps the complete text in sight for a time that grows with its length, then fades it. 50
// characters stay for 1.2 + 50 * 0.03 = 2.7 seconds.
void AsideNode::read() {
  _typing = false;
  constexpr float kReading = 1.2f, kForEach = 0.03f;
  const float reading = kReading + kForEach * static_cast<float>(_label.characters());
  _label.run(sequence({delay(reading), fadeTo(0.25f, 0), call([this] { next(); })}));
}

bool AsideNode::hurry() {
  if (!_done) return false;
  // Drops the pending steps of the sequence, which would otherwise call read or next a second
  // time.
  _label.stopActions();
  // A tap during typing shows the whole text and starts its reading time; a tap during reading or
  // fading goes straight to the next text.
  if (!_typing) return next(), true;
  _label.setVisibleCharacters(-1);
  read();
  return true;
}

const ActionTable& AsideNode::table() {
  static const ActionTable kActions{{"play", actions::make(&AsideNode::play)}};
  return kActions;
}

// --- place and time

ChangeMapAnimNode::ChangeMapAnimNode(RootNode& scene, std::string id, const Config&)
    : StageNode(scene, std::move(id)) {
  setVisible(false);
  setTouchable(false);
}

void ChangeMapAnimNode::play(const Play& args, ActionDefinition::Done done) {
  constexpr float kRead = 1.7f, kAway = 460;
  // An empty `bgRes` keeps the place as it is, and a place already shown isn't set again.
  if (!args.bgRes.empty() && args.bgRes != getScene().getPlace()) getScene().setPlace(args.bgRes);
  // Removes the card of an earlier play, which is hidden with the node but still its child.
  removeChildren();
  setVisible(true);
  Node& card = add(loadLayout("asset/ui/StoryPlaceCard.csb"));
  card.child<Label>("place").setText(storyText(context(), args.placeName));
  card.child<Label>("time").setText(storyText(context(), args.time));
  adjustLayout(card);
  card.setAnchor({0.5f, 0.5f}).setPosition(0, kAway);
  // The card drops in, hangs and leaves in 0.42 + 1.7 + 0.25 seconds, so `done` comes after about
  // 2.4. The node hides before that call, so a play started by `done` stays visible.
  card.run(sequence({qel::moveTo(0.42f, {0, 60}).eased(Ease::outBack), delay(kRead),
                     qel::moveTo(0.25f, {0, kAway}).eased(Ease::inQuad), call([this, done = std::move(done)] {
                       setVisible(false);
                       done();
                     })}));
}

const ActionTable& ChangeMapAnimNode::table() {
  static const ActionTable kActions{{"play", actions::make(&ChangeMapAnimNode::play)}};
  return kActions;
}

// --- the Cup

FinalEightAnimNode::FinalEightAnimNode(RootNode& scene, std::string id, const Config&)
    : StageNode(scene, std::move(id)) {
  setVisible(false);
  setTouchable(false);
}

void FinalEightAnimNode::play(const Play& args, ActionDefinition::Done done) {
  constexpr std::size_t kTroupe = 3;
  static const std::vector<std::string> kAll{"H002", "H001", "H003", "H008", "H007", "H032", "H013", "H014",
                                             "H015", "H011", "H031", "H012", "H027", "H028", "H037", "H005",
                                             "H004", "H006", "H020", "H021", "H019", "H017", "H009", "H018"};
  const std::vector<std::string>& cards = args.cardData.empty() ? kAll : args.cardData;
  // Cards from index `left` on are out. `weedOutNums` counts cards, not troupes: of 24 cards, 9
  // leave `left` at 15, so the last three troupes are out. A negative number counts as 0, and one
  // above the number of cards puts all of them out.
  const std::size_t left = cards.size() - std::min(cards.size(), static_cast<std::size_t>(std::max(0, args.weedOutNums)));
  removeChildren();
  setVisible(true);
  Node& board = add(loadLayout("asset/ui/StoryCupBoard.csb"));
  const Node& cell = board.child("troupe");
  Node& grid = board.child("troupes");
  // Takes the cards in threes; one or two left over at the end are not shown.
  for (std::size_t first = 0; first + kTroupe <= cards.size(); first += kTroupe) {
    Node& troupe = grid.add(cell.clone());
    troupe.setVisible(true);
    for (std::size_t i = 0; i < kTroupe; ++i) troupe.child("heads").add(makePortrait(cards[first + i], 62));
    // With `left` at 15 and a team name, the troupe that starts at card 15 is the one announced.
    // It is found only when `left` is a multiple of three, because `first` moves in steps of
    // three.
    const bool out = first >= left, now = first == left && !args.teamName.empty();
    troupe.child("out").setVisible(false);
    if (!out) continue;
    Node& stamp = troupe.child("out");
    // Whoever is out by now hangs dark; the troupe that this is about goes before our eyes.
    const float when = now ? 1.0f : 0;
    // Runs on the troupe that holds the stamp, so the captured references point into the node that
    // plays the action.
    troupe.run(sequence({delay(when), call([&troupe, &stamp, now] {
                           stamp.setVisible(true);
                           troupe.child("heads").setColor(Color::hex(0x6C6A8C));
                           if (now) stamp.setScale(2.2f), stamp.run(scaleTo(0.2f, 1).eased(Ease::inQuad));
                           if (now) troupe.run(rock(6, 6));
                         })}));
  }
  Node& title = board.child("title");
  title.setVisible(!args.teamName.empty());
  if (!args.teamName.empty())
    board.child<Label>("name").setText(context().client().world().strings().get(
        "Story_TroupeOut", Value::map({{"name", storyText(context(), args.teamName)}})));
  adjustLayout(board);
  board.setAnchor({0.5f, 0.5f}).setPosition(0, 0).setOpacity(0);
  // Without a name the board is done after 0.7 seconds. With one it takes 2.9, which leaves time
  // for the stamp that falls after 1 second. The board stays up after `done`.
  board.run(sequence({fadeTo(0.3f, 255), delay(args.teamName.empty() ? 0.4f : 2.6f), call(std::move(done))}));
}

const ActionTable& FinalEightAnimNode::table() {
  static const ActionTable kActions{{"play", actions::make(&FinalEightAnimNode::play)}};
  return kActions;
}

}  // namespace qel
