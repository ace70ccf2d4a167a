/*
 * Offers the day's meals, which give power either at their hours or later for diamonds. Each new
 * day puts the status of all configured meals back to 0. A request is then judged by the model's
 * time status for that meal, and a meal that is handed out gets the status kGet, so it can't be
 * had again until the next reset.
 */
#include "protocol/develop.h"
#include "qel/gameplay/activity/model/FreeStaminaActivity.h"
#include "qel/gameplay/develop/model/bag/Purchases.h"
#include "server/core/Goods.h"
#include "server/features/activity/Activities.h"

namespace qel {
namespace {

namespace codes = protocol::develop;

/// Makes all meals of the day available.
void resetMeals(PlayerData& player, const std::string& path, const ActivityRow& row) {
  for (const Value& meal : row.activityConfig["FreeStamina"].items())
    player.set(path + "rewardStatus." + meal["Order"].text(), 0);
}

/// kEat takes the meal {index: its "Order"} at its hours. kBuyMissed buys a meal that was missed today, for diamonds.
Answer eat(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& param) {
  const auto& meals = modelOf<FreeStaminaActivity>(player, row);
  const int order = countOf(param["index"]);
  // The check below refuses an index without a meal. It also leaves just two operations, so the
  // later code can treat whatever is not kEat as kBuyMissed.
  const Value& meal = meals.getMeal(order);
  const auto operation = param["doActivityType"].integer();
  if (!meal.isMap() || (operation != FreeStaminaActivity::kEat && operation != FreeStaminaActivity::kBuyMissed))
    return Answer::refuse(codes::kBadRequest);

  const StaminaRewardTimeStatus status = meals.getTimeStatus(meal["Time"], order);
  // Tested before the hours, so that repeating a request gives kAlreadyDone and not
  // kConditionMissing.
  if (status == StaminaRewardTimeStatus::kTaken) return Answer::refuse(codes::kAlreadyDone);
  if (status !=
      (operation == FreeStaminaActivity::kEat ? StaminaRewardTimeStatus::kNow : StaminaRewardTimeStatus::kMissed))
    return Answer::refuse(codes::kConditionMissing);
  const Amounts power = {{std::string(CurrencyIdKind::kPower), meals.amountOf(meal)}};
  // Comes before the status is written, so a player whose power is full keeps the meal for later.
  if (Purchases(player.world()).isPowerFull(power[0].amount)) return Answer::refuse(codes::kFull);
  const Amounts price = {{std::string(CurrencyIdKind::kDiamond), meals.getRecoverDiamond()}};
  player.set(path + "rewardStatus." + std::to_string(order), static_cast<int>(ActivityTaskStatus::kGet));
  return trade(player, operation == FreeStaminaActivity::kEat ? Amounts() : price, power);
}

}  // namespace

namespace kinds {

void meals(Server& server) { server.get<Activities>().add("FreeStamina", {.newDay = resetMeals, .act = eat}); }

}  // namespace kinds
}  // namespace qel
