#include "qel/gameplay/hero/view/HeroInfoShowMediator.h"

namespace qel {

void HeroInfoShowMediator::enterWithData(const HeroInfoShow& data) {
  StrengthenMediator::enterWithData({data.heroId, static_cast<int>(StrengthenViewType::kShow)});
  _leafs = data.showArrow;
  if (!_leafs) hideArrows();
}

}  // namespace qel
