/*
 * Rewards duels with different friends for the activity kind "INVITE". A duel deed enters the
 * friend in the map `friends`, the model tells the status of the gifts, and a claim or the
 * activity's end gives a gift and notes its index under `taken`.
 */
#include "protocol/develop.h"
#include "qel/gameplay/activity/model/InvitationActivity.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "server/core/Goods.h"
#include "server/features/activity/Activities.h"
#include "server/features/debug/DebugOperations.h"

namespace qel {
namespace {

namespace codes = protocol::develop;

/// kClaim takes the gift {index, from 1}, if the player has had duels with enough friends.
Answer takeInvitations(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& param) {
  if (param["doActivityType"].integer() != BaseActivity::kClaim) return Answer::refuse(codes::kBadRequest);
  for (const InvitationActivity::Gift& gift : modelOf<InvitationActivity>(player, row).getGifts()) {
    if (gift.index != countOf(param["index"])) continue;
    if (gift.status == ActivityTaskStatus::kGet) return Answer::refuse(codes::kAlreadyDone);
    if (gift.status != ActivityTaskStatus::kFinishNotGet) return Answer::refuse(codes::kConditionMissing);
    // Marked under the gift's own index, just as the handler for the end does, so that a gift is
    // not both claimed and mailed.
    player.set(path + "taken." + std::to_string(gift.index), 1);
    return Value::map({{"rewards", give(player, gift.reward)}});
  }
  return Answer::refuse(codes::kBadRequest);
}

}  // namespace

namespace kinds {

void invitations(Server& server) {
  server.get<DebugOperations>().add(751, [](PlayerData& player, const Value& values) {
    return changeRunning(player, "INVITE", [&](const std::string& path, const ActivityRow& row) {
      if (row.id != values["activityId"].view()) return;
      const std::int64_t met = static_cast<std::int64_t>(player.at(path + "friends").size());
      // The numbering goes on from the size of the map, so new names don't overwrite earlier ones:
      // with 3 friends and 2 to add, maker_4 and maker_5 appear. One call adds at most 100.
      for (std::int64_t i = 1; i <= std::min<std::int64_t>(values["valueToAdd"].integer(), 100); ++i)
        player.set(path + "friends.maker_" + std::to_string(met + i), 1);
    });
  });
  server.get<Activities>().add(
      "INVITE",
      {.begin =
           [](PlayerData& player, const std::string& path, const ActivityRow&) {
             for (const char* list : {"friends", "taken"}) player.set(path + list, Value::map());
           },
       .deed =
           [](PlayerData& player, const std::string& path, const ActivityRow&, const Deed& deed) {
             // The friend's id is the key, so a second duel with the same friend doesn't make the
             // map grow. A duel that names nobody in `with` is skipped.
             if (deed.kind == DeedKind::kDuel && !deed.with.empty())
               player.set(path + "friends." + std::string(deed.with[0]), 1);
           },
       .act = takeInvitations,
       .end =
           [](PlayerData& player, const std::string& path, const ActivityRow& row) {
             Value left = Value::list();
             for (const InvitationActivity::Gift& gift : modelOf<InvitationActivity>(player, row).getGifts()) {
               // Passes over gifts already taken as well as those not yet reached; the rest go
               // into one mail.
               if (gift.status != ActivityTaskStatus::kFinishNotGet) continue;
               addReward(left, player, gift.reward);
               player.set(path + "taken." + std::to_string(gift.index), 1);
             }
             mailUnclaimed(player, row, left);
           }});
}

}  // namespace kinds
}  // namespace qel
