/*
 * Shows the rewards of the World Stage on four tabs: today's score, grades reached, the best
 * player of the town, and daily places. showTab sets _tab, and prizes() then turns the model's
 * data into one common row type, which is kept in _prizes. The table's callbacks read _prizes by
 * row number, so list and vector have to change together. A claim goes to the request that fits
 * the tab, and its callback calls refresh, which builds rows, head and red points again.
 */
#include "qel/gameplay/crossarena/view/CrossArenaReward.h"

#include <algorithm>

#include "engine/Backdrop.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "qel/base/Events.h"
#include "qel/base/ResetSystem.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"
#include "qel/gameplay/common/TopInfoWidget.h"

namespace qel {

void CrossArenaReward::enterWithData(const ShowCrossArenaReward& data) {
  view().child<Backdrop>("backgroundBG").replaceBy("taiguo");
  showTopInfo(*this, text("Arena_Prizes"), {CurrencyIdKind::kArena, CurrencyIdKind::kDiamond, CurrencyIdKind::kGold});
  const CrossArena& arena = system().getCrossArena();
  // showHead greys this button when nothing is ready, and the tap reads that look as its lock: a
  // grey button only shows a tip. The id 0 stands in place of a single reward's goal.
  onTap("main.head.btn_all",
        [this] { child("main.head.btn_all").gray() ? showTip(text("TASK_NOTFINISH")) : claim(0); });
  view().child<TableView>("main.list").onTap("btn_get", [this](int row) {
    // Rows count from 1. The id is a score on the score tab and a grade on the others.
    claim(_prizes[static_cast<std::size_t>(row - 1)].id);
  });
  // An empty text leaves the town tab open; without a best player the text gives the reason why it
  // is locked.
  const std::string nobody = system().getData().best.stage ? std::string() : text("CrossArena_Tips_7");
  // A caller may ask for the town tab while it is locked, and the screen then opens on the daily
  // places instead.
  const bool locked = !nobody.empty() && data.curTabType == CrossArenaRewardView::kManito;
  bindWidget<TabBtnWidget>(
      "tab_panel",
      {.btnDatas =
           {{text("CrossArena_UI_Text_26"), "ticket", {}, [&arena] { return arena.haveRewardIntegralRedPoint(); }},
            {text("CrossArena_UI_Text_27"), "star", {}, [&arena] { return arena.haveRewardGradeRedPoint(); }},
            {text("CrossArena_UI_Text_28"), "worldStage", nobody, [&arena] { return arena.haveRewardManito(); }},
            {text("CrossArena_UI_Text_29"), "ranking"}},
       .onClickTab = [this](int tab) { showTab(tab); },
       .selected = static_cast<int>(locked ? CrossArenaRewardView::kRule : data.curTabType),
       .ignoreRedSelectState = true});
  mapEvent(EVT_RESET_DONE, [this](const auto&) { refresh(); });
  mapEvent(EVT_ARENA_REFRESHARENABYERROR, [this](const None&) { dismiss(); });
}

void CrossArenaReward::showTab(int tab) {
  _tab = static_cast<CrossArenaRewardView>(tab);
  // prizes() chooses its source by _tab, so _tab has to be set first.
  _prizes = prizes();
  auto& list = view().child<TableView>("main.list");
  list.show(_prizes.size(), [this](Node& cell, int row) { fillCell(cell, row); });
  // Long lists of places begin at the player's own place, or at that of his town's best.
  const bool places = _tab == CrossArenaRewardView::kManito || _tab == CrossArenaRewardView::kRule;
  const auto own = std::ranges::find_if(_prizes, [](const Prize& prize) { return !prize.note.empty(); });
  // Notes on the score and grade tabs mean something else, so only the lists of places scroll. The
  // 1 is added because the table's rows count from 1.
  if (places && own != _prizes.end()) list.showRow(static_cast<int>(own - _prizes.begin()) + 1, false);
  showHead();
}

void CrossArenaReward::refresh() {
  _prizes = prizes();
  // The cell function that showTab gave to the table reads _prizes itself, so only the new length
  // is passed on.
  view().child<TableView>("main.list").reload(_prizes.size());
  showHead();
  refreshRedPoints();
}

// Lists the bands of all grades for one kind of reward, from the last places of grade 1 up to the
// first place of the top grade. The row that contains `here` gets a note, which showTab uses to
// scroll to it; a `here` with stage 0 marks no row.
std::vector<CrossArenaReward::Prize> CrossArenaReward::placeRewards(std::string_view field,
                                                                    CrossArenaGrades::Place here) const {
  const CrossArenaGrades& grades = system().getCrossArena().grades();
  std::vector<Prize> prizes;
  for (int grade = 1; grade <= grades.getTopGradeId(); ++grade) {
    // The places are listed from last to first, like the grades.
    auto places = grades.getBands(grade, field);
    std::ranges::reverse(places);
    for (const CrossArenaGrades::Band& band : places) {
      // New players join the lowest grade, so it may have more places than its row says.
      const int size = grade == 1 ? std::max(grades.getRankSpace(1), system().getData().size - grades.firstOf(1) + 1)
                                  : grades.getRankSpace(grade);
      // A band may reach beyond the grade: 21 to 999 in a grade of 50 places is shown as 21 – 50.
      // If the cut leaves no more than the first place, that place stands alone.
      const int last = std::min(band.to, size);
      const std::string range =
          std::to_string(band.from) + (last > band.from ? " – " + std::to_string(last) : std::string());
      // Compares with the band's own end and not with the shortened one, so the mark follows the
      // band that the config defines.
      const bool stands = grade == here.stage && here.rank >= band.from && here.rank <= band.to;
      prizes.push_back({.goal = range,
                        .rewards = RewardSystem(world()).getContent(band.reward),
                        .note = stands ? text("CrossArena_Here") : std::string(),
                        .id = grade});
    }
  }
  return prizes;
}

std::vector<CrossArenaReward::Prize> CrossArenaReward::prizes() const {
  const CrossArena& arena = system().getCrossArena();
  const ArenaReport::Side& best = system().getData().best;
  // Both lists of places share one builder; the town tab marks the place of the town's best
  // player, the daily tab the player's own.
  if (_tab == CrossArenaRewardView::kManito) return placeRewards("BestPlayerReward", {best.stage, best.rank});
  if (_tab == CrossArenaRewardView::kRule) return placeRewards("DailyRankReward", arena.getGrade());
  const bool byScore = _tab == CrossArenaRewardView::kIntegral;
  std::vector<Prize> prizes;
  for (const CrossArenaPrize& reward : byScore ? arena.getListRewardIntegral() : arena.getListRewardLevel()) {
    const int fights = reward.needChangeTimes - arena.getTotalChallengeTimes();
    // The note is for grades that are reached but still lack fights: with 10 needed and 7 fought
    // this season, it asks for 3 more. The score tab has no such condition.
    const bool reached = !byScore && reward.goal <= arena.getHighestGrade() && fights > 0;
    // The goal text stays empty for grades, as fillCell shows the grade's name from the id.
    prizes.push_back({.goal = byScore ? std::to_string(reward.goal) : std::string(),
                      .rewards = RewardSystem(world()).getContent(reward.reward),
                      .state = reward.state,
                      .note = reached ? text("CrossArena_MoreFights", Value::map({{"num", fights}})) : "",
                      .id = reward.goal});
  }
  return prizes;
}

void CrossArenaReward::showHead() {
  const CrossArena& arena = system().getCrossArena();
  const CrossArenaGrades::Place own = arena.getGrade();
  const ArenaReport::Side& best = system().getData().best;
  const std::string season = arena.grades().getReward(own, "SeasonRankReward");
  // The player's place, which some tabs replace by something else.
  std::string caption = text("CrossArena_UI_Text_108"), hint;
  // Begins as the player's own standing. The score and town tabs replace it, the other two keep
  // it.
  std::string value = system().standingText({.rank = own.rank, .stage = own.stage}, false);
  bool ready = false;
  switch (_tab) {
    case CrossArenaRewardView::kIntegral:
      caption = text("Arena_ScoreToday");
      value = std::to_string(arena.getTodayScore());
      hint = text("Arena_ScoreRule",
                  Value::map({{"win", arena.getFightScore(true)}, {"lose", arena.getFightScore(false)}}));
      ready = arena.haveRewardIntegralRedPoint();
      break;
    case CrossArenaRewardView::kUpgrade:
      hint = text("CrossArena_GradeRule");
      ready = arena.haveRewardGradeRedPoint();
      break;
    case CrossArenaRewardView::kManito:
      caption = text("CrossArena_Best", Value::map({{"name", best.nickname}, {"level", best.level}}));
      ready = arena.haveRewardManito();
      hint = best.club.empty() ? text("ArenaRsetNotClubTitle_Text") : best.club;
      // The button says as much when there is something to take, and leaves little room.
      if (!ready) hint += "\n" + text(arena.data().has("town") ? "CrossArena_TownTaken" : "CrossArena_TownRule");
      // Has to run before the next statement, as value still holds the player's own standing here
      // and then becomes that of the town's best.
      if (own.stage > 0) hint += "\n" + text("CrossArena_You", Value::map({{"standing", value}}));
      value = system().standingText(best, false);
      break;
    case CrossArenaRewardView::kRule:
      hint = text(season.empty() ? "CrossArena_DayRule" : "CrossArena_DaySeasonRule");
      break;
  }
  Node& income = child("main.head.income");
  // Cleared on every tab, so that the head or the season's reward of the tab before does not stay
  // on the two tabs that put nothing here.
  income.removeChildren();
  if (_tab == CrossArenaRewardView::kManito) {
    Node& head = income.add(get<IconFactory>().createPlayerIcon(best.headImg, 64, best.headFrame));
    // The id is copied, because the tap comes later and best refers to data that may have changed
    // by then.
    onTap(head, [this, rid = best.rid] {
      dispatch(EVT_SHOW_PLAYER_INFO, {.rid = rid, .showType = system().infoType(), .extraData = {}});
    });
  } else if (_tab == CrossArenaRewardView::kRule) {
    get<IconFactory>().fill(income, RewardSystem(world()).getContent(season), {.size = 64});
  }
  setText("main.head.caption", caption);
  setText("main.head.value", value);
  setText("main.head.hint", hint);
  child("main.head.btn_all")
      .setVisible(_tab != CrossArenaRewardView::kRule && (ready || _tab != CrossArenaRewardView::kManito));
  child("main.head.btn_all").setGray(!ready);
  setText("main.head.btn_all", text(_tab == CrossArenaRewardView::kManito ? "Arena_Take" : "Arena_TakeAll"));
}

void CrossArenaReward::fillCell(Node& cell, int row) {
  // Cells may be used for different rows and tabs, so visibility is set for both cases each time
  // and not only switched on.
  const Prize& prize = _prizes[static_cast<std::size_t>(row - 1)];
  const bool byScore = _tab == CrossArenaRewardView::kIntegral;
  cell.child("what").setVisible(byScore);
  cell.child<Label>("what").setText(text("Arena_Score"));
  cell.child("goal").setVisible(!prize.goal.empty());
  cell.child<Label>("goal").setText(prize.goal);
  cell.child("medal").setVisible(_tab == CrossArenaRewardView::kUpgrade);
  cell.child("grade").setVisible(!byScore);
  if (!byScore) {
    const CrossArenaGrades& grades = system().getCrossArena().grades();
    // Only valid off the score tab, where the id is a grade; a score would look up a wrong row.
    const auto grade = grades.row(prize.id);
    cell.child<Sprite>("medal").setPicture(Pictures::icon(grade["GradePic"].text(), 56));
    cell.child<Label>("grade").setText(grades.getName(prize.id));
    GameStyle::setCrossArenaGradeText(cell.child<Label>("grade"), grade["RankCatalog"].asInt());
  }
  Node& rewards = cell.child("rewards");
  rewards.removeChildren();
  get<IconFactory>().fill(rewards, prize.rewards, {.size = 96});
  rewards.setGray(prize.state == CrossArenaRewardState::kRewarded);
  const bool ready = prize.state == CrossArenaRewardState::kRewardTrue;
  cell.child("btn_get").setVisible(ready);
  cell.child("state").setVisible(!ready);
  const bool open = prize.state == CrossArenaRewardState::kRewardFalse;
  // A claimed reward says so, and an open one without a note says that it is not reached yet. What
  // remains shows its note, such as the fights that are missing or the mark of the player's place,
  // or nothing if the note is empty.
  cell.child<Label>("state").setText(prize.state == CrossArenaRewardState::kRewarded ? text("Arena_Taken")
                                     : open && prize.note.empty()                    ? text("Arena_NotYet")
                                                                                     : prize.note);
}

void CrossArenaReward::claim(int id) {
  // The list is built again only through this callback, so a row keeps its button until the
  // request has called back.
  const auto done = bind([this] { refresh(); });
  if (_tab == CrossArenaRewardView::kIntegral) return system().requestScoreReward(id, done);
  if (_tab == CrossArenaRewardView::kUpgrade) return system().requestRankReward(id, done);
  // The town's reward is a single one and needs no id. The tab of daily places matches none of the
  // three cases, so a call there does nothing.
  if (_tab == CrossArenaRewardView::kManito) system().requestServerReward(done);
}

}  // namespace qel
