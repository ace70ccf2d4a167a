/*
 * Builds one ranking per camp, named from the config, and opens the list on the player's own camp.
 */
#include "qel/gameplay/rank/view/ArenaGroupRankMediator.h"

#include <utility>

#include "config/ConfigReader.h"
#include "qel/gameplay/arena/api.h"
#include "qel/gameplay/arena/model/GroupRow.h"

namespace qel {

using namespace protocol::rank;

void ArenaGroupRankMediator::enterWithData(const ShowArenaGroupRank& data) {
  // The order here is the order of the tabs. Each camp has its own type, which keeps the rows of
  // the camps in separate lists.
  constexpr std::pair<const char*, int> kCamps[] = {
      {"Group_2", kArenaChaoJi}, {"Group_3", kArenaTolVek}, {"Group_1", kArenaPaVoni}, {"Group_4", kArenaYiShiJie}};
  std::vector<Ranking> rankings;
  int own = 1;
  for (const auto& [camp, type] : kCamps) {
    const std::string name = world().config().row<GroupRow>(camp).name;
    rankings.push_back({type, "", name, "Rank_Value_Combat", 1, "groupArena"});
    // Tabs count from 1, so the size after adding is the position: "Group_1" gives 3. A player
    // without a matching camp starts on the first tab.
    if (data.playerGroupId == camp) own = static_cast<int>(rankings.size());
  }
  showRankings(text("GroupArena_Title"), std::move(rankings), own);
  for (const auto& event : {EVT_ARENA_GETDATACLOSEVIEW, EVT_ARENA_REFRESHARENABYERROR})
    // The places belong to a season, so the screen closes with it.
    mapEvent(event, [this](const None&) { dismiss(); });
}

}  // namespace qel
