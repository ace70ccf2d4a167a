// The chat: rooms, private words, envelopes, duels by invitation, and what players show each other.
#include "protocol/chat.h"

#include "common/Tree.h"
#include "protocol/develop.h"
#include "server/core/Goods.h"
#include "server/core/Timing.h"
#include "server/features/chat/ChatHall.h"
#include "server/features/chat/ChatShares.h"
#include "server/features/chat/DateBattles.h"
#include "server/features/chat/Gossip.h"
#include "server/features/chat/RedPockets.h"
#include "server/features/chat/TownNews.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::chat;

constexpr std::int64_t kEnvelopeTime = 15 * 3600;  // after 05:00: at 20:00

/// Words that somebody complains about, for whoever runs the server to read.
int reportPlayer(Server& server, PlayerData& player, const Value& params) {
  constexpr std::size_t kMostReports = 200, kLongest = 400;
  const std::string rid = params["rid"].text(), content = params["content"].text();
  if (Neighbours::isNeighbour(rid) || rid == player.roleId() || server.read(rid, "player.nickname").isNull() ||
      content.size() > kLongest)
    return protocol::develop::kBadRequest;
  Value& today = player.secret("chat.reported");
  if (today.has(rid)) return protocol::develop::kAlreadyDone;
  today.set(rid, true);
  Value& reports = server.secret("chat.reports");
  reports.push(Value::map({{"by", player.roleId()},
                           {"rid", rid},
                           {"content", content},
                           {"time", params["time"].integer()},
                           {"reason", countOf(params["reason"], 9)}}));
  tree::keepLast(reports, kMostReports);
  return 0;
}

/// One of those who have much gives an envelope in the evening.
void giveEnvelope(Server& server) {
  const auto& town = server.get<Neighbours>();
  for (int tries = 0; tries < 200; ++tries) {
    const std::string id = town.roleId(server.world().random().random(Neighbours::kTown));
    if (town.neighbour(id)->rich() && town.canUse(id, "Unlock_PayRedPocket")) return server.get<RedPockets>().give(id);
  }
}

}  // namespace

namespace features {

void chat(Server& server) {
  auto& hall = server.get<ChatHall>();
  auto& pockets = server.get<RedPockets>();
  auto& dates = server.get<DateBattles>();
  auto& shares = server.get<ChatShares>();
  auto& gossip = server.get<Gossip>();
  server.get<TownNews>();
  const auto handle = [&](int opcode, std::function<int(PlayerData&, const Value&)> work) {
    server.handle(opcode, [work = std::move(work)](Request request) {
      const int code = work(request.player, request.params);
      return code ? Answer::refuse(code) : Answer();
    });
  };
  const auto answer = [&](int opcode, std::function<Value(PlayerData&, const Value&)> work) {
    server.handle(opcode, [work = std::move(work)](Request request) {
      Value data = work(request.player, request.params);
      if (data.isMap()) return Answer(std::move(data));
      return Answer::refuse(data.isNull() ? static_cast<int>(kGone) : static_cast<int>(data.integer()));
    });
  };

  answer(kHistory, [&](PlayerData& player, const Value& params) {
    return hall.history(player, params["since"].integer(), false);
  });
  answer(kPrivate, [&](PlayerData& player, const Value& params) {
    return hall.history(player, params["since"].integer(), true);
  });
  handle(kSay, [&](PlayerData& player, const Value& params) {
    return hall.say(player, static_cast<int>(params["roomType"].integer()), params["roomId"].text(),
                    params["content"].text());
  });
  handle(kRead, [&](PlayerData& player, const Value& params) {
    return hall.markRead(player, static_cast<int>(params["roomType"].integer()), params["roomId"].text(),
                         params["id"].integer());
  });
  handle(kShare, [&](PlayerData& player, const Value& params) {
    return shares.share(player, static_cast<int>(params["roomType"].integer()),
                        static_cast<int>(params["type"].integer()), params["object"]);
  });
  answer(kSharedReport, [&](PlayerData& player, const Value& params) {
    const Value records = shares.records(player, params["id"].integer());
    return records.isNull() ? Value() : Value::map({{"records", records}});
  });

  handle(kSendDate,
         [&](PlayerData& player, const Value& params) { return dates.call(player, params["message"]["content"]); });
  handle(kCancelDate,
         [&](PlayerData& player, const Value& params) { return dates.cancel(player, params["id"].integer()); });
  answer(kTakeDate,
         [&](PlayerData& player, const Value& params) { return dates.accept(player, params["id"].integer()); });
  answer(kDateReport,
         [&](PlayerData& player, const Value& params) { return dates.report(player, params["id"].integer()); });

  handle(kSendRedPocket,
         [&](PlayerData& player, const Value& params) { return pockets.send(player, params["itemId"].text()); });
  answer(kOpenRedPocket,
         [&](PlayerData& player, const Value& params) { return pockets.open(player, params["id"].integer()); });

  handle(kReportPlayer,
         [&server](PlayerData& player, const Value& params) { return reportPlayer(server, player, params); });

  server.onNewDay([&](PlayerData& player) {
    dates.newDay(player);
    shares.newDay(player);
    player.secret("chat.reported") = Value::map();
  });
  server.hear(kLook, [&](PlayerData& player, const Value& said) { hall.look(player, said["looks"].boolean()); });
  server.onPoll([&] { hall.poll(); });
  server.onPoll([&] { gossip.poll(); });
  server.onPoll([&] { pockets.poll(); });
  server.onPoll([&] { dates.poll(); });
  every(server, "chat.envelope", 86400, kEnvelopeTime, [&server](std::int64_t) { giveEnvelope(server); });
}

}  // namespace features
}  // namespace qel
