/*
 * Fills the popup with one column for each hero in the data: a card with the hero's star, and the
 * souls that the config table HeroSoulRecommend lists for that hero. Columns and souls are clones
 * of template nodes, made visible after cloning.
 */
#include "qel/gameplay/recruit/view/HeroBoxCanGetHeroMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

void HeroBoxCanGetHeroMediator::enterWithData(const HeroBoxHeroes& data) {
  for (const auto& [hero, star] : data.heroes) {
    Node& column = child("main.list").add(child("cell").clone()).setVisible(true);
    showHeroCard(client(), column.child("hero"), {.id = hero, .star = star});
    for (const Value& id : world().config().row<"HeroSoulRecommend">(hero)["HeroSoul"].items()) {
      // The table holds only ids. Wrapped in a Reward, a soul can use the same icon and name code
      // as other rewards.
      const Reward soul{.type = RewardType::kHeroSoul, .code = id.text()};
      Node& soulNode = column.child("soul").add(child("shadow").clone()).setVisible(true);
      get<IconFactory>().show(soulNode.child<Cell>("icon"), soul, {.size = 42});
      soulNode.child<Label>("name").setText(world().get<RewardSystem>().getName(soul));
    }
  }
}

}  // namespace qel
