/*
 * Builds a new board for each play, with the cards grouped into teams of three. Teams from the
 * index `left` on are marked as out; with a team name, the first of them is stamped a second later
 * and its heroes are shown. Without a name the action ends by itself after a short pause. With
 * one, `done` waits in _onTap until completeText() takes it, and taps before the hint appears do
 * nothing.
 */
#include "story/nodes/FinalEightAnimNode.h"

#include <algorithm>

#include "config/Strings.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/Stage.h"
#include "engine/widgets/Label.h"
#include "qel/base/Client.h"
#include "story/StoryContext.h"
#include "story/StoryRecipes.h"
#include "story/StoryTexts.h"

namespace qel {

namespace {

/// Moves the cards up, and shows the heroes of the leaving team below them. `card` is the first card of that team.
void showLeavingHeroes(Node& board, const FinalEightAnimNode::Play& args, const std::vector<std::string>& cards,
                       std::size_t card) {
  // The three heroes stand 180 apart around the middle: at width / 2 - 180, width / 2 and width /
  // 2 + 180, each moved by its own x and y.
  constexpr float kApart = 180, kFloor = 112, kAbove = 401, kScale = 0.9f;
  Node& grid = board.child("troupes");
  grid.setPosition(grid.position().x, kAbove);
  float place = board.size().width / 2 - kApart;
  for (const FinalEightAnimNode::Hero& hero : {args.hero1, args.hero2, args.hero3}) {
    // An id from the script wins over the card. Past the end of the cards the place stays empty,
    // but the next hero still moves on by one place and one card.
    const std::string id = !hero.id.empty() ? heroOfModel(hero.id) : card < cards.size() ? cards[card] : "";
    if (!id.empty()) board.make<Figure>(id, kScale).setPosition(place + hero.x, kFloor + hero.y);
    place += kApart, ++card;
  }
}

}  // namespace

FinalEightAnimNode::FinalEightAnimNode(RootNode& scene, std::string id, const Config&)
    : StageNode(scene, std::move(id)) {
  setVisible(false);
  setTouchable(false);
}

ActionDefinition::Stop FinalEightAnimNode::play(const Play& args, ActionDefinition::Done done) {
  constexpr std::size_t kTeamSize = 3;
  static const std::vector<std::string> kAll{"H002", "H001", "H003", "H008", "H007", "H032", "H013", "H014",
                                             "H015", "H011", "H031", "H012", "H027", "H028", "H037", "H005",
                                             "H004", "H006", "H020", "H021", "H019", "H017", "H009", "H018"};
  const std::vector<std::string>& cards = args.cardData.empty() ? kAll : args.cardData;
  // Index of the first card that is out. With the usual 24 cards and `weedOutNums` 6 it is 18. A
  // negative number counts as 0, and one above the number of cards gives 0, so that all teams are
  // out.
  const std::size_t left =
      cards.size() - std::min(cards.size(), static_cast<std::size_t>(std::max(0, args.weedOutNums)));
  removeChildren();
  setVisible(true);
  Node& board = add(loadLayout("asset/ui/StoryCupBoard.csb"));
  const Node& cell = board.child("troupe");
  Node& grid = board.child("troupes");
  // Cards after the last full team of three aren't shown.
  for (std::size_t first = 0; first + kTeamSize <= cards.size(); first += kTeamSize) {
    Node& team = grid.add(cell.clone());
    team.setVisible(true);
    for (std::size_t i = 0; i < kTeamSize; ++i) team.child("heads").add(makePortrait(cards[first + i], 62));
    // With `left` 18 the teams at 18 and 21 are out, and the one at 18 leaves now if there is a
    // name. A team can only leave now if `left` is the index of its first card, so a multiple of
    // three.
    const bool out = first >= left, now = first == left && !args.teamName.empty();
    team.child("out").setVisible(false);
    if (!out) continue;
    Node& stamp = team.child("out");
    // Teams that were out before are dark at once. The one that leaves now goes dark a second later.
    const float when = now ? 1.0f : 0;
    // The action runs on the team itself, which holds the stamp, so both references last as long
    // as the action does.
    team.run(sequence({delay(when), call([&team, &stamp, now] {
                         stamp.setVisible(true);
                         team.child("heads").setColor(Color::hex(0x6C6A8C));
                         if (now) {
                           stamp.setScale(2.2f);
                           stamp.run(scaleTo(0.2f, 1).eased(Ease::inQuad));
                         }
                         if (now) team.run(rock(6, 6));
                       })}));
  }
  Node& title = board.child("title");
  title.setVisible(!args.teamName.empty());
  if (!args.teamName.empty())
    board.child<Label>("name").setText(context().client().world().strings().get(
        "Story_TroupeOut", Value::map({{"name", storyText(context(), args.teamName)}})));
  adjustLayout(board);
  board.setAnchor({0.5f, 0.5f}).setPosition(0, 0).setOpacity(0);
  if (args.teamName.empty()) {
    board.run(sequence({fadeTo(0.3f, 255), delay(0.4f), call(std::move(done))}));
    return {};
  }
  showLeavingHeroes(board, args, cards, left);
  // The tap counts after 1.9 seconds. The stamp comes at 1.0 and reaches its size at 1.2, so it is
  // seen first.
  board.run(sequence({fadeTo(0.3f, 255), delay(1.6f), call([this, &board, done = std::move(done)] {
                        board.child("hint").setVisible(true);
                        _onTap = done;
                      })}));
  return [this] { _onTap = {}; };
}

bool FinalEightAnimNode::completeText() {
  // Emptied before the call, so a second tap can't end the action again. The result tells whether
  // this tap was used.
  const auto seen = std::exchange(_onTap, {});
  if (seen) seen();
  return seen != nullptr;
}

const ActionTable& FinalEightAnimNode::table() {
  static const ActionTable kActions{{"play", actions::make(&FinalEightAnimNode::play)}};
  return kActions;
}

}  // namespace qel
