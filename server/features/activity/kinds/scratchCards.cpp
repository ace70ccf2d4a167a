/*
 * Gives the player one scratch card a day, whose result is fixed before it is scratched. The
 * new-day handler draws the card and stores its result and its reward. The action handler then
 * only moves the card's status forward and pays out what was stored. The total of scratched cards
 * decides when the player may switch on automatic scratching.
 */
#include "common/OneOf.h"
#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/gameplay/activity/model/ScratchersActivity.h"
#include "server/core/Goods.h"
#include "server/features/activity/Activities.h"

namespace qel {
namespace {

namespace codes = protocol::develop;

// An empty list gives an empty key, because there is nothing to draw from.
std::string randomKey(PlayerData& player, const Value& keys) {
  if (keys.empty()) return {};
  return oneOf(player.world().random(), keys).text();
}

/// Draws the result of today's card. This happens when the day begins, so that opening the page again changes nothing.
void drawCard(PlayerData& player, const std::string& path, const ActivityRow& row) {
  const Value& settings = row.activityConfig;
  // Drawn first and kept, since both the stored id and the reward must come from the same outcome.
  // The two descriptions are drawn independently of it.
  const std::string outcome = randomKey(player, settings["outcome"]);
  player.set(path + "result",
             Value::map({{"outcomeId", outcome},
                         {"goodDesc", randomKey(player, settings["good"])},
                         {"badDesc", randomKey(player, settings["bad"])},
                         {"rewardId", player.world().config().row<"LotteryOutcome">(outcome)["Reward"]}}));
  // The new card replaces the old one even if that was never scratched; its stored reward is then
  // gone.
  player.set(path + "scratchStatus", static_cast<int>(ScratchStatus::kNotScratch));
}

Answer scratch(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& param) {
  const auto status = static_cast<ScratchStatus>(player.at(path + "scratchStatus").integer());
  const bool isAuto = player.at(path + "isAutoScratch").boolean();
  const std::int64_t done = player.at(path + "totalScratchNum").integer();
  switch (param["doActivityType"].integer()) {
    case kSwitchAuto:
      // With an "OpenTime" of 3, the switch is refused for totals of 0 to 2 and works from the
      // third scratched card on. The same request turns it on and off.
      if (done < row.activityConfig["OpenTime"].integer()) return Answer::refuse(codes::kConditionMissing);
      player.set(path + "isAutoScratch", !isAuto);
      return {};
    case kBeginScratching:
      if (status != ScratchStatus::kNotScratch) return Answer::refuse(codes::kAlreadyDone);
      player.set(path + "scratchStatus", static_cast<int>(ScratchStatus::kBeginScratch));
      return {};
    case kScratchAutomatically:
      if (!isAuto) return Answer::refuse(codes::kConditionMissing);
      // Automatic scratching differs only in needing the switch; the payout and its check are
      // shared with the manual way.
      [[fallthrough]];
    case kEndScratching: {
      // A card that was never begun passes, too. Automatic scratching depends on this, as it goes
      // straight to the end.
      if (status == ScratchStatus::kScratched) return Answer::refuse(codes::kAlreadyDone);
      const std::string reward = player.at(path + "result.rewardId").text();
      // The status changes before the reward is given, and it is what makes a second request for
      // the same card fail.
      player.set(path + "scratchStatus", static_cast<int>(ScratchStatus::kScratched));
      player.set(path + "totalScratchNum", done + 1);
      return Value::map({{"rewards", give(player, reward)}});
    }
    default:
      return Answer::refuse(codes::kBadRequest);
  }
}

}  // namespace

namespace kinds {

void scratchCards(Server& server) { server.get<Activities>().add("LOTTERY", {.newDay = drawCard, .act = scratch}); }

}  // namespace kinds
}  // namespace qel
