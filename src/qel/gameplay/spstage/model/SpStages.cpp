/*
 * Answers the questions of the screens about special stages by combining the config tables with
 * the player's synchronized data. Nothing is stored here except a reference to the world, so each
 * answer is worked out anew. Much rests on whyClosed: the lists of points, the newest point and
 * the reward boxes all ask through it whether a point is locked. Points and boxes are read in the
 * order of their config lists, and several methods rely on that order.
 */
#include "qel/gameplay/spstage/model/SpStages.h"

#include <algorithm>
#include <array>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/ResetRow.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"

namespace qel {

const std::vector<std::string>& SpStages::getStageIds() const { return _world.config().getKeysOfTable("StageSp"); }

RowOf<"StageSp"> SpStages::getConfig(std::string_view stageId) const { return _world.config().row<"StageSp">(stageId); }

RowOf<"StageSpPoint"> SpStages::getPointConfig(std::string_view pointId) const {
  return _world.config().row<"StageSpPoint">(pointId);
}

const Value& SpStages::dataOf(std::string_view stageId) const {
  return _world.get<PlayerSync>().part("spStages")[stageId];
}

std::string SpStages::getStageOf(std::string_view pointId) const { return getPointConfig(pointId)["Stage"].text(); }

std::string SpStages::teamTypeOf(std::string_view stageId) const { return getConfig(stageId)["Type"].text(); }

std::string SpStages::environmentOf(std::string_view stageId) const { return teamTypeOf(stageId) + "_STAGE"; }

bool SpStages::isStageOpen(std::string_view stageId) const {
  return SystemKeeper(_world).isUnlock(stageId) && isOpenOn(stageId, _world.get<TimeUtil>().now());
}

bool SpStages::isOpenOn(std::string_view stageId, std::int64_t timestamp) const {
  // A stage without a list of weekdays is open every day.
  const Value& week = getConfig(stageId)["ResetTime"]["week"];
  return week.empty() || TimeUtil::isWeekDayInArray(_world.get<TimeUtil>().getWeek(timestamp), week);
}

std::string SpStages::getOpenTimeStr(std::string_view stageId) const {
  const Value& week = getConfig(stageId)["ResetTime"]["week"];
  std::string days;
  if (week.size() >= 7) return days;
  // The list begins with the next day on which the stage is open, because few players know the server's weekday.
  const TimeUtil& time = _world.get<TimeUtil>();
  const int today = time.getWeek(time.now());
  // Weekdays run from 1 to 7. If today is 6, later = 1 gives (6 + 0) % 7 + 1 = 7 and later = 2
  // gives 1. Today itself comes last, at later = 7, even if the stage is open now.
  for (int later = 1; later <= 7; ++later)
    if (const int day = (today + later - 1) % 7 + 1; TimeUtil::isWeekDayInArray(day, week))
      days += (days.empty() ? "" : ", ") + _world.strings().get("Weekday_" + std::to_string(day));
  return days;
}

int SpStages::getDailyTimes(std::string_view stageId) const {
  return _world.config().row<ResetRow>(stageId).resetValue();
}

// Never below 0, even if more fights are noted as used than the config grants: 2 a day with 3 used
// gives 0.
int SpStages::getStageLeaveTime(std::string_view stageId) const {
  return std::max(0, getDailyTimes(stageId) - dataOf(stageId)["used"].asInt());
}

bool SpStages::hasChallengeTimes(std::string_view stageId) const {
  return isStageOpen(stageId) && getStageLeaveTime(stageId) > 0;
}

std::int64_t SpStages::getRefreshRemainTime(std::string_view stageId) const {
  const TimeUtil& time = _world.get<TimeUtil>();
  // Starts at the next reset and moves on by whole days until one falls on an open weekday. If the
  // stage opens on Thursday and Saturday and the next reset is on Friday, one step is added. The
  // limit of 7 days ends the loop even if no weekday matches.
  const std::int64_t first = time.getNextRefreshTime(time.now(), _world.config().row<ResetRow>(stageId).resetSystem);
  std::int64_t next = first;
  while (!isOpenOn(stageId, next) && next < first + 7 * TimeUtil::kDaySeconds) next += TimeUtil::kDaySeconds;
  return next - time.now();
}

double SpStages::getProgress(std::string_view pointId) const {
  return dataOf(getStageOf(pointId))["points"][pointId]["progress"].number();
}

std::vector<std::string> SpStages::getShowPointIdList(std::string_view stageId) const {
  const auto ahead = static_cast<std::size_t>(_world.config().constant("StageSpPointShowAmount").integer());
  std::vector<std::string> shown;
  std::size_t closed = 0;
  for (const Value& id : getConfig(stageId)["SubPoint"].items()) {
    // Adds 1 for a locked point and 0 for an open one. With ahead = 2, two open points followed by
    // three locked ones give a list of four.
    closed += isPointClose(id.view());
    if (closed > ahead) break;
    shown.push_back(id.text());
  }
  return shown;
}

std::string SpStages::whyClosed(std::string_view pointId) const {
  const auto point = getPointConfig(pointId);
  // The first difficulty has no conditions, so it returns before OpenPoint is read.
  if (point["Difficulty"].integer() == 1) return {};
  const std::string_view before = point["OpenPoint"].at(0).view();
  // The share is rounded down, so that an unfinished point isn't shown as 100 percent.
  const Value words = Value::map({{"num", getPointConfig(before)["Difficulty"]},
                                  {"share", floorFixed(getProgress(before) * 100)},
                                  {"level", point["OpenLevel"]}});
  const bool isYoung = _world.get<Player>().getLevel() < point["OpenLevel"].number();
  // If both conditions are missing, the text names both.
  if (getProgress(before) < 1) return _world.strings().get(isYoung ? "StageSp_NeedsBoth" : "StageSp_NeedsWhole", words);
  return isYoung ? _world.strings().get("STAGE_NO_OPEN_NOTICE01", words) : "";
}

// A fight that took no health leaves the progress at 0, so the point still counts as new.
bool SpStages::isNewPoint(std::string_view pointId) const {
  return getPointConfig(pointId)["Difficulty"].integer() > 1 && !isPointClose(pointId) && getProgress(pointId) == 0;
}

// Unlike isNewPoint, this also reports the first point, with difficulty 1, while it has no result.
int SpStages::getUnlockNewPoint(std::string_view stageId) const {
  if (!SystemKeeper(_world).isUnlock(stageId)) return 0;
  const std::string last = getMaxDftStage(stageId);
  return getProgress(last) > 0 ? 0 : getPointConfig(last)["Difficulty"].asInt();
}

std::string SpStages::getMaxDftStage(std::string_view stageId) const {
  std::string last;
  for (const Value& id : getConfig(stageId)["SubPoint"].items()) {
    // Stops at the first locked point, so an open point behind a locked one isn't found. SubPoint
    // must therefore run from easy to hard.
    if (isPointClose(id.view())) break;
    last = id.text();
  }
  return last;
}

// Counts the thresholds that the result has reached. With thresholds 0.2, 0.5, 0.8 and 1, a
// progress of 0.6 reaches two and gives "B". Reaching none is raised to 1, so it gives "C" just as
// reaching one does.
std::string SpStages::getScoreText(std::string_view pointId, double progress) const {
  constexpr std::array kLetters = {"C", "B", "A", "S"};
  std::size_t reached = 0;
  for (const Value& threshold : getPointConfig(pointId)["StarCondition"].items())
    reached += threshold.number() <= progress;
  return kLetters[std::clamp<std::size_t>(reached, 1, kLetters.size()) - 1];
}

bool SpStages::canSweep(std::string_view pointId) const {
  constexpr double kEnough = 0.3;
  return getProgress(pointId) >= kEnough;
}

bool SpStages::isCanQuickChallenge(std::string_view pointId) const {
  ConfigReader& config = _world.config();
  const std::string stage = getStageOf(pointId);
  const Value& points = getConfig(stage)["SubPoint"];
  // An unknown point has the stage "" and is turned down before the last entry of the list is
  // read.
  if (stage.empty() || points.at(points.size() - 1).view() == pointId) return false;
  if (_world.get<Player>().getLevel() < config.constant("QuickBattleLevel").number()) return false;
  // The team's strength is measured in the environment of this stage. A CombatValue of 1,000 and a
  // factor of 1.5 require 1,500.
  const double own = CombatSystem(_world).getSimpleTeamCombat(teamTypeOf(stage), environmentOf(stage));
  return own >= getPointConfig(pointId)["CombatValue"].number() * config.constant("QuickBattleSuppress").number();
}

int SpStages::getStageDamage(std::string_view stageId) const { return dataOf(stageId)["total"].asInt(); }

// An opened box is recognized first, so it stays opened whatever the score or the locks say.
// Otherwise the score must be reached and the point named in the box's Difficulty must be
// unlocked; that field holds a point id here, not a number.
SpStageBoxState SpStages::getBoxState(std::string_view boxId) const {
  const auto box = _world.config().row<"StageSpProgress">(boxId);
  const std::string stage = getStageOf(box["Difficulty"].view());
  if (stage.empty()) return SpStageBoxState::kClose;
  if (dataOf(stage)["received"].has(boxId)) return SpStageBoxState::kHasReceived;
  const bool reached = box["ConditionValue"].number() <= getStageDamage(stage);
  return reached && !isPointClose(box["Difficulty"].view()) ? SpStageBoxState::kCanReceive : SpStageBoxState::kClose;
}

std::vector<SpStageBox> SpStages::getShowBoxList(std::string_view stageId) const {
  constexpr std::size_t kRow = 3;
  const Value& boxes = getConfig(stageId)["ProgressReward"];
  // The first box that the player has not opened.
  std::size_t first = 0;
  while (first < boxes.size() && getBoxState(boxes.at(first).view()) == SpStageBoxState::kHasReceived) ++first;
  // Boxes are shown in groups of three, but the last group is moved back to stay full. With 7
  // boxes, first = 4 gives 3, while first = 6 is lowered to 4 and shows the last three. The same
  // three remain once all are open.
  first = std::min(first / kRow * kRow, boxes.size() > kRow ? boxes.size() - kRow : 0);
  std::vector<SpStageBox> row;
  for (std::size_t i = first; i < std::min(first + kRow, boxes.size()); ++i) {
    const std::string id = boxes.at(i).text();
    const Value& value = _world.config().row<"StageSpProgress">(id)["ConditionValue"];
    row.push_back({id, value.asInt(), getBoxState(id)});
  }
  return row;
}

// Compares only the counts, so "received" must hold nothing but boxes of this stage.
bool SpStages::hasBoxesLeft(std::string_view stageId) const {
  return dataOf(stageId)["received"].size() < getConfig(stageId)["ProgressReward"].size();
}

// The shares of the opened boxes are added, not multiplied: 0.1 and 0.05 give 0.15.
double SpStages::getStageBuff(std::string_view stageId) const {
  double buff = 0;
  for (const auto& [box, taken] : dataOf(stageId)["received"].members())
    buff += _world.config().row<"StageSpProgress">(box)["Event"]["percent"].number();
  return buff;
}

bool SpStages::hasRedPoint(std::string_view stageId) const {
  // Boxes only count on days on which the stage is open.
  if (!isStageOpen(stageId)) return false;
  // Only the boxes shown now can raise the red point, so the player can find the box that caused
  // it.
  const std::vector<SpStageBox> boxes = getShowBoxList(stageId);
  const auto ready = [](const SpStageBox& box) { return box.state == SpStageBoxState::kCanReceive; };
  return hasChallengeTimes(stageId) || std::ranges::any_of(boxes, ready);
}

}  // namespace qel
