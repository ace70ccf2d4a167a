// Friends: asking, answering, gifts, duels.
#include "protocol/friends.h"

#include <algorithm>

#include "protocol/develop.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "server/core/Beat.h"
#include "server/core/Goods.h"
#include "server/features/debug/DebugOperations.h"
#include "server/features/friends/Friends.h"
#include "server/neighbours/Duel.h"
#include "server/neighbours/Meetings.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::friends;
namespace codes = protocol::develop;

constexpr int kGiftPep = 2;

Answer duel(Server& server, Request request) {
  PlayerData& player = request.player;
  const std::string other = request.params["rid"].text();
  const auto& town = server.get<Neighbours>();
  if (other == player.roleId() || town.resident(other).name.empty()) return Answer::refuse(codes::kBadRequest);
  if (PlayerData* person = Neighbours::isNeighbour(other) ? nullptr : server.player(other);
      person && server.get<Friends>().ignores(*person, player.roleId()))
    return Answer::refuse(kNotForFriends);
  const Duel fought = fightDuel(server, player.roleId(), other, "Friend_PkRules");
  if (server.get<Friends>().areFriends(player, other)) player.did({DeedKind::kDuel, 1, {other}});
  if (Neighbours::isNeighbour(other)) {
    server.get<Neighbours>().happened({.roleId = other, .occasion = "ThanksDuel"});
    server.get<Meetings>().met(player, other, "AskDuel");
  }
  return Value::map({{"won", fought.won}, {"records", recordsOf(server, fought)}});
}

void addDebugOperations(Server& server, Friends& friends) {
  constexpr int kMost = 1000;
  auto& debug = server.get<DebugOperations>();
  debug.add(151, [&friends](PlayerData& player, const Value& values) -> std::string {
    friends.addFriends(player, countOf(values["count"], kMost));
    return {};
  });
  debug.add(152, [&friends](PlayerData& player, const Value& values) -> std::string {
    friends.addApplies(player, countOf(values["uid"], Neighbours::kTown), countOf(values["count"], kMost));
    return {};
  });
  debug.add(153, [&friends](PlayerData& player, const Value&) -> std::string {
    friends.partFromAll(player);
    return {};
  });
  debug.add(156, [&friends](PlayerData& player, const Value& values) -> std::string {
    friends.addGifts(player, countOf(values["count"], kMost));
    return {};
  });
}

}  // namespace

namespace features {

void friends(Server& server) {
  auto& friends = server.get<Friends>();
  const auto handle = [&](int opcode, std::function<int(PlayerData&, const Value&)> work) {
    server.handle(opcode, [work = std::move(work)](Request request) {
      const int code = work(request.player, request.params);
      return code ? Answer::refuse(code) : Answer();
    });
  };
  server.handle(kFriendList, [&](Request request) {
    constexpr std::size_t kMostMet = 30;
    Value answer = friends.list(request.player), met = Value::list();
    const Value& asked = request.params["met"];
    for (std::size_t i = 0; i < std::min(asked.size(), kMostMet); ++i)
      if (Value card = friends.card(asked.at(i).text()); card.isMap()) met.push(std::move(card));
    answer.set("met", std::move(met));
    return Answer(std::move(answer));
  });
  server.handle(kFindFriends,
                [&](Request request) { return Answer(friends.find(request.player, request.params["name"].text())); });
  server.handle(kApplyFriend, [&](Request request) {
    const std::string other = request.params["rid"].text();
    if (const int code = friends.apply(request.player, other, request.params["message"].text()))
      return Answer::refuse(code);
    return Answer(Value::map({{"joined", friends.areFriends(request.player, other)}}));
  });
  handle(kAnswerApply, [&](PlayerData& player, const Value& params) {
    return friends.answer(player, params["rid"].text(), params["yes"].present());
  });
  handle(kRemoveFriend,
         [&](PlayerData& player, const Value& params) { return friends.part(player, params["rid"].text()); });
  handle(kAddToBlackList,
         [&](PlayerData& player, const Value& params) { return friends.ignore(player, params["rid"].text(), true); });
  handle(kLeaveBlackList,
         [&](PlayerData& player, const Value& params) { return friends.ignore(player, params["rid"].text(), false); });
  handle(kFriendRemark, [&](PlayerData& player, const Value& params) {
    return friends.remark(player, params["rid"].text(), params["remark"].text());
  });
  handle(kGiveGifts, [&](PlayerData& player, const Value& params) { return friends.give(player, params["rids"]); });
  server.handle(kTakeGifts, [&](Request request) {
    const std::string pep(CurrencyIdKind::kPower);
    const Bag& bag = request.player.world().get<Bag>();
    const std::int64_t room = (bag.holdingLimit(pep) - bag.count(pep)) / kGiftPep;
    if (room <= 0) return Answer::refuse(kNoRoomForGifts);
    const int taken = friends.take(request.player, request.params["rids"], room);
    if (!taken) return Answer::refuse(kGiftLimit);
    return Answer(Value::map({{"rewards", give(request.player, Amounts{{pep, taken * kGiftPep}})}}));
  });
  server.handle(kBlackListPage, [&](Request request) {
    return Answer(friends.ignored(request.player, std::max(countOf(request.params["start"]), 1),
                                  std::max(countOf(request.params["count"]), 1)));
  });
  server.handle(kSimpleFriendInfo, [&](Request request) {
    const std::string other = request.params["rid"].text();
    return Answer(Value::map({{"isFriend", friends.areFriends(request.player, other) ? 1 : 0},
                              {"close", friends.closeness(request.player, other)}}));
  });
  server.handle(kFriendPk, [&server](Request request) { return duel(server, request); });
  server.onNewDay([&](PlayerData& player) { friends.newDay(player); });
  addDebugOperations(server, friends);
  server.onPoll([&server, &friends, beat = Beat(10'000)]() mutable {
    if (!beat.due(server.world().serverMillis())) return;
    server.forEverybody([&](PlayerData& player) { friends.settle(player); });
  });
}

}  // namespace features
}  // namespace qel
