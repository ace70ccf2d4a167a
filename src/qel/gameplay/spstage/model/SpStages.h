#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "common/Owner.h"
#include "config/RowOf.h"
#include "legs/World.h"

namespace qel {

/// The state of a reward box of a special stage.
enum class SpStageBoxState { kClose = 0, kCanReceive = 1, kHasReceived = 2 };
/// A reward box of a special stage, which opens at a total score.
struct SpStageBox {
  std::string id;
  // The total score that the box needs.
  int value = 0;
  SpStageBoxState state = SpStageBoxState::kClose;
};

/// The special stages: each gives one kind of goods, on certain days of the week, a few times a day. A stage has
/// several points, each harder than the one before; defeating all enemies of a point unlocks the next one. Ids are
/// those of the tables "StageSp" and "StageSpPoint".
class SpStages {
 public:
  explicit SpStages(World& world) : _world(world) {}

  /// All special stages, in the order in which they are unlocked.
  const std::vector<std::string>& getStageIds() const;
  RowOf<"StageSp"> getConfig(std::string_view stageId) const;
  RowOf<"StageSpPoint"> getPointConfig(std::string_view pointId) const;
  /// The id of the stage to which a point belongs; "" for an unknown point.
  std::string getStageOf(std::string_view pointId) const;

  /// Whether the stage is unlocked and open today.
  bool isStageOpen(std::string_view stageId) const;
  /// The days on which the stage is open, such as "Thu, Sat"; "" for every day.
  std::string getOpenTimeStr(std::string_view stageId) const;
  /// How many fights are left today.
  int getStageLeaveTime(std::string_view stageId) const;
  /// How many fights the player gets on each day on which the stage is open.
  int getDailyTimes(std::string_view stageId) const;
  bool hasChallengeTimes(std::string_view stageId) const;
  /// Seconds until the player gets new fights, on the next day on which the stage is open.
  std::int64_t getRefreshRemainTime(std::string_view stageId) const;

  /// Whether the player has a result at any point of the stage.
  bool isPassed(std::string_view stageId) const { return !dataOf(stageId)["points"].empty(); }
  /// The player's best result at a point: the share of the enemies' health that was taken, from 0 to 1.
  double getProgress(std::string_view pointId) const;
  /// The ids of all unlocked points, and of a few locked ones.
  std::vector<std::string> getShowPointIdList(std::string_view stageId) const;
  /// Whether a point is still locked.
  bool isPointClose(std::string_view pointId) const { return !whyClosed(pointId).empty(); }
  /// A text that says what is missing to unlock a point; "" for an unlocked one.
  std::string whyClosed(std::string_view pointId) const;
  /// Whether a point other than the first is unlocked and the player has no result there yet.
  bool isNewPoint(std::string_view pointId) const;
  /// The difficulty of the last unlocked point while the player has no result there; else 0.
  int getUnlockNewPoint(std::string_view stageId) const;
  /// The id of the last unlocked point, where the player goes on.
  std::string getMaxDftStage(std::string_view stageId) const;
  /// The grade of a result, from the worst to the best: "C", "B", "A" or "S".
  std::string getScoreText(std::string_view pointId, double progress) const;
  /// Whether the best result is good enough to get its rewards again without a fight.
  bool canSweep(std::string_view pointId) const;
  /// Whether the player's team is so much stronger than needed that the player may win without a fight. Never at the
  /// last point.
  bool isCanQuickChallenge(std::string_view pointId) const;

  /// The total score of all fights in a stage. Defeating all enemies of a point counts 100.
  int getStageDamage(std::string_view stageId) const;
  /// The three boxes that the screen of the stage shows now.
  std::vector<SpStageBox> getShowBoxList(std::string_view stageId) const;
  /// Whether there are boxes that the player has not opened.
  bool hasBoxesLeft(std::string_view stageId) const;
  SpStageBoxState getBoxState(std::string_view boxId) const;
  /// The bonus on the attack of the player's heroes in a stage, from its boxes; 0.1 is 10 percent.
  double getStageBuff(std::string_view stageId) const;
  bool hasRedPoint(std::string_view stageId) const;

  std::string teamTypeOf(std::string_view stageId) const;
  std::string environmentOf(std::string_view stageId) const;

 private:
  /// What the player's data says about a stage.
  const Value& dataOf(std::string_view stageId) const;
  /// Whether the stage is open on the day of this time, in server seconds.
  bool isOpenOn(std::string_view stageId, std::int64_t timestamp) const;
  World& _world;
};

}  // namespace qel
