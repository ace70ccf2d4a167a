#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "common/Owner.h"
#include "config/RowOf.h"
#include "legs/World.h"

namespace qel {

/// What stands in the row of boxes above a show.
enum class SpStageBoxState { kClose = 0, kCanReceive = 1, kHasReceived = 2 };
struct SpStageBox {
  std::string id;
  // How much must be folded for it.
  int value = 0;
  SpStageBoxState state = SpStageBoxState::kClose;
};

/// The daily shows: little theatres that each give one kind of goods, on some days of the week, a few times a day. Each
/// is a ladder of points; a house folded whole opens the next one. Ids are those of the tables "StageSp" and
/// "StageSpPoint".
class SpStages {
 public:
  explicit SpStages(World& world) : _world(world) {}

  /// In the order in which they open.
  const std::vector<std::string>& getStageIds() const;
  RowOf<"StageSp"> getConfig(std::string_view stageId) const;
  RowOf<"StageSpPoint"> getPointConfig(std::string_view pointId) const;
  /// "" for an unknown point.
  std::string getStageOf(std::string_view pointId) const;

  /// Unlocked, and it plays today.
  bool isStageOpen(std::string_view stageId) const;
  /// "Thu, Sat": when it plays; "" for every day.
  std::string getOpenTimeStr(std::string_view stageId) const;
  /// Tries left today, and how many a day brings.
  int getStageLeaveTime(std::string_view stageId) const;
  int getDailyTimes(std::string_view stageId) const;
  bool hasChallengeTimes(std::string_view stageId) const;
  /// Seconds until there are new ones: with the next day on which it plays.
  std::int64_t getRefreshRemainTime(std::string_view stageId) const;

  /// Somebody was folded there, at any of its points.
  bool isPassed(std::string_view stageId) const { return !known(stageId)["points"].empty(); }
  /// The best fight there, from 0 to 1.
  double getProgress(std::string_view pointId) const;
  /// Points the player got to, and some more to look forward to.
  std::vector<std::string> getShowPointIdList(std::string_view stageId) const;
  /// Whether it can't be fought yet, and what is missing.
  bool isPointClose(std::string_view pointId) const { return !whyClosed(pointId).empty(); }
  std::string whyClosed(std::string_view pointId) const;
  /// It has opened, and was never fought.
  bool isNewPoint(std::string_view pointId) const;
  /// How many are open, as long as nobody has played the last of them; else 0.
  int getUnlockNewPoint(std::string_view stageId) const;
  /// Where the player goes on.
  std::string getMaxDftStage(std::string_view stageId) const;
  /// "C", "B", "A" or "S".
  std::string getScoreText(std::string_view pointId, double progress) const;
  /// A fight that went well enough need not be fought again.
  bool canSweep(std::string_view pointId) const;
  /// So much stronger than asked for that it is no fight. Never the last point.
  bool isCanQuickChallenge(std::string_view pointId) const;

  /// What all fights together have folded, in percent of a house.
  int getStageDamage(std::string_view stageId) const;
  /// Three at a time.
  std::vector<SpStageBox> getShowBoxList(std::string_view stageId) const;
  /// Some are still closed.
  bool hasBoxesLeft(std::string_view stageId) const;
  SpStageBoxState getBoxState(std::string_view boxId) const;
  /// By how much the player's fighters strike harder here, thanks to what stood in the boxes.
  double getStageBuff(std::string_view stageId) const;
  bool hasRedPoint(std::string_view stageId) const;

  std::string teamTypeOf(std::string_view stageId) const;
  std::string environmentOf(std::string_view stageId) const;

 private:
  const Value& known(std::string_view stageId) const;
  bool playsOn(std::string_view stageId, std::int64_t timestamp) const;
  World& _world;
};

}  // namespace qel
