/*
 * Gives HonestRequests one request for each team battle operation listed, along with the data they
 * are played on. prepare fills the player's own view of a team and prepareServer the server's
 * secret record of it, so the two must describe the same team.
 */
#include "protocol/teambattle.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::teambattle;

void prepare(PlayerData& ann) {
  ann.set("player.tbInfo", json(R"({"collect": {"TBC_H002": {"count": 1}}, "team": {"id": "T1", "rival": "TB_1",
          "captain": "1_1", "quick": true, "players": {"1": {"rid": "1_1", "heroId": "H002"}}}})"));
}

// Team T1 has the same rival, captain and hero here as in prepare. Change them in both places.
void prepareServer(Server& server) {
  Value team = json(R"({"id": "T1", "rival": "TB_1", "captain": "1_1", "quick": true, "changed": 99999999999,
          "boxes": {}, "players": {"1": {"rid": "1_1", "nickname": "Ann", "heroId": "H002", "trait": "GANK",
          "passStages": 0, "buffId": "SK_TeamBattle_1"}}})");
  // The world's clock counts milliseconds, the record whole seconds: 5999 becomes 5.
  team.set("made", server.world().serverMillis() / 1000);
  server.secret("teambattle.team.T1") = team;
}

// The reward asked for last is TBC_H002, the one that prepare gives a count of 1.
const HonestRequests kRequests(
    {
        {kCreateTeam, R"({"rivalId": "TB_1"})", kRefused},
        {kQuickJoin, R"({"rivalId": "TB_1"})", kRefused},
        {kLeaveTeam, "{}"},
        {kForbidQuickJoin, R"({"forbid": 1})"},
        {kSelectHero, R"({"heroId": "H012"})"},
        {kSelectBuff, R"({"buffId": "SK_TeamBattle_2"})"},
        {kInviteList, "{}"},
        {kInvite, R"({"rid": "n1_1"})", kRefused},
        {kJoinTeam, R"({"teamId": "T1"})", kRefused},
        {kWorldInvite, "{}"},
        {kEnterTeamBattle, R"({"places": {"1": 5}})"},
        {kFinishTeamBattle, R"({"battle": 1, "resultData": {}})", kRefused},
        {kOpenTeamBox, R"({"index": 1})", kRefused},
        {kGetCollectReward, R"({"id": "TBC_H002"})"},
    },
    {.player = prepare, .server = prepareServer});

}  // namespace
}  // namespace qel
