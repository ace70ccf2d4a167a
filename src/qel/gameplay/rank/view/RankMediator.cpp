/*
 * Builds one tab for each open ranking and hands them to the shared screen, with the combat
 * ranking as a fallback, since that screen needs at least one. Entering and leaving are reported
 * to the rank system as a pair.
 */
#include "qel/gameplay/rank/view/RankMediator.h"

namespace qel {

using namespace protocol::rank;

void RankMediator::enterWithData(const ShowRank& data) {
  std::vector<Ranking> rankings;
  for (const RankConfig* tab : get<RankSystem>().openTabs())
    rankings.push_back({tab->type, tab->subId, tab->tabText, tab->valueText, tab->tabNumber, tab->infoType});
  if (rankings.empty()) rankings.push_back({kCombat, "", "Rank_Tab_Combat", "Rank_Value_Combat"});
  showRankings(text("Rank_Title"), std::move(rankings), get<RankSystem>().getRealIndex(data.tabType));
  get<RankSystem>().noteOpened();
}

std::string RankMediator::valueOf(const BaseRankRecord& record) const {
  // A club without a rank keeps the plain amount of the base class.
  if (ranking().type != kClub || record.getRank() <= 0) return RankListMediator::valueOf(record);
  return text("Rank_Value_Club", Value::map({{"num", record.getScore()}}));
}

void RankMediator::onRemove() { get<RankSystem>().noteClosed(); }

}  // namespace qel
