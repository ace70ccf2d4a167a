/*
 * Builds a constant table of three requests with their JSON bodies; the last one also carries
 * kRefused.
 */
#include "protocol/monthsign.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::monthsign;

const HonestRequests kRequests({{kEnterSignIn, "{}"},
                                {kGetDailyReward, "{}"},
                                {kGetAccReward, R"({"days": 7})", kRefused}});

}  // namespace
}  // namespace qel
