/*
 * Shows the player's own fights and the great ones in a single table with two tabs.
 * requestReports() fills _lists, showTab() turns the chosen list into _rows, and fillCell() draws
 * a row with fillOwn() or fillGreat(). Cells and taps both find their report through at(), which
 * depends on _tab and _rows, so these two must change together. The marks of new reports and the
 * tab to return to are kept in the arena, where they outlast this popup.
 */
#include "qel/gameplay/arena/view/ArenaReportMediator.h"

#include <algorithm>
#include <cmath>
#include <tuple>
#include <utility>

#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "legs/TimeUtil.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/arena/controller/ArenaSystem.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {

void ArenaReportMediator::enterWithData(const OfArena& data) {
  _type = data.type;
  auto& list = view().child<TableView>("main.list");
  // The report is looked up at the time of the tap, so the handlers follow the tab and the rows
  // shown then.
  const auto report = [this](int row) -> const ArenaReport& { return at(row); };
  list.onTap("btn_watch", [this, report](int row) {
    // Read back by enterWithData() when the popup opens again, so that the player returns to the
    // tab he left.
    arena().reportTab = _tab;
    arena().newReports.erase(report(row).reportId);
    arena().requestReport(report(row).reportId);
  });
  list.onTap("btn_again", [this, report](int row) { fightBack(report(row)); });
  list.onTap("btn_share", [this, report](int row) {
    showChatShare(*this, MessageType::kReport,
                  Value::map({{"reportId", report(row).reportId}, {"gameEnv", arena().environment()}}));
  });
  list.onTap("btn_like", [this, report](int row) {
    arenaSystemOf(client(), _type).requestGiveThumbsUp(report(row).reportId, bind([this, row](int hearts) {
                                                         at(row).hearts = hearts;
                                                         view().child<TableView>("main.list").refresh(row);
                                                       }));
  });
  auto& toFights = view().child<Button>("main.empty.btn_go");
  toFights.setText(text("Arena_ToFights"));
  toFights.setVisible(true);
  onTap("main.empty.btn_go", [this] { close(); });
  onTap("main.btn_bow", [this] { arenaSystemOf(client(), _type).requestOnekeyWorship({}); });
  // Taking the remembered tab also resets it to 0, so it counts for one opening only. With 0 the
  // old marks are forgotten and the first tab is selected. With 1 or 2 the marks stay, so reports
  // not yet watched still look new.
  const int tab = std::exchange(arena().reportTab, 0);
  if (tab == 0) arena().newReports.clear();
  requestReports();
  bindWidget<TabBtnWidget>("tabs", {.btnDatas = {{text("Arena_Mine")}, {text("Arena_Great")}},
                                    .onClickTab = [this](int tab) { showTab(tab); },
                                    .selected = std::max(tab, 1)});
  mapEvent(EVT_ARENA_GETDATACLOSEVIEW, [this](const None&) { close(); });
  mapEvent(EVT_ARENA_REFRESHARENABYERROR, [this](const None&) { close(); });
  mapEvent(EVT_CLUBARENA_BATTLE_REPORT_OUT_TIME, [this](const None&) { requestReports(); });
}

void ArenaReportMediator::requestReports() {
  arena().requestArenaReport(bind([this](std::vector<ArenaReport> own, std::vector<ArenaReport> great) {
    _lists[0] = std::move(own);
    for (const ArenaReport& report : _lists[0])
      if (report.isNew) arena().newReports.insert(report.reportId);
    _lists[1] = std::move(great);
    // Must be set before showTab(), which shows the note about an empty list only once this is
    // true.
    _known = true;
    // The club arena has no list of the best fights.
    child("tabs").setVisible(!_lists[1].empty());
    // The tab where a replay began may be gone with the season.
    showTab(_lists[1].empty() ? 1 : _tab);
  }));
}

void ArenaReportMediator::showTab(int tab) {
  _tab = tab;
  // Tabs count from 1: tab 1 shows _lists[0], the player's own fights, and tab 2 shows _lists[1].
  const std::vector<ArenaReport>& reports = _lists[tab - 1];
  // Days are those of the player's time zone, like the times in the reports.
  const auto dayOf = [](const ArenaReport& report) { return TimeUtil::localDate("%Y%m%d", report.time); };
  const bool days = tab == 1 && arena().hasReportDays();
  _rows.clear();
  for (std::size_t i = 0; i < reports.size(); ++i) {
    // A date row follows the last report of its day and points to that report. If reports 0 and 1
    // are from one day and report 2 from another, the rows are report 0, report 1, the date of
    // report 1, report 2.
    if (days && i > 0 && dayOf(reports[i]) != dayOf(reports[i - 1])) _rows.push_back({i - 1, true});
    _rows.push_back({i});
  }
  auto& list = view().child<TableView>("main.list");
  constexpr float kReport = 84, kDay = 44;
  // This callback and fillCell() look into _rows, so the rows have to be complete before the table
  // is shown.
  list.setRowLength([this](int row) { return _rows[static_cast<std::size_t>(row - 1)].isDate ? kDay : kReport; });
  list.show(_rows.size(), [this](Node& cell, int row) { fillCell(cell, row); });
  child("main.btn_bow").setVisible(tab == 2 && !reports.empty() && _type != ArenaSystemType::kCrossArena);
  child("main.empty").setVisible(_known && tab == 1 && reports.empty());
}

