/*
 * Runs the main screen from the data that CrossArenaSystem holds. enterWithData binds the widgets,
 * taps and events, asks for new data and draws what is already there; the refresh event then draws
 * it all again. The field _state remembers which season state is on display, and it decides
 * between rivals to fight and the podium of the rest. A timer calls showTime each second, which
 * also notices when the season has moved on and asks for new data. The main button has two jobs,
 * and showButton and onClickFight test them in the same order.
 */
#include "qel/gameplay/crossarena/view/CrossArenaMediator.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "common/Number.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/Events.h"
#include "qel/base/ResetSystem.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/rank/api.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/team/api.h"

namespace qel {

void CrossArenaMediator::enterWithData(const ShowCrossArena& data) {
  _data = data;
  showTopInfo(*this, text("CrossArena_Title"), {CurrencyIdKind::kArena, CurrencyIdKind::kDiamond});
  // _steps and _podium have to be bound before the refresh at the end of this method, which uses
  // them without a null check.
  _steps = &bindWidget<ArenaSteps>(
      "main", {.choose = [this](const ArenaReport::Side& rival) { showRival(rival); },
               .tapOwn = [this] { popup(kArenaChangeImageView, {.type = ArenaSystemType::kCrossArena}); }});
  _podium = &bindWidget<ArenaPodium>(
      "main.rest.best", {.tap =
                             [this](const ArenaReport::Side& member) {
                               // The popup opens even when no cheers are left; it then says so and
                               // hides its button.
                               popup(kCrossArenaBoostView, {.rid = member.rid,
                                                            .nickName = member.nickname,
                                                            .headImg = member.headImg,
                                                            .headFrame = member.headFrame});
                             },
                         .note =
                             [this](const ArenaReport::Side& member) {
                               // The hint to cheer is left out for the player himself and once
                               // today's cheers are used up.
                               const bool mayCheer =
                                   member.rid != client().roleId() && system().getCrossArena().getBoostTimes() > 0;
                               return mayCheer ? text("CrossArena_Cheer") : std::string();
                             }});
  bindWidget<ArenaTries>("edges.bottom.fight.tries", {ArenaSystemType::kCrossArena});
  onTap("edges.btn_rank", [this] { push(kCrossArenaRankView); });
  onTap("edges.btn_reward", [this] { push(kCrossArenaRewardView); });
  onTap("edges.btn_report", [this] { popup(kArenaReportView, {.type = ArenaSystemType::kCrossArena}); });
  onTap("edges.grade", [this] { popup(kCrossArenaRuleView); });
  onTap("edges.town", [this] { push(kCrossArenaRewardView, {.curTabType = CrossArenaRewardView::kManito}); });
  onTap("edges.bottom.own", [this] {
    const std::string team(TeamType::kCrossArena);
    push(kTeamEmbattleMainView, {.teamType = team, .environment = team});
  });
  onTap("edges.bottom.rival", [this] {
    // chosen() gives null while no rival is selected, and the tap then does nothing.
    if (const ArenaReport::Side* rival = _steps->chosen())
      dispatch(EVT_SHOW_PLAYER_INFO, {.rid = rival->rid, .showType = system().infoType(), .extraData = {}});
  });
  onTap("edges.bottom.btn_change", [this] { system().requestRefreshRivals(); });
  onTap("edges.bottom.fight.btn_fight", &CrossArenaMediator::onClickFight);
  redPoint("edges.btn_reward", [this] { return system().getCrossArena().haveRewardRedPoint(); });
  redPoint("edges.btn_report", [this] { return system().getCrossArena().data().has("beaten"); });

  mapEvent(EVT_CROSSARENA_REFRESHDATA_SUCC, [this](const None&) { refresh(); });
  // The request is sent for each change of rank, while the tip depends on what the event says.
  mapEvent(EVT_CROSSARENA_RANKCHANGE, [this](const RankChange& change) {
    if (change.showTips) showTip(text("CrossArena_Beaten"));
    system().requestCrossArenaData();
  });
  // In the rest, the cheers that are left change what the podium offers.
  mapEvent(EVT_PLAYER_SYNCHRONIZED,
           [this](const Value&) { _state == CrossArenaState::kRest ? refresh() : showButton(); });
  mapEvent(EVT_RESET_DONE, [this](const auto&) { system().requestCrossArenaData(); });
  // The countdown needs a call each second, and the same call detects a change of the season's
  // state.
  every(1, [this] { showTime(); });
  // The ranking may have changed during the last fight, and the player's team may be stronger.
  system().requestCrossArenaData();
  // Draws from the data held so far; EVT_CROSSARENA_REFRESHDATA_SUCC draws again when newer data
  // has come.
  refresh();
}

void CrossArenaMediator::didFinishLaunching() {
  // The flag was stored by enterWithData, so the report opens on top of a screen that is already
  // filled.
  if (_data.pushReportView) popup(kArenaReportView, {.type = ArenaSystemType::kCrossArena});
}

void CrossArenaMediator::resumeWithData(const Payload&) {
  // The player may have changed his teams on the screen above.
  system().requestCrossArenaData();
}

bool CrossArenaMediator::areFightsOpen() const {
  // The state alone is not enough: until the rivals are there, the steps and the fight button
  // would have nothing to offer.
  return system().getCrossArena().getSeasonStatus() == CrossArenaState::kChallenge &&
         !system().getData().rivals.empty();
}

void CrossArenaMediator::refresh() {
  // This has to come before showTime, which takes a difference between _state and the season for a
  // change and would send a request instead of drawing the time.
  _state = system().getCrossArena().getSeasonStatus();
  for (const char* node :
       {"main.steps", "main.beam", "edges.bottom.rival", "edges.bottom.btn_change", "edges.bottom.fight.tries"})
    child(node).setVisible(areFightsOpen());
  // These words belong to a chosen rival, and showRival makes them visible again.
  child("main.words").setVisible(false);
  child("main.rest").setVisible(_state == CrossArenaState::kRest);
  showTeams("edges.bottom.own.card", system().getData().own);
  // showTeams has just written the nickname and the town into these two labels, so the player's
  // own captions must come after it.
  setText("edges.bottom.own.card.name", text("Arena_You"));
  setText("edges.bottom.own.card.town", text("CrossArena_Teams"));
  if (areFightsOpen()) showSteps();
  if (_state == CrossArenaState::kRest) {
    // The list is a copy, since the club names in it are replaced for display and the system's
    // data must keep the real ones.
    std::vector<ArenaReport::Side> best = system().getData().members;
    // The podium has a line for the club, which shows the town here.
    for (ArenaReport::Side& member : best) member.club = system().getTownName(member.rid);
    _podium->show(best);
  }
  showGrade();
  showTown();
  showTime();
  showButton();
}

// --- the rivals

void CrossArenaMediator::showSteps() {
  const CrossArenaNow& data = system().getData();
  std::vector<ArenaSteps::Stander> all{{data.own, numberText(data.own.rank), true}};
  for (const ArenaReport::Side& rival : data.rivals) {
    // A rival from a higher grade carries that grade's name as a note. The note also marks him for
    // the selection below, so it must stay empty for all others.
    const bool promotes = rival.stage > data.own.stage;
    all.push_back({rival, numberText(rival.rank), false,
                   promotes ? system().getCrossArena().grades().getName(rival.stage) : std::string()});
  }
  // Sorts from the weakest to the strongest. The ranks are swapped between the two tuples because
  // a higher number is a worse place: grade 3 place 40 comes first, then grade 3 place 12, then
  // grade 4 place 50.
  std::ranges::sort(all, [](const auto& a, const auto& b) {
    return std::tuple(a.side.stage, b.side.rank) < std::tuple(b.side.stage, a.side.rank);
  });
  // The weakest rival of the next grade is selected first.
  const auto next = std::ranges::find_if(all, [](const auto& one) { return !one.note.empty(); });
  // The id is copied out before the list is moved into the widget, as next points into that list.
  // It stays empty when no rival is of a higher grade.
  const std::string first = next == all.end() ? std::string() : next->side.rid;
  _steps->show(std::move(all), first);
}

void CrossArenaMediator::showTeams(const std::string& card, const ArenaReport::Side& side) {
  constexpr int kTeams = 3;
  setText(card + ".name", side.nickname);
  setText(card + ".town", system().getTownName(side.rid));
  setText(card + ".power", GameStyle::amountText(static_cast<std::int64_t>(side.combat)));
  Node& row = child(card + ".teams");
  // The card is filled anew for each rival and each refresh, so the old teams have to go first.
  row.removeChildren();
  // Waves count from 1. A wave without heroes still gets its row, so the card keeps three rows.
  for (int wave = 1; wave <= kTeams; ++wave) {
    Node& team = row.add(child("team").clone());
    team.setVisible(true);
    for (const ArenaReport::Hero& hero : side.heroes)
      if (hero.wave == wave) team.add(makePortrait(hero.id, 28));
  }
}

void CrossArenaMediator::showRival(const ArenaReport::Side& rival) {
  showTeams("edges.bottom.rival.card", rival);
  child("main.words").setVisible(true);
  setText("main.words.name", rival.nickname);
  setText("main.words.text", system().mottoOf(rival));
}

// --- the grade, the town and the time

void CrossArenaMediator::showGrade() {
  const CrossArena& arena = system().getCrossArena();
  const CrossArenaGrades::Place own = arena.getGrade();
  // Stage 0 means that the player has no place yet, and there is no row to read for it. The comma
  // with void() drops the result of setVisible, so that the method can return on the same line.
  if (own.stage == 0) return child("edges.grade").setVisible(false), void();
  child("edges.grade").setVisible(true);
  view()
      .child<Sprite>("edges.grade.card.pic")
      .setPicture(Pictures::icon(arena.grades().row(own.stage)["GradePic"].text(), 68));
  setText("edges.grade.card.name",
          text("CrossArena_YourGrade", Value::map({{"grade", arena.grades().getName(own.stage)}})));
  GameStyle::setCrossArenaGradeText(label("edges.grade.card.name"),
                                    arena.grades().row(own.stage)["RankCatalog"].asInt());
  Node& wins = child("edges.grade.card.wins");
  wins.removeChildren();
  const bool top = own.stage == arena.grades().getTopGradeId(), promotes = arena.isCanPromote();
  // With 3 wins needed and 1 won, the first star is bright and the other two are grey and darker.
  // No stars are made in the top grade, or when the player can already fight for the next one.
  for (int i = 0; i < arena.getPromoteWinTimes() && !top && !promotes; ++i) {
    Node& star = wins.add(child("win").clone());
    const bool won = i < arena.getGradeWinTimes();
    star.setVisible(true).setGray(!won).setBrightness(won ? 0 : -70);
  }
  const bool rests = _state == CrossArenaState::kRest;
  wins.setVisible(!top && !promotes && !rests);
  // The order of the tests matters: the top grade is ruled out before the name of grade own.stage
  // + 1 is looked up, as that grade would not exist.
  setText("edges.grade.card.next",
          rests      ? text("CrossArena_Ended", Value::map({{"rank", own.rank}}))
          : top      ? text("CrossArena_Top")
          : promotes ? text("CrossArena_Promotes", Value::map({{"grade", arena.grades().getName(own.stage + 1)}}))
                     : text("CrossArena_Wins", Value::map({{"num", arena.getPromoteWinTimes()},
                                                           {"rank", arena.grades().getPromoteCondition(own.stage)}})));
}

void CrossArenaMediator::showTown() {
  const ArenaReport::Side& best = system().getData().best;
  // Stage 0 stands for a town without a best player, whose card is hidden and not filled.
  child("edges.town").setVisible(best.stage > 0);
  if (best.stage == 0) return;
  setText("edges.town.card.earns",
          text("CrossArena_Earns", Value::map({{"town", townOf(client(), world().get<Player>().getRid())}})));
  setText("edges.town.card.earner", text("CrossArena_Earner", Value::map({{"name", best.nickname}})));
  Node& rewards = child("edges.town.card.rewards");
  rewards.removeChildren();
  // The rank counts within the grade of the town's best player, which is what getReward expects.
  const std::string reward = system().getCrossArena().grades().getReward({best.stage, best.rank}, "BestPlayerReward");
  get<IconFactory>().fill(rewards, RewardSystem(world()).getContent(reward),
                          {.showAmount = false, .tips = false, .size = 48});
}

void CrossArenaMediator::showTime() {
  const CrossArena& arena = system().getCrossArena();
  // The season's state has changed while the screen was open.
  const CrossArenaState now = arena.getSeasonStatus();
  // The exchange stores the new state even when it differs, so a change leads to one request and
  // not to another one each second. The label keeps its old text for that one tick.
  if (std::exchange(_state, now) != now) return system().requestCrossArenaData();
  const std::string left = system().getRankTimeStr(arena.getRemainTime());
  // The preparation shows when the fights begin; the other states show the player's place and the
  // time that is left.
  setText("edges.grade.card.place",
          _state == CrossArenaState::kPrepare
              ? text("CrossArena_Tips_5", Value::map({{"time", system().getStartTimeStr()}}))
              : text(_state == CrossArenaState::kRest ? "CrossArena_RestLeft" : "CrossArena_PlaceLeft",
                     Value::map({{"rank", arena.getGrade().rank}, {"time", left}})));
}

/// The main button starts a fight, or takes the reward that the town has earned.
void CrossArenaMediator::showButton() {
  const CrossArena& arena = system().getCrossArena();
  const bool prize = arena.haveRewardManito();
  // The two reasons exclude each other: fights are open only during the challenge, and the town's
  // reward can be claimed only during the rest.
  child("edges.bottom.fight.btn_fight").setVisible(areFightsOpen() || prize);
  setText("edges.bottom.fight.btn_fight", text(prize                           ? "CrossArena_UI_Text_34"
                                               : arena.getChallengeTimes() > 0 ? "Arena_Fight"
                                                                               : "Arena_OneMore"));
}

void CrossArenaMediator::onClickFight() {
  // The reward is tested first, as in showButton, so that the tap does what the button's text
  // says.
  if (system().getCrossArena().haveRewardManito()) return system().requestServerReward({});
  // The rival is copied into the callback, because a refresh may replace the rivals while the
  // player is still being asked.
  if (const ArenaReport::Side* rival = _steps->chosen())
    system().askBeforeFight(system().ownCombat(), *rival,
                            bind([this, one = *rival] { system().requestEnterBattle(one); }));
}

}  // namespace qel
