/*
 * Drives the tournament's main screen: it switches between the player's own fight and the shared
 * pages, and asks the server for news when a stage is due to change. Events, tab changes and
 * returning to the view all lead to refresh(), which redraws everything from RuxFightSystem and
 * sets _next, the time of the next question. Two timers run each second: tick() updates the clock
 * and the fighting figures, refreshWhenDue() compares the time with _next. The buttons and the
 * lamps rely on the same helpers that decide whether a fight is on and whether it has been
 * watched.
 */
#include "qel/gameplay/ruxfight/view/RuxFightMainMediator.h"

#include <initializer_list>
#include <utility>

#include "common/AmountText.h"
#include "common/Number.h"
#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Sprite.h"
#include "legs/TimeUtil.h"
#include "qel/base/Events.h"
#include "qel/gameplay/arena/api.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {

void RuxFightMainMediator::enterWithData(const ShowRuxFight& data) {
  showTopInfo(*this, text("RuxFight_Title"), {CurrencyIdKind::kRux});
  onTap("edges.tab_results", [this] {
    // During the first rounds the results are a page inside this screen; at other times the same
    // button opens them as a popup.
    if (_system.getRuxFight().getStatus() == RuxStatus::kFrist) return showTab(RuxViewType::kReport);
    popup(kRuxFightReportView);
  });
  onTap("edges.tab_reports", [this] { showTab(RuxViewType::kMyMatch); });
  onTap("edges.btn_bets", [this] { push(kRuxFightGuessView); });
  onTap("edges.btn_all", [this] { _system.requestOneKeyRuxFight(); });
  onTap("edges.button_embattle", &RuxFightMainMediator::onClickMain);
  for (int round = 1; round <= RuxFightPlan::kFristMatchMaxRound; ++round)
    onTap("main.lamps.round_" + std::to_string(round), [this, round] { onClickRound(round); });
  for (const Event<>& event :
       {EVT_RUXFIGHT_UPDATEMATCH_SUCC, EVT_RUXFIGHT_TOURINFO_SUCC, EVT_RUXFIGHT_TEAMUP_SUCC, EVT_RUXFIGHT_APPLY_SUCC})
    mapEvent(event, [this](const None&) { refresh(); });
  mapEvent<Rewards>(EVT_RUXFIGHT_GETREWARD_SUCC, [this](const Rewards& rewards) {
    refresh();
    popup(kGetRewardView, {rewards});
  });
  for (const Event<>& event : {EVT_RUXFIGHT_RESET, EVT_RECONNECTION_SUCC})
    mapEvent(event, [this](const None&) { _system.requestData(Service::Waiting::Hidden); });
  every(1, [this] { tick(); });
  askEvery(1, [this] { refreshWhenDue(); });
  // The tab must be set before the first refresh(), which chooses the page by it.
  _tab = data.tab;
  refresh();
  if (_system.getRuxFight().getPlaces() == 0)
    // This view can be opened without RuxFightSystem::prepare(), so the state may still be missing.
    _system.requestData(Service::Waiting::Hidden);
}

void RuxFightMainMediator::onBack() {
  // Going back from another tab leads to the main tab first; only from there does it leave the
  // screen.
  if (_tab != RuxViewType::kMain) return showTab(RuxViewType::kMain);
  get<ContestDoors>().leave(*this);
}

void RuxFightMainMediator::showTab(RuxViewType tab) {
  _tab = tab;
  refresh();
}

/// Whether the player's own fight is shown: he takes part, and the first ten rounds are not over.
bool RuxFightMainMediator::showsOwnFight() const {
  const RuxFight& evening = _system.getRuxFight();
  return _tab == RuxViewType::kMain && evening.getMyStatus() != RuxMyStatus::kNone && evening.getRound() >= 1 &&
         evening.getRound() <= RuxFightPlan::kFristMatchMaxRound;
}

/// The id of the report of the player's own fight while it is on; "" otherwise, and until the server has told of it.
std::string RuxFightMainMediator::runningFight() const {
  // There may be no entry for the present round, hence the null test before the report key is
  // read.
  const RuxRival* rival = _system.getRuxFight().getRivalInfoByRound(_system.getRuxFight().getRound());
  const bool on = showsOwnFight() && _system.getCurRoundTimeStatus() == RuxTimeStatus::kFighting;
  return on && rival ? rival->reportKey : std::string();
}

