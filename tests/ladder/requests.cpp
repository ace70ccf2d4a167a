/*
 * Lists one well-formed sample request for each operation of the ladder, of duels between friends
 * and of live matches. The table is built when the program starts, and nothing else here refers to
 * it.
 */
#include "protocol/ladder.h"

#include "protocol/duel.h"
#include "protocol/live.h"
#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::ladder;
namespace live = protocol::live;
namespace duel = protocol::duel;

// A row without a mark is one that a player can send without a match or a room, such as leaving a
// room. kRefused stands where the body is sound but the situation is missing: there is no ticket
// "1_1", no host "2_1" and no running choice. A new operation needs a row with all the fields its
// body requires.
const HonestRequests kRequests({
    {kSeason, "{}"},
    {kMatch, "{}"},
    {kCancelMatch, "{}"},
    {kHeartbeat, "{}"},
    {kEnsureConnect, "{}"},
    {kBattleResult, R"({"ticket": "1_1"})", kRefused},
    {kTaskReward, R"({"taskId": "RTPK_Task_1"})", kRefused},
    {duel::kCreateRoom, "{}"},
    {duel::kInviteFriend, R"({"guestId": "2_1"})", kRefused},
    {duel::kInvitingList, R"({"type": "friend", "start": 1, "end": 20})"},
    {duel::kAcceptInvitation, R"({"hostId": "2_1"})", kRefused},
    {duel::kRefuseInvitation, R"({"hostId": "2_1", "screen": 0})", kRefused},
    {duel::kBattleReady, "{}", kRefused},
    {duel::kCancelReady, "{}", kRefused},
    {duel::kKickOut, "{}", kRefused},
    {duel::kBattleStart, "{}", kRefused},
    {duel::kAckEnterBattle, "{}", kRefused},
    {duel::kFinishBattle, "{}", kRefused},
    {duel::kRefreshRoom, "{}"},
    {duel::kHeartBeat, "{}"},
    {duel::kLeaveRoom, "{}"},
    {live::kRoom, R"({"type": "ladder"})"},
    {live::kJoin, R"({"battleData": {"ticket": "1_1"}, "roomId": "1_1"})", kRefused},
    {live::kPick, R"({"heroId": "RTPK_H002"})", kRefused},
    {live::kReady, R"({"waves": {"1": "RTPK_H002"}, "sub": {}})", kRefused},
    {live::kPickTime, "{}", kRefused},
    {live::kEmbattleTime, "{}", kRefused},
    {live::kPickStatus, "{}", kRefused},
    {live::kLeave, "{}", kRefused},
    {live::kCatchUp, R"({"from": 0})", kRefused},
});

}  // namespace
}  // namespace qel
