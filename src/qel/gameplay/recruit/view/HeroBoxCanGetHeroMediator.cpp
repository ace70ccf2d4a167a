#include "qel/gameplay/recruit/view/HeroBoxCanGetHeroMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/soul/HeroSoulItem.h"

namespace qel {

void HeroBoxCanGetHeroMediator::enterWithData(const HeroBoxHeroes& data) {
  for (const auto& [hero, star] : data.heroes) {
    Node& row = child("main.list").add(child("cell").clone()).setVisible(true);
    get<IconFactory>().show(row.child<Cell>("icon"), HeroIcon{.id = hero, .star = star});
    row.child<Label>("Text_name").setText(get<HeroSystem>().getHeroName(hero).name);
    row.child<Label>("rarity").setText(
        // An own one may be rarer.
        text("Rarity_" + std::to_string(get<HeroSystem>().getHeroShowData(hero).rarity)));
    for (const Value& id : world().config().row<"HeroSoulRecommend">(hero)["HeroSoul"].items()) {
      const Reward shadow{.type = RewardType::kHeroSoul, .code = id.text()};
      Node& soul = row.child("soul").add(child("shadow").clone()).setVisible(true);
      get<IconFactory>().show(soul.child<Cell>("icon"), shadow);
      soul.child<Label>("name").setText(HeroSoulItem::getName(world(), id.view()));
    }
  }
}

}  // namespace qel
