/*
 * Fills a popup with up to ten hero slots, measured against the number in RUX_ApplyLimit, and
 * closes it once the player owns enough heroes. enterWithData sets up the text and the button,
 * then refresh does the counting; it runs again at each player synchronization and when the view
 * resumes. The button and the empty slots both lead to the recruit view.
 */
#include "qel/gameplay/ruxfight/view/RuxFightNoHeroMediator.h"

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/widgets/Cell.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/recruit/api.h"

namespace qel {

void RuxFightNoHeroMediator::enterWithData() {
  const Value& least = world().config().constant("RUX_ApplyLimit");
  child("main.text").setVisible(!least.isNull());
  if (!least.isNull()) setText("main.text", text("RuxFight_Tips50", Value::map({{"num", least}})));
  onTap("main.button", &RuxFightNoHeroMediator::findHeroes);
  mapEvent(EVT_PLAYER_SYNCHRONIZED, [this](const auto&) { refresh(); });
  refresh();
}

void RuxFightNoHeroMediator::findHeroes() { push(kRecruitHeroView); }

void RuxFightNoHeroMediator::refresh() {
  const auto least = static_cast<std::size_t>(world().config().constant("RUX_ApplyLimit").integer());
  // A limit of 0 asks for nothing, so the slots are left alone and the popup stays open.
  if (!least) return;
  const std::vector<std::string> heroes = get<RuxFightSystem>().getOwnHeroIds();
  if (heroes.size() >= least) return close();
  for (std::size_t i = 0; i < 10; ++i) {
    auto& cell = view().child<Cell>("main.heroes.icon_" + std::to_string(i + 1));
    // With a limit of 5 and 3 heroes, slots 1 to 3 are filled, 4 and 5 are empty, and 6 to 10 are
    // hidden.
    cell.setVisible(i < least);
    if (i >= heroes.size()) {
      get<IconFactory>().clear(cell);
      onTap(cell, [this] { findHeroes(); });
      continue;
    }
    const Hero& hero = *world().get<HeroList>().getHeroById(heroes[i]);
    onTap(cell, [] {});
    get<IconFactory>().show(cell, HeroIcon{hero.getId(), hero.getQuality() / 10, hero.getLevel(), hero.getStar()},
                            {.size = 76});
  }
}

}  // namespace qel
