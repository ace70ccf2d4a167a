/*
 * Tracks a timed privilege, such as the membership: its config row gives the contents, and the
 * synchronized end and reward times, in milliseconds, decide whether it runs, whether today's
 * reward is open and whether it may be bought.
 */
#include "qel/gameplay/recharge/model/PrivilegeModel.h"

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "legs/World.h"

namespace qel {

PrivilegeModel::PrivilegeModel(World& world, std::string type)
    : _world(world), _type(std::move(type)), _config(world.config().requireRow<"Privilege">(_type)) {}

void PrivilegeModel::synchronize(const Value& data) {
  // Missing fields keep their old values, so a new rewardTime alone doesn't disturb the end.
  if (data.contains("endTime")) _endTime = data["endTime"].integer();
  if (data.contains("rewardTime")) _rewardTime = data["rewardTime"].integer();
}

double PrivilegeModel::getPrice() const { return _world.config().row<"Pay">(getConfigId())["Price"].number(); }

std::vector<PrivilegeModel::Row> PrivilegeModel::getPrivilegeList() const {
  std::vector<Row> rows;
  for (const Value& row : _config["List"].items())
    rows.push_back({static_cast<PrivilegeType>(row["type"].integer()), row["desc"].text(), row["tips"].text(),
                    row["icon"].text()});
  return rows;
}

bool PrivilegeModel::isActive() const { return _endTime > _world.serverMillis(); }

PrivilegeRewardStatus PrivilegeModel::getRewardStatus() const {
  // A privilege without a daily reward reports kCannotGet even while it runs.
  if (!isActive() || getDailyReward().empty()) return PrivilegeRewardStatus::kCannotGet;
  const auto& time = _world.get<TimeUtil>();
  // If the clock was ahead for a while, the rewards of the days until then were taken already.
  return time.daysBetween(_rewardTime / 1000, time.now()) > 0 ? PrivilegeRewardStatus::kCanGet
                                                              : PrivilegeRewardStatus::kHasGot;
}

bool PrivilegeModel::mayBuy() const {
  // The division keeps fractions: 36 hours left are 1.5 days, which passes a limit of 3. After the
  // end the number is negative, so any limit from 0 up allows buying again.
  const double days = static_cast<double>(_endTime - _world.serverMillis()) / (TimeUtil::kDaySeconds * 1000.0);
  return days <= _world.config().constant("MemberBuyCondition").number();
}

}  // namespace qel
