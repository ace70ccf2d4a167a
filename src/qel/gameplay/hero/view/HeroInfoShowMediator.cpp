/*
 * Opens the inherited hero screen on a given page, and remembers whether arrows are shown so that
 * linkParameters() can pass it on.
 */
#include "qel/gameplay/hero/view/HeroInfoShowMediator.h"

namespace qel {

void HeroInfoShowMediator::enterWithData(const HeroInfoShow& data) {
  StrengthenMediator::enterWithData({data.heroId, data.tabType});
  _hasArrows = data.showArrow;
  if (!_hasArrows) hideArrows();
}

}  // namespace qel
