/*
 * Draws the arena screen from the ClubArena state that _system holds. enterWithData wires buttons
 * and events, draws what is already known and then asks for newer data; EVT_CLUBARENA_REFRESH
 * leads back to refresh, which rebuilds the clubs and themes from scratch. _chosen links the theme
 * boards with the fight and team buttons. A player whose club takes no part gets an explanation in
 * place of standings and fights.
 */
#include "qel/gameplay/club/view/ClubArenaMediator.h"

#include <algorithm>
#include <array>
#include <utility>

#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "legs/TimeUtil.h"
#include "qel/base/Events.h"
#include "qel/base/ResetSystem.h"
#include "qel/gameplay/club/view/ClubViews.h"
#include "qel/gameplay/club/view/FreeLayer.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TopInfoWidget.h"

namespace qel {

void ClubArenaMediator::enterWithData(const ShowClubArena& data) {
  _data = data;
  showTopInfo(*this, text("ClubArenaTheme_UI38"));
  onTap("btn_rule", [this] { popup(kClubArenaRuleView); });
  onTap("btn_report", [this] { popup(kArenaReportView, {.type = ArenaSystemType::kClubArena}); });
  // _chosen is read when the button is tapped, so the popup gets the theme chosen at that moment.
  onTap("btn_team", [this] { popup(kClubArenaTeamView, {_chosen}); });
  onTap("btn_fight", [this] { popup(kClubArenaRivalsView, {_chosen}); });
  onTap("reward_btn", [this] {
    const ClubArena& arena = _system.getClubArena();
    // The button claims a waiting reward first; only without one does it open the rules.
    if (arena.canTakeReward || arena.canTakeExtraReward) return _system.requestTakeBox();
    popup(kClubArenaSelfRuleView);
  });
  redPoint("reward_btn",
           [this] { return _system.getClubArena().canTakeReward || _system.getClubArena().canTakeExtraReward; });
  redPoint("btn_report", [this] { return _system.hasNewBattleReport(); });
  mapEvent(EVT_CLUBARENA_REFRESH, &ClubArenaMediator::refresh);
  setClickEnv("clubarena.guidetouchpanel", "guidetouchpanel");
  setClickEnv("clubarena.reward_btn", "reward_btn");
  mapEvent(EVT_RESET_DONE, [this](const auto&) { _system.requestGetMainInfo(); });
  // Closes the screen when the player fights for no club any more, for example because the week is over in which he
  // still fought for a club that he has left.
  mapEvent(EVT_PLAYER_SYNCHRONIZED, [this, fights = _system.hasClub()](const Value&) mutable {
    // exchange stores the new state and returns the old one, so the screen closes just when true
    // turns into false. A player who had no club on entering isn't sent away.
    if (std::exchange(fights, _system.hasClub()) && !fights) dismiss();
  });
  refresh();
  _system.requestGetMainInfo(bind([this] { notifyWaiting("enter_clubArena_view"); }));
  _system.showEarned();
  every(60, [this] { showTime(); });
  // Asks only when the known time of the next change has passed, rather than on each round.
  askEvery(60, [this] {
    if (_system.getClubArena().stateChangeTime <= world().get<TimeUtil>().now()) _system.requestGetMainInfo();
  });
}

void ClubArenaMediator::didFinishLaunching() {
  if (_data.pushReportView) popup(kArenaReportView, {.type = ArenaSystemType::kClubArena});
}

void ClubArenaMediator::onBack() { get<ContestDoors>().leave(*this); }

void ClubArenaMediator::refresh() {
  const ClubArena& arena = _system.getClubArena();
  // Keeps the player's choice over a refresh while its theme still exists. Otherwise it falls back
  // to the best theme, or to none.
  if (!arena.getThemeById(_chosen)) _chosen = arena.best() ? arena.best()->id : "";
  showClubs();
  child("themes").removeChildren();
  for (const ClubArenaThemeRecord& theme : arena.themes) addTheme(theme);
  showTime();
  for (const char* part : {"reward_btn", "btn_report", "time"}) child(part).setVisible(arena.takesPart);
  child("alone").setVisible(!arena.takesPart);
  if (!arena.takesPart) showWhatItIs();
  setText("reward_btn.points", text("ClubArena_Points", Value::map({{"num", arena.totalScore}})));
  const Value& steps = _system.getSeasonConfig()["StageNeedScore"];
  // Going backwards through ascending steps leaves the lowest one above the score: with 100, 300
  // and 600, a score of 150 gives 300 and a bar at 50 percent. The initial 1 keeps the division
  // valid when no step is above.
  double next = 1;
  for (std::size_t i = steps.size(); i > 0; --i)
    if (steps.at(i - 1).integer() > arena.totalScore) next = steps.at(i - 1).number();
  view()
      .child<Bar>("reward_btn.steps")
      .setPercent(arena.rewardFull ? 100 : static_cast<float>(100 * static_cast<double>(arena.totalScore) / next));
  const bool plays = arena.takesPart && !_chosen.empty();
  child("btn_fight").setVisible(plays && !_system.isResting());
  child("btn_team").setVisible(plays);
  child("weights").setVisible(plays);
  setText("btn_fight.what", text("ClubArena_Fight") + ": " + text(_system.getThemeConfig(_chosen).name));
  // With 2 challenges left, tickets 1 and 2 show and 3 is hidden.
  for (int ticket = 1; ticket <= 3; ++ticket)
    child("btn_fight.ticket" + std::to_string(ticket)).setVisible(ticket <= arena.challengeTimes);
  refreshRedPoints();
}

/// Tells a player whose club takes no part why that is, from when it may take part, and what the best club gets.
void ClubArenaMediator::showWhatItIs() {
  setText("alone.text", _system.getWhyNot());
  const auto first = world().config().row<"RankReward">(_system.getSeasonConfig()["SeasonRankReward"].at(0).view());
  // Without a row for the first reward band there are no prizes to show.
  child("alone.prizes").setVisible(!first.isNull());
  get<IconFactory>().fill(child("alone.prizes.goods"), world().get<RewardSystem>().getContent(first["Reward"].text()),
                          {.size = 56});
}

void ClubArenaMediator::showTime() {
  // The time can run out before newer data arrives, so a negative rest is shown as 0.
  const std::int64_t left = _system.getClubArena().stateChangeTime - world().get<TimeUtil>().now();
  setText("time.text", _system.isResting()
                           ? text("ClubArena_Rest")
                           : text("ClubArena_Ends",
                                  Value::map({{"time", _system.getRankTimeStr(std::max<std::int64_t>(left, 0))}})));
}

void ClubArenaMediator::showClubs() {
  // The horizontal place of each flag. The length of this list also limits how many clubs are
  // shown, here eight.
  constexpr std::array kPlaces = {198.0f, 304.0f, 428.0f, 550.0f, 650.0f, 750.0f, 850.0f, 950.0f};
  constexpr std::array kFlags = {"pennantTeal", "pennantRed", "pennantViolet", "pennantBlue"};
  const ClubArena& arena = _system.getClubArena();
  Node& clubs = freeLayerOf(child("line.clubs"));
  clubs.removeChildren();
  for (std::size_t i = 0; i < std::min(arena.clubs.size(), kPlaces.size()); ++i) {
    const ClubArena::Club& club = arena.clubs[i];
    // The player's own club is recognised by its rank.
    const bool own = club.rank == arena.clubRank;
    Node& flag = clubs.add(child(own ? "own" : "club").clone());
    flag.setVisible(true).setAnchor({0.5f, 0.5f}).setPosition(kPlaces[i], own ? 80 : 100);
    flag.child<Sprite>("emblem").setPicture(Pictures::icon(club.icon, own ? 56 : 40));
    flag.child<Label>("place").setText(std::to_string(club.rank));
    // The four colours repeat, so the fifth position starts again with teal. The own club keeps
    // the look of its template.
    if (!own) flag.child<Cutout>("flag").setCutout(kFlags[i % kFlags.size()]);
    // Name and score are copied, because club refers to arena data that may be replaced before the
    // tap.
    onTap(flag, [this, name = club.clubName, score = club.score] {
      showTip(text("ClubArena_ClubPoints", Value::map({{"club", name}, {"num", GameStyle::amountText(score)}})));
    });
  }
}

void ClubArenaMediator::addTheme(const ClubArenaThemeRecord& theme) {
  Node& board = child("themes").add(child("theme").clone());
  board.setVisible(true).setName("theme" + theme.id);
  const bool lit = theme.id == _chosen && _system.getClubArena().takesPart;
  board.child("lamp").setVisible(lit);
  board.child("board").setVisible(!lit);
  board.child("boardLit").setVisible(lit);
  const ClubArenaThemeRow& row = _system.getThemeConfig(theme.id);
  board.child<Label>("name").setText(text(row.name));
  const bool plays = _system.getClubArena().takesPart;
  for (const char* rule : {"rule", "task"}) board.child<Label>(rule).setText(text(row.desc));
  board.child("rule").setVisible(!plays);
  board.child("task").setVisible(plays);
  board.child("standing").setVisible(plays);
  // When the player's club takes no part, a tap only explains the theme, and the heroes and
  // standing below aren't filled in.
  if (!plays) return onTap(board, [this, rule = row.longDesc] { showTip(text(rule)); });
  // Gaps aside, six portraits at 36 take 216 and five at 46 take 230, so the smaller size makes
  // room for a sixth. Further heroes aren't shown.
  const float size = theme.heroes.size() > 5 ? 36.0f : 46.0f;
  for (std::size_t i = 0; i < std::min<std::size_t>(theme.heroes.size(), 6); ++i)
    board.child("heroes").add(makePortrait(theme.heroes[i], size));
  board.child<Label>("standing.place")
      .setText(theme.rank > 0 ? text("Club_Arena_Take_Match_Rank", Value::map({{"rank", theme.rank}}))
                              : text("ClubArena_NoPlace"));
  board.child("standing.gain").setVisible(theme.gain > 0);
  board.child<Label>("standing.gain.text").setText(text("ClubArena_Gain", Value::map({{"num", theme.gain}})));
  // The first tap chooses the theme, the second opens its rivals. While the arena rests, a second
  // tap just chooses it again.
  onTap(board, [this, id = theme.id] {
    if (_chosen == id && !_system.isResting()) return popup(kClubArenaRivalsView, {id});
    _chosen = id;
    refresh();
  });
}

}  // namespace qel
