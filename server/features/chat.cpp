// What the server answers about the chat: messages, red pockets, invitations to duels, and what players share.
#include "protocol/chat.h"

#include <algorithm>
#include <map>
#include <string>
#include <utility>

#include "common/Utf8.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "server/core/Goods.h"
#include "server/core/Timing.h"
#include "server/core/Unlocked.h"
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

// When a neighbour sends a red pocket each day, in seconds after 05:00: at 20:00.
constexpr std::int64_t kRedPocketTime = 15 * 3600;

/// Deletes the oldest report of the player who has filed most, so that a few can't push out what others report.
void dropReport(Value& reports) {
  std::map<std::string, int> filed;
  int most = 0;
  for (const Value& report : std::as_const(reports).items()) most = std::max(most, ++filed[report["by"].text()]);
  std::size_t oldest = 0;
  while (filed[std::as_const(reports).at(oldest)["by"].text()] < most) ++oldest;
  reports.eraseAt(oldest);
}

/// Stores a player's complaint about what another one has written, for whoever runs the server to read.
int reportPlayer(Server& server, PlayerData& player, const Complaint& said) {
  constexpr std::size_t kMostReports = 200, kMostADay = 10, kLongest = 400;
  // Only players who can read the chat can complain about it.
  if (const int code = refuseLocked(player, "Chat_System")) return code;
  if (Neighbours::isNeighbour(said.rid) || said.rid == player.roleId() ||
      server.read(said.rid, "player.nickname").isNull() || said.content.size() > kLongest)
    return protocol::develop::kBadRequest;
  Value& today = player.secret("chat.reported");
  if (today.has(said.rid)) return protocol::develop::kAlreadyDone;
  if (today.size() >= kMostADay) return protocol::develop::kNoTimesLeft;
  today.set(said.rid, true);
  Value& reports = server.secret("chat.reports");
  Value report = writeFields(said);
  report.set("content", cleanText(said.content));
  // Whether the chat still has these words, because anybody can write down what another never said.
  report.set("heard", server.get<ChatHall>().couldRead(player, said.rid, said.content));
  report.set("by", player.roleId());
  reports.push(std::move(report));
  if (reports.size() > kMostReports) dropReport(reports);
  return 0;
}

/// Makes an answer of what the chat's services return: a map, a code to refuse with, or null when the message is gone.
template <class Reply>
AnswerTo<Reply> answered(Value told) {
  if (told.isMap()) return Answer(std::move(told));
  return told.asInt(kGone);
}

/// Lets a rich neighbour send a red pocket to everybody.
void sendNeighboursPocket(Server& server) {
  const auto& town = server.get<Neighbours>();
  for (int tries = 0; tries < 200; ++tries) {
    const std::string id = town.roleId(server.world().random().random(Neighbours::kPerTown));
    if (town.neighbour(id)->rich() && town.canUse(id, "Unlock_PayRedPocket"))
      return server.get<RedPockets>().sendAsNeighbour(id);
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

  server.handle(kHistory, [&](PlayerData& player, const Since& asked) { return hall.history(player, asked.since); });
  server.handle(kSay, [&](PlayerData& player, const Line& line) {
    return hall.say(player, line.roomType, line.roomId.value_or(""), line.content);
  });
  server.handle(kRead, [&](PlayerData& player, const ReadUpTo& last) {
    return hall.markRead(player, last.roomType, last.roomId.value_or(""), last.id);
  });
  server.handle(kShare, [&](PlayerData& player, const Share& shown) {
    return shares.share(player, shown.roomType, shown.type, shown.object);
  });
  server.handle(kSharedReport, [&](PlayerData& player, const MessageId& message) -> AnswerTo<Records> {
    const Value records = shares.records(player, message.id);
    if (records.isNull()) return kGone;
    return Records{records};
  });

  server.handle(kSendDate, [&](PlayerData& player, const DateInvitation& asked) {
    return dates.invite(player, asked.message["content"]);
  });
  server.handle(kCancelDate,
                [&](PlayerData& player, const MessageId& message) { return dates.cancel(player, message.id); });
  server.handle(kAcceptDate, [&](PlayerData& player, const MessageId& message) {
    return answered<AcceptedDate>(dates.accept(player, message.id));
  });
  server.handle(kDateReport, [&](PlayerData& player, const MessageId& message) {
    return answered<Records>(dates.report(player, message.id));
  });

  server.handle(kSendRedPocket,
                [&](PlayerData& player, const SentPocket& sent) { return pockets.send(player, sent.itemId); });
  handleUnlocked(server, "Chat_System", kOpenRedPocket, [&](PlayerData& player, const MessageId& message) {
    return answered<OpenedPocket>(pockets.open(player, message.id));
  });

  server.handle(kReportPlayer,
                [&server](PlayerData& player, const Complaint& said) { return reportPlayer(server, player, said); });

  server.onNewDay([&](PlayerData& player) {
    dates.newDay(player);
    shares.newDay(player);
    player.secret("chat.reported") = Value::map();
  });
  server.hear(kSetOpen, [&](PlayerData& player, const Value& said) { hall.setOpen(player, said["looks"].boolean()); });
  server.onPoll([&] { hall.poll(); });
  server.onPoll([&] { gossip.poll(); });
  server.onPoll([&] { pockets.poll(); });
  server.onPoll([&] { dates.poll(); });
  every(server, "chat.envelope", TimeUtil::kDaySeconds, kRedPocketTime,
        [&server](std::int64_t) { sendNeighboursPocket(server); });
}

}  // namespace features
}  // namespace qel
