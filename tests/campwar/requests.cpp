/*
 * Pairs requests of the Seat War with JSON parameters and with the answer that a player in a camp
 * should get. A request can be well formed and still be refused, because the player lacks
 * something or the day is wrong; those are marked with kRefused.
 */
#include "protocol/campwar.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::campwar;

// Puts the player into a camp. It is handed over below as the preparation of the player, so the
// expected answers hold for a member of Group_1.
void prepare(PlayerData& ann) { ann.set("player.groupId", "Group_1"); }

// An entry without a third value expects success. Whoever adds one has to judge it by the player
// that prepare leaves behind.
const HonestRequests kRequests(
    {
        {kQueryMapInfo, "{}"},
        {kObtainReward, "{}", kRefused},
        {kHeartbeat, "{}"},
        {kPlayerTechLevelUp, R"({"id": "GBT_P_Elbows"})", kRefused},
        // The Seat War is closed on Mondays.
        {kCampTechLevelUp, R"({"id": "GBT_G1_1", "amount": 100})", kRefused},
        {kSaveGbTeams, R"({"teams": {"1": {"1": "H002"}}})"},
        {kTeamGoMarch, R"({"team": 1, "to": 3003})", kRefused},
        {kQueryAllMarch, "{}"},
        {kQueryCellInfo, R"({"xy": 6001})"},
        {kQueryBattleReport, R"({"id": "1"})", kRefused},
        {kQueryCampBattleReport, "{}"},
        {kQuerySelfBattleReport, "{}"},
        {kObtainBattleRewards, "{}", kRefused},
        {kQueryTakeAwayTeam, R"({"team": 1})", kRefused},
        {kQueryCellSimpleInfo, R"({"cells": [3003, 6001]})"},
        {kGetGroupNotice, "{}"},
        {kUpdateGroupNotice, R"({"notice": "Sit down", "createTime": 0})", kRefused},
        {kCampTechInfo, "{}"},
        {kHpCure, R"({"team": 1})", kRefused},
        {kBaseTechUnlock, R"({"id": "GBMap6_6_Base_1"})"},
        {kGetCureCost, R"({"team": 1})"},
        {kRequestRank, R"({"start": 1, "end": 4})"},
        {kAutoGBTeamup, "{}"},
        {kGetGBOverview, "{}"},
        {kGetGBTeamInfo, R"({"rid": "1_1", "team": 1})", kRefused},
        {kGetGroupBattleRank, R"({"start": 1, "end": 20})"},
        {kGetGBRankPlayerInfo, R"({"rid": "1_1"})"},
        {kSendGroupBattleMail, R"({"title": "", "text": "March", "xy": 3003})", kRefused},
        {kRecommendTech, R"({"id": "GBT_G1_1"})", kRefused},
    },
    {.player = prepare});

}  // namespace
}  // namespace qel
