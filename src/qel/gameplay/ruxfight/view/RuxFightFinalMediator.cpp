/*
 * Draws the knockout tree of the last eight from the match results and lets the player open a
 * fight's record or a player's details. setupView sets up the match buttons and the timer once.
 * refreshView redraws the slots, winner lines and champion from the tree, while refreshTimeView
 * changes just the clock and the state marks. Both depend on the same fixed numbering of matches,
 * which also names the nodes of the layout.
 */
#include "qel/gameplay/ruxfight/view/RuxFightFinalMediator.h"

#include <cmath>

#include "engine/Action.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/ruxfight/view/RuxPlayInfoMediator.h"

namespace qel {

namespace {

// Eight players need four, then two, then one match: 1 to 4, 5 and 6, and 7.
constexpr int kMatches = 7;
std::string slotName(int match, int side) { return "main.player" + std::to_string(match) + "_" + std::to_string(side); }
std::string numbered(const char* name, int number) { return "main." + std::string(name) + std::to_string(number); }

}  // namespace

void RuxFightFinalMediator::setupView() {
  every(1, [this] { refreshTimeView(); });
  for (int match = 1; match <= kMatches; ++match)
    onTap(numbered("btn_look", match), [this, match] {
      // The tree is read at the time of the tap, so the button works with results that came after
      // setup.
      const auto& tree = _system.getRuxFight().getFinalMatchTree();
      const auto found = tree.find(std::to_string(match));
      if (found == tree.end()) return;
      const RuxMatch& fight = found->second;
      const std::string own = world().get<Player>().getRid();
      // A player sees his own fight from his side. Any other fight is shown from the attacker's.
      const bool mine = fight.atkRid == own || fight.defRid == own;
      // A match can be known before it has a record to play.
      if (fight.battleReportId.empty()) return showTip(text("RuxFight_Tips55"));
      _system.requestBattleRecord({.reportId = fight.battleReportId, .mainPlayerId = mine ? own : fight.atkRid});
    });
  refreshView();
  refreshTimeView();
}

/// Shows the tree as far as the server has told it: no winner moves up before that.
void RuxFightFinalMediator::refreshView() {
  const RuxFight& evening = _system.getRuxFight();
  const auto& tree = evening.getFinalMatchTree();
  // The lines that light up together, by stage.
  std::vector<std::vector<Node*>> lines(4);
  const RuxFightPlayer* champion = nullptr;
  for (int match = 1; match <= kMatches; ++match) {
    const auto found = tree.find(std::to_string(match));
    // A match not yet in the tree is drawn from a default one, so its slots are still reset.
    const RuxMatch fight = found == tree.end() ? RuxMatch() : found->second;
    const bool decided = fight.atkWin >= 0;
    const RuxFightPlayer* sides[] = {evening.getPlayerFromTopEight(fight.atkRid),
                                     evening.getPlayerFromTopEight(fight.defRid)};
    const std::size_t stage = match <= 4 ? 0 : match <= 6 ? 1 : 2;
    for (int side = 1; side <= 2; ++side) {
      // Side 1 is the attacker. With atkWin 0, side 2 gives false == false and has won. While the
      // match is undecided, neither side has.
      const bool won = decided && (fight.atkWin == 1) == (side == 1);
      showPlayer(child(slotName(match, side)), sides[side - 1], !decided ? -1 : won ? 1 : 0);
      Node& line = child(numbered("line", match) + "_" + std::to_string(side));
      line.setVisible(won);
      // Hidden lines stay out of the light-up list.
      if (won) lines[stage].push_back(&line);
    }
    Node& up = child(numbered("up", match));
    up.setVisible(decided);
    if (decided) lines[stage].push_back(&up);
    child(numbered("btn_look", match)).setVisible(decided);
    child(numbered("image_state_", match)).setVisible(!decided);
    // The last match alone names the champion. The pointer stays null if the winner is not among
    // the top eight known here.
    if (match == kMatches && decided) champion = sides[fight.atkWin == 1 ? 0 : 1];
  }
  Node& top = child("main.player8");
  top.child("cup").setVisible(!champion);
  top.child("Image_no1").setVisible(champion);
  showPlayer(top, champion, champion ? 1 : -1);

  // The winners' ways light up, stage after stage.
  constexpr float kStep = 0.5f, kDim = 120;
  for (std::size_t stage = 0; stage < lines.size(); ++stage)
    for (Node* line : lines[stage]) {
      // The two waits always add up to 2 seconds, so each loop lasts 4 and the stages never drift
      // apart. Stage 1 waits 0.5 seconds and begins just as stage 0 reaches full brightness.
      const float before = kStep * static_cast<float>(stage), after = kStep * static_cast<float>(lines.size() - stage);
      // Each refresh comes through here again, and without this a second endless loop would run on
      // the same node.
      line->stopActions();
      line->run(repeatForever(
          sequence({fadeTo(0, kDim), delay(before), fadeTo(kStep, 255), delay(after + 1), fadeTo(kStep, kDim)})));
    }
}

// A null player draws an empty slot. The result is -1 for undecided, 0 for lost and 1 for won, and
// just 0 dims the icon.
void RuxFightFinalMediator::showPlayer(Node& slot, const RuxFightPlayer* player, int result) {
  slot.child("icon").setVisible(player);
  // Not every slot has these two nodes, so they are looked up with find and checked.
  if (Node* hook = slot.find("hook")) hook->setVisible(!player);
  Node* about = slot.find("about");
  if (about) about->setVisible(player);
  slot.child("img_isMe").setVisible(player && player->rid == world().get<Player>().getRid());
  // The handler keeps a copy of the id, not the pointer, which may no longer hold when the tap
  // comes. An empty slot gets an empty id, and its tap does nothing.
  onTap(slot, [this, rid = player ? player->rid : std::string()] {
    if (!rid.empty()) showRuxPlayer(*this, rid, true, false);
  });
  if (!player) return;
  get<IconFactory>().showPlayer(slot.child("icon"), player->avatar, player->avatarFrame);
  slot.child("icon").setGray(result == 0).setOpacity(result == 0 ? 150 : 255);
  if (!about) return;
  about->child<Label>("nick").setText(player->nickname);
  about->child<Label>("combat").setText(GameStyle::amountText(std::llround(player->combatSum)));
}

void RuxFightFinalMediator::refreshTimeView() {
  const int round = _system.getRuxFight().getRound();
  child("edges.time").setVisible(round < RuxFightPlan::kOver);
  // After the last round there is no time to show, and the marks stay as they were.
  if (round >= RuxFightPlan::kOver) return;
  const bool fighting = _system.getCurRoundTimeStatus() == RuxTimeStatus::kFighting;
  setText("edges.time.Text_title", _system.getFinalRoundText(round));
  setText("edges.time.Text_time",
          fighting ? text("RuxFight_Tips48") : _system.getRemainTime(RuxTimeStatus::kPreNoEmbattle).text);
  for (int match = 1; match <= kMatches; ++match) {
    // Maps a match to its round. While round 12 is fought, matches 5 and 6 show fighting and the
    // others waiting; refreshView hides the marks of decided ones.
    const int of = match <= 4 ? 11 : match <= 6 ? 12 : 13;
    child(numbered("image_state_", match) + ".fighting").setVisible(fighting && of == round);
    child(numbered("image_state_", match) + ".waiting").setVisible(!fighting || of != round);
  }
}

}  // namespace qel
