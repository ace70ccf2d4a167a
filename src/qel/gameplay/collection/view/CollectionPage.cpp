/*
 * Decides what a tap on a hero leads to by ruling out cases from top to bottom: no entry in the
 * collection, already owned, not yet composable, and last the compose request. Each case returns,
 * so a later one can rely on the checks before it.
 */
#include "qel/gameplay/collection/view/CollectionPage.h"

#include "legs/GameConfigs.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/ItemTipsView.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/utils/Audio.h"

namespace qel {

void CollectionPage::onClickHero(const std::string& heroId) {
  get<Audio>().play("Se_Click_Common_Selected");
  const auto& book = get<CollectionSystem>();
  if (!book.getCollection().getHeroState(heroId)) {
    if (!world().get<GameConfigs>().has("closeCollectionHero")) showTip(text("Collection_Tip_1"));
    return;
  }
  if (world().get<HeroList>().hasHero(heroId)) return push(kCharacterFavorView, {heroId});
  const Amount cost = HeroGrowth(world()).composeCost(heroId);
  if (!book.isHeroCanCompose(heroId))
    return popup(kSourceView, {.id = cost.id, .needNum = cost.amount, .hasWipeTip = true});
  // The new hero's screen is opened from the request's callback, not right after sending it.
  get<BagSystem>().requestComposeHero(cost.id, bind([this, heroId] {
                                        push(kRecruitShowHeroView, {{.type = RewardType::kHero, .code = heroId}, {}});
                                      }));
}

}  // namespace qel
