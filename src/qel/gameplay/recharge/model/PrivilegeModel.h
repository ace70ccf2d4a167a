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
/// What a row of a privilege is about: its daily gift and its head frame can be looked into.
enum class PrivilegeType : int { kText = 0, kReward = 1, kFrame = 2 };

/// Something that lasts a month and makes many things a little better: a row of "Privilege", "member" or "subscribe".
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
  /// A row of "Reward"; "" without a daily gift.
  std::string getDailyReward() const { return _config["DailyReward"].text(); }

  bool isActive() const;
  /// Server ms, 0 for never.
  std::int64_t getEndTime() const { return _endTime; }
  /// Server ms: until when its daily gifts have been paid.
  std::int64_t getRewardTime() const { return _rewardTime; }
  PrivilegeRewardStatus getRewardStatus() const;
  /// It can be bought again when only a few days are left.
  bool mayBuy() const;

 private:
  World& _world;
  std::string _type;
  RowOf<"Privilege"> _config;
  std::int64_t _endTime = 0, _rewardTime = 0;
};

}  // namespace qel
