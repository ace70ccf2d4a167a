#include "qel/gameplay/hero/view/HeroPage.h"

#include "qel/gameplay/develop/HeroSystem.h"

namespace qel {

HeroPageHost& HeroPage::screen() const { return dynamic_cast<HeroPageHost&>(*host()); }
Hero* HeroPage::hero() const { return get<HeroSystem>().getHeroById(heroId()); }

}  // namespace qel
