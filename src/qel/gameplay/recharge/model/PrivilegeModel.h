#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class World;

enum class PrivilegeRewardStatus : int { kCannotGet = 0, kCanGet = 1, kHasGot = 2 };
/// What a line about a privilege shows when it is tapped: nothing, the daily reward, or the head frame.
enum class PrivilegeType : int { kText = 0, kReward = 1, kFrame = 2 };

/// A privilege lasts a month and improves several things a little: a row of "Privilege", "member" or "subscribe".
class PrivilegeModel {
 public:
  PrivilegeModel(World& world, std::string type);
  void synchronize(const Value& data);

  const std::string& getType() const { return _type; }
  std::string getConfigId() const { return _config["Pay"].text(); }
  double getPrice() const;
  struct Row {
    PrivilegeType type = PrivilegeType::kText;
    std::string desc, tips, icon;
  };
  std::vector<Row> getPrivilegeList() const;
  /// The daily reward, a row of "Reward"; "" without one.
  std::string getDailyReward() const { return _config["DailyReward"].text(); }

  bool isActive() const;
  /// Server milliseconds when the privilege ends; 0 if the player never had it.
  std::int64_t getEndTime() const { return _endTime; }
  /// Server milliseconds up to which the daily rewards were taken.
  std::int64_t getRewardTime() const { return _rewardTime; }
  PrivilegeRewardStatus getRewardStatus() const;
  /// Whether the privilege can be bought: the player doesn't have it, or only a few days are left.
  bool mayBuy() const;

 private:
  World& _world;
  std::string _type;
  RowOf<"Privilege"> _config;
  std::int64_t _endTime = 0, _rewardTime = 0;
};

}  // namespace qel
