#include "qel/gameplay/hero/view/HeroInfoShowMediator.h"

namespace qel {

void HeroInfoShowMediator::enterWithData(const HeroInfoShow& data) {
  StrengthenMediator::enterWithData({data.heroId, static_cast<int>(StrengthenViewType::kShow)});
  if (!data.showArrow) hideArrows();
}

}  // namespace qel