/// Like runningFight(), but "" once the player has watched the fight. The round's lamp shows it again.
std::string RuxFightMainMediator::fightToWatch() const {
  const std::string report = runningFight();
  return _system.getSeenWinner(report).empty() ? report : std::string();
}

void RuxFightMainMediator::refresh() {
  // Only the first ten rounds have a list of results.
  if (_tab == RuxViewType::kReport && _system.getRuxFight().getStatus() != RuxStatus::kFrist) _tab = RuxViewType::kMain;
  // Worked out after the tab was corrected above, because showsOwnFight() depends on _tab. The own
  // fight and the page share the screen, so just one of them is visible.
  const bool stage = showsOwnFight();
  child("main").setVisible(stage);
  child("backgroundBG.scene").setVisible(stage);
  child("page").setVisible(!stage);
  if (stage) {
    refreshOwnFight();
  } else if (_tab == RuxViewType::kMyMatch) {
    showPage("page", kRuxFightTeamView);
  } else {
    showPage("page", kRuxFightMainMatchView);
  }
  refreshButtons();
  const RuxFight& evening = _system.getRuxFight();
  constexpr int kFirst = RuxFightPlan::kFristMatchMaxRound;
  // The message about being out or through appears only on the step from the last of the first
  // rounds to a later one, for instance from 10 to 11. _round starts at 0, so opening the screen
  // in round 11 shows no message, and the exchange keeps a second refresh from repeating it.
  const int before = std::exchange(_round, evening.getRound());
  if (before == kFirst && _round > kFirst && evening.getMyStatus() != RuxMyStatus::kNone)
    showTip(text(evening.getMyStatus() == RuxMyStatus::kGameOver ? "RuxFight_Out" : "RuxFight_Through"));
  // Each redraw works the time out anew and so replaces the short retry time that refreshWhenDue()
  // may have set.
  _next = whenItGoesOn();
  // The client asks a random second or two later, so that not all players ask in the same moment.
  if (_next) _next += world().random().random(1, 2);
  // Called at once, so that the clock does not show old text until the next second.
  tick();
}

std::int64_t RuxFightMainMediator::whenItGoesOn() const {
  const RuxFight& evening = _system.getRuxFight();
  const RuxStageTime& times = evening.getCurStageTimeInfo();
  const std::int64_t now = world().get<TimeUtil>().now();
  // The round has ended while the player watched a fight, or was away.
  if (times.endTime > 0 && times.endTime <= now) return now;
  const std::int64_t midnight = RuxFightPlan::midnight(world(), RuxFightPlan::today(world()));
  const std::int64_t opens = midnight + RuxFightPlan(world()).applyBegins;
  std::int64_t next = 0;
  // Picks the earliest time still ahead; unset times of 0 drop out as past. With a clock of 500
  // and times of 300, 700 and 650, the result is 650. If none lies ahead, it stays 0 and no
  // question is planned.
  for (const std::int64_t time :
       {opens, evening.getApplyEndTime(), evening.getBetEndTime(), times.beginFightTime, times.endTime})
    if (time > now && (next == 0 || time < next)) next = time;
  return next;
}

