#include "qel/gameplay/hero/view/HeroInfoShowMediator.h"

namespace qel {

void HeroInfoShowMediator::enterWithData(const HeroInfoShow& data) {
  StrengthenMediator::enterWithData({data.heroId, data.tabType});
  _leafs = data.showArrow;
  if (!_leafs) hideArrows();
}

}  // namespace qel
