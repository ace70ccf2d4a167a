/*
 * Opens the shared ranking screen with a single total-score ranking; any tabType is clamped to
 * that one tab.
 */
#include "qel/gameplay/rank/view/MythRankMediator.h"

namespace qel {

using namespace protocol::rank;

void MythRankMediator::enterWithData(const ShowRank& data) {
  showRankings(text("Rank_Tab_Myth"), {{kMythTotalScore, "", "Rank_Tab_Myth", "Rank_Value_Score"}}, data.tabType);
}

}  // namespace qel
