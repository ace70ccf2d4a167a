/*
 * Shows one fixed ranking on the shared ranking screen, and closes that screen when either of two
 * arena events arrives.
 */
#include "qel/gameplay/rank/view/HeritageRankMediator.h"

#include "qel/gameplay/arena/keys.h"

namespace qel {

using namespace protocol::rank;

void HeritageRankMediator::enterWithData() {
  showRankings(text("Rank_Heritage"), {{kHeritage, "", "Rank_Heritage", "Rank_Value_Score"}});
  for (const auto& event : {EVT_ARENA_GETDATACLOSEVIEW, EVT_ARENA_REFRESHARENABYERROR})
    mapEvent(event, [this](const None&) { dismiss(); });
}

}  // namespace qel
