/*
 * Gives a reward for each day of a check-in activity. A counter of days rises with each new day,
 * and each configured day has a state of its own that is 0 until its reward is taken. The model
 * judges from the data which days can be claimed; the end pays by the states alone.
 */
#include "protocol/develop.h"
#include "qel/gameplay/activity/model/LoginActivity.h"
#include "server/core/Goods.h"
#include "server/features/activity/Activities.h"

namespace qel {
namespace {

namespace codes = protocol::develop;

void beginEightDays(PlayerData& player, const std::string& path, const ActivityRow& row) {
  player.set(path + "loginDays", 0);
  // The fields are named by the config's "day" and not by its place in the list, and both claiming
  // and the end build the same name.
  for (const Value& day : row.activityConfig["days"].items()) player.set(path + "days." + day["day"].text(), 0);
}

/// kClaim takes the reward of the day {targetDay}.
Answer takeEightDays(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& param) {
  const auto& login = modelOf<LoginActivity>(player, row);
  if (param["doActivityType"].integer() != BaseActivity::kClaim) return Answer::refuse(codes::kBadRequest);
  for (const LoginActivity::Day& day : login.getList()) {
    if (day.day != countOf(param["targetDay"])) continue;
    // Asked before isClaimable(), so that a second claim is told that the reward was taken and not
    // that a condition is missing.
    if (day.state == ActivityTaskStatus::kGet) return Answer::refuse(codes::kAlreadyDone);
    if (!login.isClaimable(day)) return Answer::refuse(codes::kConditionMissing);
    const std::string reward = day.reward;
    player.set(path + "days." + std::to_string(day.day), static_cast<int>(ActivityTaskStatus::kGet));
    return Value::map({{"rewards", give(player, reward)}});
  }
  // Reached when the config has no day with the wanted number.
  return Answer::refuse(codes::kBadRequest);
}

/// Mails the rewards of all days that were not taken, also of days on which the player was away.
void endEightDays(PlayerData& player, const std::string& path, const ActivityRow& row) {
  Value left = Value::list();
  for (const Value& day : row.activityConfig["days"].items()) {
    const std::string state = path + "days." + day["day"].text();
    // Any state but 0 means that the reward was taken. loginDays isn't asked, so days that the
    // player never reached are paid too.
    if (player.at(state).integer() != 0) continue;
    addReward(left, player, day["reward"].view());
    // Keeps a day from being paid again, by a claim or a second mail, if the activity goes on
    // after this.
    player.set(state, static_cast<int>(ActivityTaskStatus::kGet));
  }
  mailUnclaimed(player, row, left);
}

}  // namespace

namespace kinds {

void eightDays(Server& server) {
  server.get<Activities>().add("EightDaysCheckIn",
                               {.begin = beginEightDays,
                                .newDay = [](PlayerData& player, const std::string& path,
                                             const ActivityRow&) { player.add(path + "loginDays", 1); },
                                .act = takeEightDays,
                                .end = endEightDays});
}

}  // namespace kinds
}  // namespace qel
