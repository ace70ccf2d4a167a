#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "common/Fields.h"

namespace qel {

class World;

enum class StageStatus { kUnreceived, kReceived };

/// A share of what was missed: the first is free, the next one costs diamonds.
struct RecoverStage {
  std::string positionId, stageId;
  std::int64_t amount = 0, diamondCost = 0;
  int percent = 0;
  int stageStatus = 0;
  bool isReceived() const { return stageStatus == static_cast<int>(StageStatus::kReceived); }
  FIELDS(amount, diamondCost, percent, stageStatus)
};

/// One thing that the player missed yesterday, such as stamina that found no room.
struct SupplyEntry {
  std::string id, resource;
  std::vector<RecoverStage> stages;
  /// The next share that the player can take; null when he has taken all.
  const RecoverStage* next() const;
  /// Whether the free share can still be taken.
  bool isWaiting() const { return !stages.empty() && !stages.front().isReceived(); }
};

/// What the player missed yesterday. It is kept for him until the next day.
class QelSupply {
 public:
  explicit QelSupply(World& world) : _world(world) {}

  bool getIsOpen() const;
  /// Everything that the player missed, in the order of the table.
  std::vector<SupplyEntry> getSupplyList() const;
  bool isWaiting() const;

 private:
  World& _world;
};

}  // namespace qel