void RuxFightMainMediator::refreshButtons() {
  const RuxFight& evening = _system.getRuxFight();
  const RuxStatus status = evening.getStatus();
  const bool main = _tab == RuxViewType::kMain, listed = evening.getMyStatus() != RuxMyStatus::kNone;
  const bool results = status == RuxStatus::kFrist;
  // Whoever has no fight of his own sees the results anyway.
  child("edges.tab_results").setVisible(main && (results ? showsOwnFight() : !evening.getTop3().empty()));
  setText("edges.tab_results", text(results ? "RuxFight_Results" : "RuxFight_Yesterday"));
  child("edges.tab_reports").setVisible(main && evening.getMyAllRound() > 0);
  child("edges.btn_bets").setVisible(main && status == RuxStatus::kApply && _system.getIsBetOpen());
  // A single box can be opened by its lamp, so the button for all of them needs at least two.
  child("edges.btn_all").setVisible(evening.getBoxes() > 1);
  child("edges.standing").setVisible(evening.getPlace() > 0);
  setText("edges.standing.rank",
          text("RuxFight_Standing", Value::map({{"rank", evening.getPlace()}, {"num", evening.getPlaces()}})));

  const std::int64_t now = world().get<TimeUtil>().now();
  // Applying takes three things: the right status, no entry yet, and a clock before the end of the
  // application time. The clock is tested too because the status may lag behind it.
  const bool open = status == RuxStatus::kApply && !listed && now < evening.getApplyEndTime();
  // Before and after the tournament the page itself tells the hours.
  const bool said = status == RuxStatus::kNotOpen || status == RuxStatus::kShow;
  child("edges.opens").setVisible(main && !listed && !open && !said);
  setText("edges.opens.text", _system.getHoursText());
  // Once the teams of the final are locked, there is no team left to change.
  const RuxTimeStatus time = _system.getCurRoundTimeStatus();
  const bool last = evening.getRound() == RuxFightPlan::kLastRound &&
                    (time == RuxTimeStatus::kPreNoEmbattle || time == RuxTimeStatus::kFighting);
  // The team can be changed as long as the player is listed, not out, and the tournament is not
  // over, except in the locked part of the last round.
  const bool fights =
      listed && evening.getMyStatus() != RuxMyStatus::kGameOver && evening.getRound() < RuxFightPlan::kOver && !last;
  child("edges.button_embattle").setVisible(open || fights);
  // A player who can still apply is not listed and so has no fight to watch. The button's text
  // therefore agrees with onClickMain(), which looks for a fight first.
  const bool watch = !open && !fightToWatch().empty();
  setText("edges.button_embattle", text(open ? "RuxFight_Apply" : watch ? "Arena_Watch" : "RuxFight_WhoWhen"));
  // Every round has a hero already, so changing one is never urgent.
  view().child<Button>("edges.button_embattle").setStyle(open || watch ? Button::Style::Main : Button::Style::Plain);
}

void RuxFightMainMediator::refreshOwnFight() {
  const RuxFight& evening = _system.getRuxFight();
  const int round = evening.getRound();
  const Player& player = world().get<Player>();
  setText("main.clock.Text_round",
          text("RuxFight_RoundOf", Value::map({{"round", round}, {"most", RuxFightPlan::kFristMatchMaxRound}})));
  showSide(true, player.getNickName(), evening.getTeam(round));
  const RuxRival* rival = evening.getRivalInfoByRound(round);
  // A team made up from the rival's data, so that both sides go through showSide(). It stays empty
  // when no rival is known, and then no figure appears; showSide() does not keep the pointer.
  RuxTeam team;
  if (rival) {
    team.heroes = rival->rival.heroes;
    team.combats = rival->rival.combats;
  }
  showSide(false, rival && !rival->rivalRid.empty() ? rival->rival.nickname : "???", &team);
  showLamps();
}

void RuxFightMainMediator::showSide(bool own, const std::string& name, const RuxTeam* team) {
  const std::string card = own ? "main.myInfo" : "main.rivalInfo";
  Node& place = child(own ? "backgroundBG.scene.own" : "backgroundBG.scene.rival");
  setText(card + ".name", name);
  const bool comes = team && !team->heroes.empty();
  child(card + ".combat").setVisible(comes);
  if (comes)
    setText(card + ".combat", amountText(team->combats.empty() ? 0 : static_cast<std::int64_t>(team->combats.front())));
  const std::string hero = comes ? team->heroes.front().id : "";
  // If the same hero already stands there, he is left alone. Refreshes come often, and building
  // the figure again each time would restart his animation.
  if (const auto* figure = place.children().empty() ? nullptr : dynamic_cast<Figure*>(place.children().front().get());
      figure && figure->id() == hero)
    return;
  place.removeChildren();
  if (hero.empty()) return;
  constexpr float kSize = 1.1f;
  auto& figure = place.make<Figure>(hero, kSize);
  // The rival is mirrored, so that the two figures face opposite ways.
  if (!own) figure.setScale({-1, 1});
  figure.play("stand", true);
}

