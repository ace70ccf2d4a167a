/*
 * Ranks players for one hero on the shared ranking screen, with the hero's id as the subId of the
 * list.
 */
#include "qel/gameplay/rank/view/HeroRankMediator.h"

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"

namespace qel {

using namespace protocol::rank;

void HeroRankMediator::enterWithData(const ShowHeroRank& data) {
  const std::string name = text(world().config().row<HeroBaseRow>(data.heroId).name);
  showRankings(text("Singlehero_Rank_Title", Value::map({{"hero", name}})),
               {{kHero, data.heroId, "Rank_Tab_Hero", "Rank_Value_Combat"}});
}

// key() reads the chosen ranking, so this relies on enterWithData having run.
void HeroRankMediator::onRemove() { get<RankSystem>().getRankModel().cleanUpRankDataList({key()}); }

}  // namespace qel