void ArenaReportMediator::fillCell(Node& cell, int row) {
  const ArenaReport& report = at(row);
  const bool day = _rows[static_cast<std::size_t>(row - 1)].isDate;
  // Switches every part, so that a cell can serve as a date or as a report whatever it showed
  // before. This must come first, because the code below hides single parts again.
  for (const auto& part : cell.children()) part->setVisible(!day);
  cell.child("day").setVisible(day);
  if (day)
    return cell.child<Label>("day").setText(
        text("Club_Arena_Club_Report_Show_Time2", Value::map({{"year", TimeUtil::localDate("%Y", report.time)},
                                                              {"month", TimeUtil::localDate("%m", report.time)},
                                                              {"day", TimeUtil::localDate("%d", report.time)}})));
  const bool own = _tab == 1;
  own ? fillOwn(cell, report) : fillGreat(cell, report);
  cell.child("right").setVisible(!own);
  cell.child("btn_watch").setVisible(!report.isWipe);
  cell.child("btn_share").setVisible(own && !report.isWipe);
  cell.child("btn_like").setVisible(!own && _type != ArenaSystemType::kCrossArena);
  cell.child<Button>("btn_like").setText(std::to_string(report.hearts));
}

/// One of the player's own fights, as he saw it.
void ArenaReportMediator::fillOwn(Node& cell, const ArenaReport& report) {
  // report.won is from the attacker's view. If the player defended and the attacker lost, both
  // values are false, so they are equal and the player has won.
  const bool attacked = hasAttacked(report), won = report.won == attacked;
  const ArenaReport::Side &self = attacked ? report.attacker : report.defender,
                          &other = attacked ? report.defender : report.attacker;
  auto& result = cell.child<Label>("result");
  result.setText(text(won ? "Arena_ReportWon" : "Arena_ReportLost"));
  result.setOpacity(won ? 255 : 150);
  showHead(cell.child("left"), other);
  cell.child<Label>("name").setText(arena().nameOf(other));
  cell.child("combat").setVisible(other.combat > 0);
  cell.child<Label>("combat.number").setText(GameStyle::amountText(std::llround(other.combat)));
  cell.child<Label>("when").setText(arena().reportText(report, attacked));
  // An empty text means that there is no change to show. Then "kept" takes the place of the rank
  // and the trend.
  const std::string move = arena().rankChangeText(self);
  const bool risen = arena().hasRisen(self);
  cell.child("rank").setVisible(!move.empty());
  cell.child<Label>("rank").setText(move);
  GameStyle::setTrendText(cell.child<Label>("rank"), risen);
  cell.child("trend").setVisible(!move.empty());
  cell.child<Sprite>("trend").setPicture(Pictures::icon(risen ? "buff" : "debuff", 24));
  cell.child("kept").setVisible(move.empty());
  // Unless the arena marks all reports, only a defeat that changed the rank is marked as new.
  const bool matters = arena().marksAllReports() || (!won && !move.empty());
  cell.child("new").setVisible(arena().newReports.contains(report.reportId) && matters);
  cell.child("btn_again").setVisible(!won && report.inReach && !arena().isResting());
}

bool ArenaReportMediator::hasAttacked(const ArenaReport& report) const {
  return report.attacker.rid == world().get<Player>().getRid();
}

void ArenaReportMediator::fightBack(const ArenaReport& lost) {
  arena().askBeforeFight(
      arena().ownCombat(), hasAttacked(lost) ? lost.defender : lost.attacker,
      bind([this, id = lost.reportId] { arena().requestArenaRevenge(id, ArenaBattleFrom::kArenaChallenge); }));
}

/// A fight of two other players, and the place that they fought for. The loser is grey.
void ArenaReportMediator::fillGreat(Node& cell, const ArenaReport& report) {
  const ArenaReport::Side &left = report.attacker, &right = report.defender;
  // The left side leads if its stage was higher or, at equal stages, if its place had the smaller
  // number. The places are swapped between the tuples because a high stage is good but a low place
  // is. At equal stages, places 3 and 8 compare as 3 < 8, so "#3" is shown.
  const bool leads = std::tuple(right.stageBefore, left.before) < std::tuple(left.stageBefore, right.before);
  auto& place = cell.child<Label>("result");
  place.setText("#" + std::to_string((leads ? left : right).before));
  // fillOwn() dims this same label after a defeat, so full opacity has to be restored here.
  place.setOpacity(255);
  showHead(cell.child("left"), left).setGray(!report.won);
  showHead(cell.child("right"), right).setGray(report.won);
  cell.child<Label>("name").setText(left.nickname + " – " + right.nickname);
  cell.child<Label>("when").setText(
      text("Arena_GreatWon", Value::map({{"name", arena().nameOf(report.won ? left : right)},
                                         {"time", arena().getReportTimeStr(report.time)}})));
  // These parts belong to the player's own fights. fillCell() has just made them visible along
  // with the rest.
  for (const char* part : {"combat", "new", "rank", "trend", "kept"}) cell.child(part).setVisible(false);
  cell.child("btn_again").setVisible(false);
}

/// A tap on the portrait opens the player's card.
Node& ArenaReportMediator::showHead(Node& place, const ArenaReport::Side& side) {
  place.child<Label>("tag.level").setText(std::to_string(side.level));
  // Both values are taken now and stored in the handler, so a later tap doesn't depend on the
  // side, which lies in _lists.
  onTap(place.child("head"), [this, rid = side.rid, extra = arena().infoExtra(side)] {
    dispatch(EVT_SHOW_PLAYER_INFO, {.rid = rid, .showType = arena().infoType(), .extraData = extra});
  });
  // The portrait is returned so that fillGreat() can turn the loser's grey.
  return get<IconFactory>().showPlayer(place.child("head"), side.headImg, side.headFrame);
}

}  // namespace qel
