/*
 * A debug request that sends a value for "exp" has to be refused.
 */
#include "protocol/debug.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::debug;

const HonestRequests kRequests({
    {kDebugOperation, R"({"op": 138, "values": {"exp": "100"}})", kRefused},
});

}  // namespace
}  // namespace qel
