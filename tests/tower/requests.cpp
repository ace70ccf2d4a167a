#include "protocol/tower.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::tower;

const HonestRequests kRequests({
    {kEnterInfiniteGame, "{}"},
    {kSyncActions, R"({"actions": [{"type": "open", "pos": 11, "params": {}}], "number": 1})", kRefused},
    {kTeamUp, R"({"team": {"waves": [{"1": "H002", "5": "H014"}], "sub": {}}})"},
    {kAutoTeamUp, "{}"},
});

}  // namespace
}  // namespace qel
