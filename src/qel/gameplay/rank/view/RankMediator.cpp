#include "qel/gameplay/rank/view/RankMediator.h"

namespace qel {

using namespace protocol::rank;

void RankMediator::enterWithData(const ShowRank& data) {
  std::vector<Ranking> rankings;
  for (const RankConfig* tab : get<RankSystem>().openTabs())
    rankings.push_back({tab->type, tab->subId, tab->tabText, tab->valueText, tab->tabNumber, tab->infoType});
  if (rankings.empty()) rankings.push_back({kCombat, "", "Rank_Tab_Combat", "Rank_Value_Combat"});
  showRankings(text("Rank_Title"), std::move(rankings), get<RankSystem>().getRealIndex(data.tabType));
  get<RankSystem>().look();
}

void RankMediator::onRemove() { get<RankSystem>().leave(); }

}  // namespace qel
