/*
 * Lists the fights of a round and reveals them one by one while the round is fought. A one-second
 * timer works out _running, which sets how many rows shownReportCount lets through. Reports are
 * asked for once per round through _asked, and the answer redraws the table. Outside the fights
 * all known reports are shown at once.
 */
#include "qel/gameplay/ruxfight/view/RuxFightFristMediator.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/widgets/RichText.h"
#include "engine/widgets/TableView.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {

void RuxFightFristMediator::setupView() {
  every(1, [this] { refreshTimeView(); });
  refreshView();
}

/// Called when the tournament has gone on, because there may be other fights to show.
void RuxFightFristMediator::refreshView() {
  // Forgetting the asked rounds lets the current one be requested again, since its reports may
  // have changed.
  _asked.clear();
  showReports();
  refreshTimeView();
  // Round 1 has no earlier round to show, so it is asked for just when its fights begin, by
  // refreshTimeView.
  if (const int round = _system.getRuxFight().getRound(); round != 1) ask(round);
}

void RuxFightFristMediator::ask(int round) {
  // The timer calls this each second during the fights, so a round already in the set must end
  // here.
  if (!_asked.insert(round).second) return;
  _system.requestFindCurRoundVsInfo(bind([this] {
    showReports();
    // During the fights the player's row may not be revealed yet, and a jump would disturb the
    // scrolling to new lines.
    if (_system.getCurRoundTimeStatus() != RuxTimeStatus::kFighting) showOwn();
  }));
}

/// When a round is over, scrolls to the player's own fight.
void RuxFightFristMediator::showOwn() {
  const auto own = std::ranges::find_if(_reports, [this](const RuxFightReport& one) { return isOwn(one); });
  if (own != _reports.end())
    view().child<TableView>("main.tableview").showRow(static_cast<int>(own - _reports.begin()) + 1);
}

bool RuxFightFristMediator::isOwn(const RuxFightReport& report) const {
  const std::string& own = world().get<Player>().getNickName();
  return report.atkNickname == own || report.defNickname == own;
}

std::size_t RuxFightFristMediator::shownReportCount() const {
  if (_system.getCurRoundTimeStatus() != RuxTimeStatus::kFighting) return _reports.size();
  // One row per second: 5 seconds into a round with 8 reports shows 5. A start still ahead makes
  // _running negative, which counts as 0 instead of turning into a huge size.
  return std::min(_reports.size(), static_cast<std::size_t>(std::max<std::int64_t>(_running, 0)));
}

void RuxFightFristMediator::showReports() {
  _reports = _system.getRuxFight().getFirstSimplifyReport();
  child("main.Text_empty").setVisible(_reports.empty());
  auto& table = view().child<TableView>("main.tableview");
  // The old row count must be read before show replaces it, because a growth by exactly one marks
  // a newly revealed line.
  const std::size_t before = table.rows(), now = shownReportCount();
  table.show(
      now, [this](Node& cell, int row) { fillRow(cell, row); }, true);
  // Scrolls to the newest result.
  if (now == before + 1) table.showRow(static_cast<int>(now));
}

void RuxFightFristMediator::fillRow(Node& cell, int row) {
  const RuxFightReport& report = _reports[static_cast<std::size_t>(row - 1)];
  const bool isMe = isOwn(report);
  std::string line;
  // A fight without a result leaves the line empty. Otherwise the winner comes first, with his own
  // score, whichever side he was on.
  if (report.atkWin >= 0) {
    const bool won = report.atkWin == 1;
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
  // Between fights the list belongs to the round before, so the heading steps back by one: with
  // round 4 ahead it names round 3.
  setText("main.Text_round_bg.Text_round", _system.getRoundText(fighting ? round : std::max(round - 1, 1)));
  if (!fighting) return;
  // Must be set before the calls below, which count the visible rows by it.
  _running = world().get<TimeUtil>().now() - _system.getRuxFight().getCurStageTimeInfo().beginFightTime;
  ask(round);
  // Once every report is revealed, the table is no longer rebuilt each second. If the page opens
  // later than that, the answer in ask fills it.
  if (_running <= static_cast<std::int64_t>(_system.getRuxFight().getFirstSimplifyReport().size())) showReports();
}

}  // namespace qel
