#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "common/Owner.h"
#include "config/RowOf.h"
#include "legs/World.h"

namespace qel {

/// The state of a reward box of a show.
enum class SpStageBoxState { kClose = 0, kCanReceive = 1, kHasReceived = 2 };
struct SpStageBox {
  std::string id;
  // The total score that the box needs.
  int value = 0;
  SpStageBoxState state = SpStageBoxState::kClose;
};

/// The daily shows: each gives one kind of goods, on certain days of the week, a few times a day. A show has several
/// points, each harder than the one before; beating all enemies of a point opens the next one. Ids are those of the
/// tables "StageSp" and "StageSpPoint".
class SpStages {
 public:
  explicit SpStages(World& world) : _world(world) {}

  /// All shows, in the order in which they open.
  const std::vector<std::string>& getStageIds() const;
  RowOf<"StageSp"> getConfig(std::string_view stageId) const;
  RowOf<"StageSpPoint"> getPointConfig(std::string_view pointId) const;
  /// "" for an unknown point.
  std::string getStageOf(std::string_view pointId) const;

  /// Whether the show is unlocked and plays today.
  bool isStageOpen(std::string_view stageId) const;
  /// The days on which the show plays, such as "Thu, Sat"; "" for every day.
  std::string getOpenTimeStr(std::string_view stageId) const;
  /// Fights that are left today.
  int getStageLeaveTime(std::string_view stageId) const;
  /// Fights that the player gets each day.
  int getDailyTimes(std::string_view stageId) const;
  bool hasChallengeTimes(std::string_view stageId) const;
  /// Seconds until the player gets new fights, on the next day on which the show plays.
  std::int64_t getRefreshRemainTime(std::string_view stageId) const;

  /// Whether the player has a result at any point of the show.
  bool isPassed(std::string_view stageId) const { return !dataOf(stageId)["points"].empty(); }
  /// The player's best result at a point, from 0 to 1.
  double getProgress(std::string_view pointId) const;
  /// All open points, and a few locked ones.
  std::vector<std::string> getShowPointIdList(std::string_view stageId) const;
  /// Whether a point is still locked.
  bool isPointClose(std::string_view pointId) const { return !whyClosed(pointId).empty(); }
  /// What is missing to open a point, in words; "" for an open one.
  std::string whyClosed(std::string_view pointId) const;
  /// Whether a point has opened and the player has no result there yet.
  bool isNewPoint(std::string_view pointId) const;
  /// The difficulty of the last open point while the player has no result there; else 0.
  int getUnlockNewPoint(std::string_view stageId) const;
  /// The last open point, where the player goes on.
  std::string getMaxDftStage(std::string_view stageId) const;
  /// The grade of a result: "C", "B", "A" or "S".
  std::string getScoreText(std::string_view pointId, double progress) const;
  /// Whether the best result is good enough to get its rewards again without a fight.
  bool canSweep(std::string_view pointId) const;
  /// Whether the player's team is so much stronger than needed that he wins without a fight. Never at the last point.
  bool isCanQuickChallenge(std::string_view pointId) const;

  /// The total score of all fights in a show. Beating all enemies of a point counts 100.
  int getStageDamage(std::string_view stageId) const;
  /// The three boxes that are shown at present.
  std::vector<SpStageBox> getShowBoxList(std::string_view stageId) const;
  /// Whether there are boxes that the player has not opened.
  bool hasBoxesLeft(std::string_view stageId) const;
  SpStageBoxState getBoxState(std::string_view boxId) const;
  /// The bonus on the attack of the player's heroes in a show, from its boxes; 0.1 is 10 percent.
  double getStageBuff(std::string_view stageId) const;
  bool hasRedPoint(std::string_view stageId) const;

  std::string teamTypeOf(std::string_view stageId) const;
  std::string environmentOf(std::string_view stageId) const;

 private:
  const Value& dataOf(std::string_view stageId) const;
  bool isOpenOn(std::string_view stageId, std::int64_t timestamp) const;
  World& _world;
};

}  // namespace qel
