/*
 * Hands HonestRequests a table of chat requests, each a command with JSON parameters and, for
 * some, the mark kRefused. With it goes fillChat, which puts a red pocket, public lines and a
 * private conversation on a server. The table is a static object built at program start, whereas
 * fillChat can only run once there is a live Server.
 */
#include "protocol/chat.h"

#include "server/features/chat/ChatHall.h"
#include "server/features/chat/RedPockets.h"
#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::chat;

/// Fills the chat: a red pocket, some messages, and a conversation between Bob and Ann.
void fillChat(Server& server) {
  auto& hall = server.get<ChatHall>();
  // The sender stands in the message itself, so for a private line it has to match the player
  // passed first to postPrivate: "2_1" when Bob speaks.
  const auto line = [](const char* sender, const char* words) {
    return Value::map({{"type", static_cast<int>(MessageType::kPlayer)}, {"sender", sender}, {"content", words}});
  };
  const ChatHall::Room town{ChatRoomType::kWorld, "all"};
  server.get<RedPockets>().sendAsNeighbour("n9_1");
  hall.post(town, line("n17_1", "Has anybody seen my other shoe?"));
  hall.post(town, line("2_1", "It took a bow without you."));
  hall.post(town, line("1_1", "Encore!"));
  // Both results are dereferenced at once, so players "1_1" and "2_1" must exist before this runs.
  PlayerData &ann = *server.player("1_1"), &bob = *server.player("2_1");
  hall.postPrivate(bob, ann, line("2_1", "You dropped a Giant on my foot."));
  hall.postPrivate(ann, bob, line("1_1", "He wanted to meet you."));
  hall.postPrivate(bob, ann, line("2_1", "Same time tomorrow?"));
}

// fillChat leaves neither a date nor a shared report behind, so the requests that need one are
// marked kRefused.
const HonestRequests kRequests(
    {
        {kHistory, R"({"since": 0})"},
        {kSay, R"({"roomType": 8, "roomId": "", "content": "Good evening"})"},
        {kRead, R"({"roomType": 8, "roomId": "", "id": 1})"},
        {kShare, R"({"roomType": 8, "type": 8, "object": {"heroId": "H002"}})"},
        {kSharedReport, R"({"id": 1})", kRefused},
        {kSendDate, R"({"roomType": 8, "roomId": "", "message": {"content": "Who dares?"}})"},
        {kCancelDate, R"({"id": 1})", kRefused},
        {kAcceptDate, R"({"id": 1})", kRefused},
        {kDateReport, R"({"id": 1})", kRefused},
        {kSendRedPocket, R"({"itemId": "IM_RedPocketWorld"})"},
        {kOpenRedPocket, R"({"id": 1})", kRefused},
        {kReportPlayer, R"({"rid": "2_1", "content": "Boo", "time": 1, "reason": 1})"},
    },
    {.screens = fillChat});

}  // namespace
}  // namespace qel
