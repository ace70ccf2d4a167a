/*
 * Lets the player pick one owned hero from a grid and answers the popup with that hero's id. All
 * the work happens on entry: the heroes are filtered, sorted and turned into one card each.
 */
#include "qel/gameplay/reborn/view/HeroRebornHeroListMediator.h"

#include <algorithm>
#include <tuple>

#include "engine/Pictures.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/hero/Hero.h"

namespace qel {

void HeroRebornHeroListMediator::enterWithData(const ChooseHero& data) {
  if (!data.title.empty()) setText("main.title", text(data.title));
  // These pointers are borrowed from the hero system and used only during this call; the tap
  // handlers below copy the id instead.
  std::vector<const Hero*> heroes;
  for (const auto& [id, hero] : get<HeroSystem>().getHeros())
    if (std::ranges::find(data.without, id) == data.without.end()) heroes.push_back(hero.get());
  // Tuples compare from left to right, and false comes before true, so a hero on the team with
  // combat 500 precedes one off it with 900. Combat is negated to put the strongest first, and the
  // id settles ties.
  const auto order = [](const Hero* hero) {
    return std::tuple(hero->getBattlePos() == 0, -hero->getCombat(), hero->getId());
  };
  std::ranges::sort(heroes, [&](const Hero* a, const Hero* b) { return order(a) < order(b); });
  Node& grid = view().child<ScrollView>("main.heroes").content();
  for (const Hero* hero : heroes) {
    Node& card = grid.add(child("cell").clone()).setVisible(true);
    Cell& icon = card.child<Cell>("item");
    get<IconFactory>().show(icon, HeroIcon{hero->getId(), hero->getQuality() / 10, hero->getLevel(), hero->getStar()},
                            {.tips = false, .size = icon.size().width});
    // The icon must not take the touch itself, so that a tap on it reaches the card.
    icon.setTouchable(false);
    const HeroName name = get<HeroSystem>().getHeroName(hero->getId());
    card.child<Label>("title").setText(name.name);
    GameStyle::setQualityText(card.child<Label>("title"), name.colorIndex);
    card.child<Sprite>("type").setPicture(Pictures::icon(get<HeroSystem>().getHeroShowData(hero->getId()).type, 26));
    card.child<Label>("rare").setText(text("Rarity_" + std::to_string(hero->getRareity())));
    card.child<Label>("combat").setText(GameStyle::amountText(static_cast<std::int64_t>(hero->getCombat())));
    card.child("onstage").setVisible(hero->getBattlePos() > 0);
    onTap(card, [this, id = hero->getId()] { close(HeroChosen{id}); });
  }
}

}  // namespace qel
