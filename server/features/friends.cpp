// What the server answers about friends: friend requests, gifts, blocked players and duels.
#include "protocol/friends.h"

#include <algorithm>
#include <ranges>

#include "protocol/develop.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "server/core/Goods.h"
#include "server/core/Interval.h"
#include "server/features/debug/DebugOperations.h"
#include "server/features/friends/Friends.h"
#include "server/neighbours/Duel.h"
#include "server/neighbours/Meetings.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::friends;
namespace codes = protocol::develop;

// The energy that a gift brings.
constexpr int kGiftEnergy = 2;

// Refuses the player himself and role ids without a resident, for whom the town returns an empty
// name. Otherwise the duel is fought to its end within this one call, and the answer carries its
// result and records.
AnswerTo<FoughtDuel> duel(Server& server, PlayerData& player, const std::string& other) {
  const auto& town = server.get<Neighbours>();
  if (other == player.roleId() || town.resident(other).name.empty()) return codes::kBadRequest;
  // Only this direction counts: a player may still challenge somebody whom he ignores himself.
  // Neighbours never refuse here.
  if (server.get<Friends>().isIgnoredBy(player, other)) return kIsIgnored;
  const Duel fought = fightDuel(server, player.roleId(), other, "Friend_PkRules");
  // The outcome isn't passed on, so a lost duel counts as much as a won one, provided the two are
  // friends.
  server.get<Friends>().countDuel(player, other);
  if (Neighbours::isNeighbour(other)) {
    server.get<Neighbours>().addNews({.roleId = other, .occasion = "ThanksDuel"});
    server.get<Meetings>().met(player, other, "AskDuel");
  }
  return FoughtDuel{fought.won, recordsOf(server, fought)};
}

// One friend among `others` is enough to go on. Strangers in the list do no harm, because
// Friends::take() finds no gifts under their ids and skips them.
AnswerTo<Gifts> takeGifts(Friends& friends, PlayerData& player, const std::vector<std::string>& others) {
  // The friendships may have ended since the gifts were sent.
  if (std::ranges::none_of(others, [&](const std::string& rid) { return friends.areFriends(player, rid); }))
    return codes::kBadRequest;
  const std::string energy(CurrencyIdKind::kPower);
  const Bag& bag = player.world().get<Bag>();
  // Counted in whole gifts and rounded down, so the energy stays within the limit: with a limit of
  // 100 and 97 held, 3 / 2 leaves room for one gift. A player above the limit gets zero or less.
  const std::int64_t room = (bag.holdingLimit(energy) - bag.count(energy)) / kGiftEnergy;
  if (room <= 0) return kNoRoomForGifts;
  // This already removes the gifts and counts them for the day, so the check for room has to come
  // first. Gifts beyond `room` keep waiting with their friends' entries.
  const int taken = friends.take(player, others, room);
  // Zero means that today's allowance is used up or that none of these friends has a gift waiting.
  if (!taken) return kGiftLimit;
  return Gifts{give(player, Amounts{{energy, taken * kGiftEnergy}})};
}

void addDebugOperations(Server& server, Friends& friends) {
  constexpr int kMost = 1000;
  auto& debug = server.get<DebugOperations>();
  debug.add(151, [&friends](PlayerData& player, const Value& values) -> std::string {
    friends.addFriends(player, countOf(values["count"], kMost));
    return {};
  });
  debug.add(152, [&friends](PlayerData& player, const Value& values) -> std::string {
    // Here "uid" is the number of the neighbour to start from, not a role id. Neighbours who are
    // friends, blocked or already waiting are passed over without using up the count.
    friends.addApplies(player, countOf(values["uid"], Neighbours::kPerTown), countOf(values["count"], kMost));
    return {};
  });
  debug.add(153, [&friends](PlayerData& player, const Value&) -> std::string {
    friends.unfriendAll(player);
    return {};
  });
  debug.add(156, [&friends](PlayerData& player, const Value& values) -> std::string {
    // Adds to the waiting gifts only. Taking them still falls under the daily limit.
    friends.addGifts(player, countOf(values["count"], kMost));
    return {};
  });
}

}  // namespace

namespace features {

// The handlers run after this function has returned. They may capture by reference because
// `server` and `friends` are references themselves; a plain local variable captured this way would
// dangle.
void friends(Server& server) {
  auto& friends = server.get<Friends>();
  server.handle(kFriendList, [&](PlayerData& player, const FriendListRequest& asked) {
    FriendLists lists = friends.list(player);
    // The view takes over the temporary vector, so it lives as long as the loop. Unknown ids are
    // dropped after the cut and still use up places.
    for (const std::string& rid : asked.met.value_or(std::vector<std::string>()) | std::views::take(kMostMet))
      if (Value card = friends.card(rid); card.isMap()) lists.met.push(std::move(card));
    return lists;
  });
  server.handle(kFindFriends, [&](PlayerData& player, const FriendSearch& asked) {
    return FoundPlayers{friends.find(player, asked.name.value_or(""))};
  });
  server.handle(kApplyFriend, [&](PlayerData& player, const Application& asked) -> AnswerTo<Applied> {
    // Zero stands both for a request that was sent and for a friendship made at once, because the
    // other had already asked. The next line tells the client which it was.
    if (const int code = friends.apply(player, asked.rid, asked.message.value_or(""))) return code;
    return Applied{friends.areFriends(player, asked.rid)};
  });
  server.handle(kAnswerApply, [&](PlayerData& player, const ApplyAnswer& asked) {
    return friends.answer(player, asked.rid, asked.yes);
  });
  server.handle(kRemoveFriend,
                [&](PlayerData& player, const Somebody& asked) { return friends.unfriend(player, asked.rid); });
  server.handle(kAddToBlackList,
                [&](PlayerData& player, const Somebody& asked) { return friends.ignore(player, asked.rid, true); });
  server.handle(kLeaveBlackList,
                [&](PlayerData& player, const Somebody& asked) { return friends.ignore(player, asked.rid, false); });
  server.handle(kFriendRemark, [&](PlayerData& player, const Remark& asked) {
    return friends.remark(player, asked.rid, asked.remark);
  });
  server.handle(kGiveGifts,
                [&](PlayerData& player, const SomeFriends& asked) { return friends.give(player, asked.rids); });
  server.handle(kTakeGifts,
                [&](PlayerData& player, const SomeFriends& asked) { return takeGifts(friends, player, asked.rids); });
  server.handle(kBlackListPage, [&](PlayerData& player, const Page& asked) {
    return friends.ignored(player, asked.start, asked.count);
  });
  server.handle(kSimpleFriendInfo, [&](PlayerData& player, const Somebody& asked) {
    return Friendship{friends.areFriends(player, asked.rid), friends.closeness(player, asked.rid)};
  });
  server.handle(kFriendPk, [&](PlayerData& player, const Somebody& asked) { return duel(server, player, asked.rid); });
  server.onNewDay([&](PlayerData& player) { friends.newDay(player); });
  addDebugOperations(server, friends);
  // The lambda owns the interval, so its state lasts from poll to poll. Friends::list() also
  // accepts due answers; this covers players who don't open their list.
  server.onPoll([&server, &friends, interval = Interval(10'000)]() mutable {
    if (!interval.due(server.world().serverMillis())) return;
    server.forEverybody([&](PlayerData& player) { friends.letNeighboursAccept(player); });
  });
}

}  // namespace features
}  // namespace qel
