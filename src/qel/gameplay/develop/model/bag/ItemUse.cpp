/*
 * Decides whether an item may be used now, without using it: the target and rewards tell whether
 * it gives something, then at most one refusal is set.
 */
#include "qel/gameplay/develop/model/bag/ItemUse.h"

#include "protocol/develop.h"
#include "qel/gameplay/develop/model/bag/Purchases.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"

namespace qel {

using namespace protocol::develop;

ItemUse ItemUse::of(World& world, const Item& item, std::int64_t count) {
  const Value& target = item.getTargetId();
  ItemUse use{.gives = target.has("resource") || !item.getRewardIds().empty(),
              .most = item.canBatchUse() ? Item::kMostUses : 1};
  const auto refuse = [&use](int code, const std::string& why) { use.refusal = code, use.why = why; };
  // Stamina is checked for the whole count: 3 items of 50 need room for 150. When this refuses,
  // the unlock condition isn't looked at.
  if (target["resource"].view() == CurrencyIdKind::kPower &&
      Purchases(world).isPowerFull(target["amount"].integer() * count))
    refuse(kFull, std::to_string(kFull));
  else if (const auto reached = SystemKeeper(world).isConditionReached(item.getUnlockCondition()); !reached)
    refuse(kConditionMissing, reached.tip);
  return use;
}

}  // namespace qel
