/*
 * Pairs each opcode for looks, gift codes, gift boxes and feedback with parameters under the key
 * that belongs to it, for instance "content" for a code.
 */
#include "protocol/setting.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::setting;

const HonestRequests kRequests({
    {kChangeHeadImg, R"({"headImg": "P002"})"},
    {kChangeHeadFrame, R"({"headFrame": "F001"})"},
    {kChangeBackground, R"({"playerBackground": "court"})"},
    {kExchangeCode, R"({"content": "FIRSTNIGHT"})"},
    {kOpenGiftBox, R"({"mythGiftId": "mid"})"},
    {kBugFeedback, R"({"question": "Why is the fire smaller than the hat?"})"},
});

}  // namespace
}  // namespace qel
