#include "protocol/myth.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::myth;

/// She stands on the first floor, beside whoever may come along.
void prepare(PlayerData& ann) {
  ann.set("player.level", 60);
  ann.set(mythPath("floors"), json(R"({"MM01": 5})"));
  ann.set(mythPath("globalDp"), json(R"({"score": 40, "rewardList": ["Main_DpReward_1"], "takenRewards": {}})"));
  ann.secret("myth.game") = json(R"({"pointId": "MM01P01", "floor": 1, "company": {
      "MythHeroH001": {"hp": 1, "chief": true}, "MythHeroH002": {"hp": 0}, "MythHeroH007": {"hp": 1}},
      "team": {"1": "MythHeroH001"}})");
}

const HonestRequests kRequests(
    {
        {kEnter, "{}"},
        {kSetOut, R"({"pointId": "MM01P01"})", kRefused},
        {kActions, R"({"actions": [{"type": "open", "pos": 21, "params": {"index": 1}}], "number": 1})", kRefused},
        {kSaveTeam, R"({"team": {"waves": [{"1": "MythHeroH001", "2": "MythHeroH007"}], "sub": {}}})"},
        {kAutoTeam, "{}"},
        {kRevive, R"({"reviveType": 1, "chooseHeroes": ["MythHeroH002"]})", kRefused},
        {kLearnSkill, R"({"id": "MG_1_1"})"},
        {kBuyPerks, "{}", kRefused},  // whoever is home by then
        {kTakeDpReward, R"({"index": 1})"},
        {kGoHome, "{}"},
    },
    {.player = prepare});

}  // namespace
}  // namespace qel
