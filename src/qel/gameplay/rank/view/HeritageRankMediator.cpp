#include "qel/gameplay/rank/view/HeritageRankMediator.h"

namespace qel {

using namespace protocol::rank;

void HeritageRankMediator::enterWithData() {
  showRankings(text("Rank_Heritage"), {{kHeritage, "", "Rank_Heritage", "Rank_Value_Score"}});
}

}  // namespace qel
