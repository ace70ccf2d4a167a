/*
 * Pairs the share reward opcode with the one parameter it takes.
 */
#include "protocol/share.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::share;

const HonestRequests kRequests({
    {kShareReward, R"({"shareId": "Share8"})"},
});

}  // namespace
}  // namespace qel
