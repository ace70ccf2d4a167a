/*
 * Lists requests that one player sends in a row, each with its body and with kRefused where the
 * answer must be a refusal. They start from the state that prepare writes: a run under way on a
 * floor where four chosen cells are already open. The order counts, since later requests meet what
 * earlier ones left.
 */
#include "protocol/myth.h"

#include "server/features/grid/GridPlay.h"
#include "server/features/myth/MythAchievements.h"
#include "server/features/myth/MythMode.h"
#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::myth;

/// Puts Ann on the first floor of a run, with data for all views of the map.
void prepare(PlayerData& ann) {
  ann.set("player.level", 60);
  MythAchievements(ann).begin("MM01");
  ann.set(mythPath("globalDp.score"), 15);
  // One hero is alive and in the team, one is alive but not placed, and one has 0 hp. The revive
  // request below names the last one and must still be refused.
  ann.secret("myth.game") = json(R"({"pointId": "MM01P01", "floor": 1, "company": {
      "MythHeroH001": {"hp": 1, "chief": true}, "MythHeroH002": {"hp": 0}, "MythHeroH007": {"hp": 1}},
      "team": {"1": "MythHeroH001"}, "pockets": {"MI_Key": 1, "MI_Scissors": 2, "MI_Biscuit": 3}})");
  MythMode mode(ann);
  GridPlay play(ann, MythMode::kName, mode);
  play.enter(mode.makeFloor());
  for (const auto& [pos, element] : {std::pair{GridPos{4, 1}, "ME_MM01_M1"},
                                     {GridPos{1, 3}, "ME_Strangers"},
                                     {GridPos{4, 3}, "ME_MM01_C1"},
                                     {GridPos{5, 3}, "ME_PayBox"}}) {
    // The element has to be put first, because decideContent works on the one that the cell then
    // holds.
    play.floor().put(pos, Value::map({{"id", element}}));
    GridCell& cell = *play.floor().getGrid(pos);
    cell.setState(GridState::kOpen);
    mode.decideContent(*cell.getElement());
  }
  play.store();
  mode.store();
}

const HonestRequests kRequests(
    {
        {kEnter, "{}"},
        {kSetOut, R"({"pointId": "MM01P01"})", kRefused},
        {kActions, R"({"actions": [{"type": "open", "pos": 21, "params": {"index": 1}}], "number": 1})"},
        {kSaveTeam, R"({"team": {"waves": [{"1": "MythHeroH001", "2": "MythHeroH007"}], "sub": {}}})"},
        {kAutoTeam, "{}"},
        {kRevive, R"({"reviveType": 1, "chooseHeroes": ["MythHeroH002"]})", kRefused},
        {kLearnSkill, R"({"id": "MG_1_1"})"},
        // By then the run has ended.
        {kBuyPerks, "{}", kRefused},
        {kTakeDpReward, R"({"index": 1})"},
        {kEndRun, "{}"},
    },
    {.player = prepare});

}  // namespace
}  // namespace qel
