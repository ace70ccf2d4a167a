#pragma once

#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/recruit/model/HeroBoxActivity.h"

namespace qel {

struct HeroBoxHeroes {
  std::vector<HeroBoxActivity::ObtainableHero> heroes;
  FIELDS(heroes)
};
inline constexpr Popup<HeroBoxHeroes> kHeroBoxCangetHeroView{"HeroBoxCangetHeroView"};

/// The heroes that may be in the boxes, and the souls that suit them.
class HeroBoxCanGetHeroMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const HeroBoxHeroes& data);
};

}  // namespace qel
