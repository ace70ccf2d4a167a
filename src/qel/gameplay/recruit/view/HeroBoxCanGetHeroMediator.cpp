#include "qel/gameplay/recruit/view/HeroBoxCanGetHeroMediator.h"

#include "config/ConfigReader.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/hero/api.h"

namespace qel {

void HeroBoxCanGetHeroMediator::enterWithData(const HeroBoxHeroes& data) {
  for (const auto& [hero, star] : data.heroes) {
    Node& column = child("main.list").add(child("cell").clone()).setVisible(true);
    showHeroCard(client(), column.child("hero"), {.id = hero, .star = star});
    Rewards shadows;
    for (const Value& id : world().config().row<"HeroSoulRecommend">(hero)["HeroSoul"].items())
      shadows.push_back({.type = RewardType::kHeroSoul, .code = id.text()});
    get<IconFactory>().fill(column.child("soul"), shadows, {.size = 62});
  }
}

}  // namespace qel
