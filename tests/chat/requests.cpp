#include "protocol/chat.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::chat;

const HonestRequests kRequests({
    {kHistory, R"({"since": 0})"},
    {kPrivate, R"({"since": 0})"},
    {kSay, R"({"roomType": 8, "roomId": "", "content": "Good evening"})"},
    {kRead, R"({"roomType": 8, "roomId": "", "id": 1})"},
    {kShare, R"({"roomType": 8, "type": 8, "object": {"heroId": "H002"}})"},
    {kSharedReport, R"({"id": 1})", kRefused},
    {kSendDate, R"({"roomType": 8, "roomId": "", "message": {"content": "Who dares?"}})"},
    {kCancelDate, R"({"id": 1})", kRefused},
    {kTakeDate, R"({"id": 1})", kRefused},
    {kDateReport, R"({"id": 1})", kRefused},
    {kSendRedPocket, R"({"itemId": "IM_RedPocketWorld"})"},
    {kOpenRedPocket, R"({"id": 1})", kRefused},
    {kReportPlayer, R"({"rid": "2_1", "content": "Boo", "time": 1, "reason": 1})"},
});

}  // namespace
}  // namespace qel
