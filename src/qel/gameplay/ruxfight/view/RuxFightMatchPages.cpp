/*
 * Fills three pages of the tournament: the running list of results in the first rounds, the tree
 * of the last eight, and the three winners. All of them draw from the state held by RuxFightSystem
 * and can be redrawn at any time. The list page requests a round's reports once per refresh and,
 * during a fight, reveals them one by one by the clock. The tree page redraws its matches when
 * told to and updates its time texts each second. The winners' page rebuilds its figures on each
 * refresh.
 */
#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RichText.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "legs/TimeUtil.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/ruxfight/view/RuxFightViews.h"

namespace qel {

// --- the flap board

void RuxFightFristMediator::setupView() {
  every(1, [this] { refreshTimeView(); });
  refreshView();
}

/// The evening has gone on: there may be other fights to tell of.
void RuxFightFristMediator::refreshView() {
  // Forgetting the rounds already asked for lets the present round be requested again, since its
  // reports may have changed.
  _asked.clear();
  showReports();
  refreshTimeView();
  // If a fight is on, refreshTimeView() has just asked for this round and the call does nothing
  // more. Round 1 is left to that path alone, so it is not requested before its fight begins.
  if (const int round = _system.getRuxFight().getRound(); round != 1) ask(round);
}

void RuxFightFristMediator::ask(int round) {
  // The insert fails for a round already in the set, so the timer can call this each second and
  // still send one request per round.
  if (!_asked.insert(round).second) return;
  _system.requestFindCurRoundVsInfo(bind([this] {
                                      showReports();
                                      // During a fight the list follows its newest row, and a jump
                                      // to the player's own row would disturb that.
                                      if (_system.getCurRoundTimeStatus() != RuxTimeStatus::kFighting) showOwn();
                                    }),
                                    true);
}

/// Of a round that is over, the player's own fight comes first into view.
void RuxFightFristMediator::showOwn() {
  const std::vector<RuxFightReport>& reports = _system.getRuxFight().getFirstSimplifyReport();
  const auto own =
      std::find_if(reports.begin(), reports.end(), [this](const RuxFightReport& one) { return isOwn(one); });
  if (own != reports.end())
    view().child<TableView>("main.tableview").showRow(static_cast<int>(own - reports.begin()) + 1);
}

bool RuxFightFristMediator::isOwn(const RuxFightReport& report) const {
  const std::string& own = world().get<Player>().getNickName();
  return report.atkNickname == own || report.defNickname == own;
}

std::size_t RuxFightFristMediator::rows() const {
  const std::size_t all = _system.getRuxFight().getFirstSimplifyReport().size();
  // During a fight one report is revealed per second: after 4 seconds, 4 of 30 rows show. A
  // negative time, when the clock is still before the start, gives no rows, and the number never
  // exceeds the reports at hand.
  if (_system.getCurRoundTimeStatus() != RuxTimeStatus::kFighting) return all;
  return std::min(all, static_cast<std::size_t>(std::max<std::int64_t>(_running, 0)));
}

void RuxFightFristMediator::showReports() {
  child("main.Text_empty").setVisible(_system.getRuxFight().getFirstSimplifyReport().empty());
  auto& table = view().child<TableView>("main.tableview");
  const std::size_t before = table.rows(), now = rows();
  table.show(
      now, [this](Node& cell, int row) { fillRow(cell, row); }, true);
  // Scrolls only when exactly one row was added. Loading a whole round at once changes the count
  // by more and leaves the position alone.
  if (now == before + 1) table.showRow(static_cast<int>(now));  // the newest flap
}

void RuxFightFristMediator::fillRow(Node& cell, int row) {
  const RuxFightReport& report = _system.getRuxFight().getFirstSimplifyReport()[static_cast<std::size_t>(row - 1)];
  const bool isMe = isOwn(report);
  std::string line;
  // An undecided fight has a negative atkWin and leaves the row's text empty.
  if (report.atkWin >= 0) {
    const bool won = report.atkWin == 1;
    // The text names the winner first, whichever side he fought on. If the defender won, the names
    // change places and his score is used.
    line = text("RUX_MainUI5", Value::map({{"nickname1", won ? report.atkNickname : report.defNickname},
                                           {"nickname2", won ? report.defNickname : report.atkNickname},
                                           {"num", won ? report.atkScore : report.defScore}}));
  }
  cell.child("own").setVisible(isMe);
  cell.child<RichText>("text").setText(line);
  cell.child<RichText>("own.text").setText(line);
}

void RuxFightFristMediator::refreshTimeView() {
  const int round = _system.getRuxFight().getRound();
  const RuxTimeStatus status = _system.getCurRoundTimeStatus();
  if (status == RuxTimeStatus::kEnd) return;
  const bool fighting = status == RuxTimeStatus::kFighting;
  const Value number = Value::map({{"round", round}});
  setText("edges.current", text(fighting ? "RuxFight_Text23" : "RuxFight_Text22", number));
  setText("edges.Text_remaintime",
          fighting ? text("RuxFight_Tips48") : _system.getRemainTime(RuxTimeStatus::kPreNoEmbattle).text);
  child("main.Text_round_bg").setVisible(fighting || round > 1);
  // Between fights the heading names the round whose results are listed: while round 4 is awaited,
  // it says round 3. The lower bound of 1 keeps it from naming round 0.
  setText("main.Text_round_bg.Text_round", _system.getRoundText(fighting ? round : std::max(round - 1, 1)));
  if (!fighting) return;
  // Must be set before showReports() runs, because rows() works out the number of visible rows
  // from it.
  _running = world().get<TimeUtil>().now() - _system.getRuxFight().getCurStageTimeInfo().beginFightTime;
  ask(round);
  // Once all rows are out, the table is no longer redrawn each second: with 30 reports the last
  // redraw comes at second 30.
  if (_running <= static_cast<std::int64_t>(_system.getRuxFight().getFirstSimplifyReport().size())) showReports();
}

// --- the last eight

namespace {

constexpr int kMatches = 7;
// Builds the node names of the layout: match 3, side 2 gives "main.player3_2".
std::string slotName(int match, int side) { return "main.player" + std::to_string(match) + "_" + std::to_string(side); }
std::string numbered(const char* name, int number) { return "main." + std::string(name) + std::to_string(number); }

}  // namespace

void RuxFightFinalMediator::setupView() {
  every(1, [this] { refreshTimeView(); });
  for (int match = 1; match <= kMatches; ++match)
    onTap(numbered("btn_look", match), [this, match] {
      // The tree is read at the moment of the tap, as it may have changed since the page was set
      // up.
      const auto& tree = _system.getRuxFight().getFinalMatchTree();
      const auto found = tree.find(std::to_string(match));
      if (found == tree.end()) return;
      const RuxMatch& fight = found->second;
      const std::string own = world().get<Player>().getRid();
      const bool mine = fight.atkRid == own || fight.defRid == own;
      if (fight.battleReportId.empty()) return showTip(text("RuxFight_Tips55"));
      // The record is shown from the player's own side if he fought in this match, and otherwise
      // from the attacker's.
      _system.requestBattleRecord({.reportId = fight.battleReportId, .mainPlayerId = mine ? own : fight.atkRid});
    });
  refreshView();
  refreshTimeView();
}

/// The matches that the server has told of; nobody moves on by himself.
void RuxFightFinalMediator::refreshView() {
  const RuxFight& evening = _system.getRuxFight();
  const auto& tree = evening.getFinalMatchTree();
  std::vector<std::vector<Node*>> lines(4);  // what lights up together, stage after stage
  const RuxFightPlayer* champion = nullptr;
  for (int match = 1; match <= kMatches; ++match) {
    const auto found = tree.find(std::to_string(match));
    const RuxMatch fight = found == tree.end() ? RuxMatch() : found->second;
    const bool decided = fight.atkWin >= 0;
    const RuxFightPlayer* sides[] = {evening.getPlayerFromTopEight(fight.atkRid),
                                     evening.getPlayerFromTopEight(fight.defRid)};
    // Matches 1 to 4 form the first stage, 5 and 6 the second, and 7 the last.
    const std::size_t stage = match <= 4 ? 0 : match <= 6 ? 1 : 2;
    for (int side = 1; side <= 2; ++side) {
      // Side 1 is the attacker. If atkWin is 0, the comparison is false for the attacker and true
      // for side 2, so the defender won.
      const bool won = decided && (fight.atkWin == 1) == (side == 1);
      showPlayer(child(slotName(match, side)), sides[side - 1], !decided ? -1 : won ? 1 : 0);
      Node& line = child(numbered("line", match) + "_" + std::to_string(side));
      line.setVisible(won);
      if (won) lines[stage].push_back(&line);
    }
    Node& up = child(numbered("up", match));
    up.setVisible(decided);
    if (decided) lines[stage].push_back(&up);
    child(numbered("btn_look", match)).setVisible(decided);
    child(numbered("image_state_", match)).setVisible(!decided);
    // Only the last match names a champion. If his player data cannot be found, the pointer stays
    // null and the cup remains in his place.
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
      // The two waits add up to 2 seconds for each stage: 0 and 2 for the first, 1 and 1 for the
      // last. All loops therefore last 4 seconds and stay in step, while later stages light up
      // half a second after the one before.
      const float before = kStep * static_cast<float>(stage), after = kStep * static_cast<float>(lines.size() - stage);
      // Each refresh starts the loops anew; without this, the old one would go on changing the
      // same line's opacity.
      line->stopActions();
      line->run(repeatForever(
          sequence({fadeTo(0, kDim), delay(before), fadeTo(kStep, 255), delay(after + 1), fadeTo(kStep, kDim)})));
    }
}

void RuxFightFinalMediator::showPlayer(Node& slot, const RuxFightPlayer* player, int result) {
  slot.child("icon").setVisible(player);
  // Not all slots have a hook or a name, so these two are looked up with find() and may be
  // missing.
  if (Node* hook = slot.find("hook")) hook->setVisible(!player);
  if (Node* name = slot.find("nick")) name->setVisible(player);
  slot.child("img_isMe").setVisible(player && player->rid == world().get<Player>().getRid());
  // The handler keeps a copy of the id, not the pointer, which may be out of date by the time of
  // the tap. It is set before the early return, so an empty slot gets one that does nothing.
  onTap(slot, [this, rid = player ? player->rid : std::string()] {
    if (!rid.empty()) showRuxPlayer(*this, rid, true, false);
  });
  if (!player) return;
  get<IconFactory>().showPlayer(slot.child("icon"), player->avatar, player->avatarFrame);
  slot.child("icon").setGray(result == 0).setOpacity(result == 0 ? 150 : 255);
  if (slot.find("nick")) slot.child<Label>("nick").setText(player->nickname);
}

void RuxFightFinalMediator::refreshTimeView() {
  const int round = _system.getRuxFight().getRound();
  if (round >= RuxFightPlan::kOver) return;
  const bool fighting = _system.getCurRoundTimeStatus() == RuxTimeStatus::kFighting;
  setText("edges.time.Text_title", _system.getFinalRoundText(round));
  setText("edges.time.Text_time",
          fighting ? text("RuxFight_Tips48") : _system.getRemainTime(RuxTimeStatus::kPreNoEmbattle).text);
  for (int match = 1; match <= kMatches; ++match) {
    // Matches 1 to 4 are fought in round 11, 5 and 6 in round 12, and 7 in round 13. During a
    // fight, only those of the present round are marked as fighting; the rest wait.
    const int of = match <= 4 ? 11 : match <= 6 ? 12 : 13;
    child(numbered("image_state_", match) + ".fighting").setVisible(fighting && of == round);
    child(numbered("image_state_", match) + ".waiting").setVisible(!fighting || of != round);
  }
}

// --- the winners

void RuxFightShowMediator::setupView() {
  // The winners may have changed while the connection was gone, so the page is redrawn only once
  // the new data have arrived.
  mapEvent(EVT_RECONNECTION_SUCC, [this](const None&) { _system.requestData(false, bind([this] { refreshView(); })); });
  refreshView();
}

void RuxFightShowMediator::refreshView() {
  const std::vector<RuxFightPlayer>& best = _system.getRuxFight().getTop3();
  for (std::size_t place = 0; place < 3; ++place) {
    Node& bill = child("top3.player" + std::to_string(place + 1));
    // There can be fewer than three winners; a place without one shows its empty picture and gets
    // no figures.
    const bool taken = place < best.size();
    bill.child("image_info_bg").setVisible(taken);
    bill.child("Image_empty").setVisible(!taken);
    Node& heroes = bill.child("hero_bg");
    // Old figures go first, even for a place that is now empty, or each refresh would add more on
    // top.
    heroes.removeChildren();
    if (!taken) continue;
    const RuxFightPlayer& player = best[place];
    bill.child<Label>("image_info_bg.Text_name").setText(player.nickname);
    bill.child<Label>("image_info_bg.Text_union")
        .setText(player.clubName.empty() ? text("Rank_Text3") : player.clubName);
    onTap(bill, [this, rid = player.rid] { showRuxPlayer(*this, rid, true, false); });
    const float size = place == 0 ? 0.9f : 0.74f, apart = place == 0 ? 92.f : 72.f, middle = heroes.size().width / 2;
    for (std::size_t i = 0; i < std::min<std::size_t>(player.heroes.size(), 3); ++i) {
      // The second hero stands in the middle, in front and 13 percent larger, with the first on
      // his left and the third, mirrored, on his right. A hero who is alone takes the middle
      // himself.
      const bool front = i == 1 || player.heroes.size() == 1;
      auto& figure = heroes.make<Figure>(player.heroes[i].id, front ? size * 1.13f : size);
      figure.setPosition(middle + (front ? 0 : i == 0 ? -apart : apart), front ? 0 : 16);
      figure.setZ(front ? 10 : 0);
      if (i == 2) figure.setScale({-1, 1});
      figure.play("stand", true);
    }
    // One bill after the other is pasted up, the third place first.
    bill.setOpacity(0);
    // The third place starts at once, the second after a quarter of a second and the first after
    // half a second.
    bill.run(sequence({delay(0.25f * static_cast<float>(2 - place)), fadeTo(0.25f, 255)}));
  }
}

}  // namespace qel