void RuxFightMainMediator::showLamps() {
  const RuxFight& evening = _system.getRuxFight();
  for (int round = 1; round <= RuxFightPlan::kFristMatchMaxRound; ++round) {
    Node& lamp = child("main.lamps.round_" + std::to_string(round));
    const RuxRival* rival = evening.getRivalInfoByRound(round);
    // A result of 1 is a win, 0 a defeat and -1 undecided; a round without a rival entry counts as
    // undecided and without a box.
    const int result = rival ? rival->result : -1, box = rival ? rival->rewardState : 0;
    const bool now = round == evening.getRound();
    lamp.child("lit").setVisible(result == 1);
    lamp.child("now").setVisible(now);
    // A won round has full opacity, a lost one is grey at 150, and an undecided one has 190 if it
    // is the present round and 100 otherwise.
    lamp.child("lamp").setGray(result == 0).setOpacity(result == 1 ? 255 : result == 0 ? 150 : now ? 190 : 100);
    lamp.child("box").setVisible(box > 0);
    if (box > 0) lamp.child<Sprite>("box").setPicture(Pictures::icon(box == 2 ? "chestGold" : "chestSilver", 44));
  }
}

void RuxFightMainMediator::refreshWhenDue() {
  const std::int64_t now = world().get<TimeUtil>().now();
  // Zero has to be tested separately, since any clock time is later than 0 and would trigger a
  // question each second.
  if (!_next || now < _next) return;
  // Seconds until the server is asked again if no answer comes.
  constexpr std::int64_t kAgain = 5;
  // Set before the request, so that the next ticks do not ask again at once. If the question goes
  // out at 100 and nothing redraws the screen, it is repeated at 105; a refresh() in between sets
  // a new time.
  _next = now + kAgain;
  _system.requestRefreshCurrVsInfo();
}

void RuxFightMainMediator::tick() {
  // The clock and the figures belong to the own fight, so there is nothing to update while a page
  // covers the screen.
  if (!child("main").visible()) return;
  const bool fighting = _system.getCurRoundTimeStatus() == RuxTimeStatus::kFighting;
  setText("main.clock.time.text",
          fighting ? text("RuxFight_Tips48") : _system.getRemainTime(RuxTimeStatus::kPreNoEmbattle).text);
  // This needs runningFight() and not fightToWatch(), which is empty as soon as the winner has
  // been seen. A known winner takes the place of the clock.
  const std::string winner = _system.getSeenWinner(runningFight());
  child("main.clock.time").setVisible(winner.empty());
  child("main.clock.winner").setVisible(!winner.empty());
  setText("main.clock.winner", text("RuxFight_Winner", Value::map({{"name", winner}})));
  // The sides take turns by the server's clock: the player's hero attacks on even seconds, the
  // rival's on odd ones.
  if (fighting) playAttack(world().get<TimeUtil>().now() % 2 == 0 ? "own" : "rival");
  const bool danger = _system.isDangerous();
  child("main.danger").setVisible(danger);
  if (danger) setText("main.danger.text", text("RuxFight_Danger"));
}

/// The hero on this side attacks once, as a sign that the fight is on.
void RuxFightMainMediator::playAttack(const std::string& side) {
  Node& place = child("backgroundBG.scene." + side);
  if (place.children().empty()) return;
  if (auto* figure = dynamic_cast<Figure*>(place.children().front().get())) figure->play("attack");
}

/// Opens the box of this round, if there is one; otherwise shows the round's fight.
void RuxFightMainMediator::onClickRound(int round) {
  const RuxRival* rival = _system.getRuxFight().getRivalInfoByRound(round);
  if (!rival) return;
  // The order matters: a waiting box takes the tap, and only when it has been collected does the
  // same lamp open the fight. Without a report, a decided round just tells its result, and an
  // undecided one does nothing.
  if (rival->rewardState > 0) return _system.requestRoundBoxReward(round);
  if (!rival->reportKey.empty()) return _system.requestBattleRecord({.reportId = rival->reportKey});
  if (rival->result >= 0) showTip(text(rival->result ? "RuxFight_Tips55" : "RuxFight_Tips56"));
}

void RuxFightMainMediator::onClickMain() {
  const RuxFight& evening = _system.getRuxFight();
  // A fight to watch comes before everything else, then the team view for those already listed.
  // Only a player who is not listed reaches the hero count: with a limit of 10, nine heroes open
  // the popup and ten send the application.
  if (const std::string report = fightToWatch(); !report.empty())
    return _system.requestBattleRecord({.reportId = report});
  if (evening.getMyStatus() != RuxMyStatus::kNone) return popup(kRuxFightEmbattleView);
  const auto least = world().config().constant("RUX_ApplyLimit").integer();
  if (static_cast<std::int64_t>(_system.getOwnHeroIds().size()) < least) return popup(kRuxFightNoHeroView);
  _system.requestApply();
}

}  // namespace qel
