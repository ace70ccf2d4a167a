#include "qel/base/widgets/ScrollNavigate.h"

#include "engine/widgets/ScrollView.h"
#include "qel/base/BaseWidget.h"

namespace qel {

void bingArrowForScrollView(ScreenPart& screen, ScrollView& list, Node& arrow) {
  arrow.setTouchable(false);
  const auto refresh = [&list, &arrow] { arrow.setVisible(list.offset().y + 2 < list.range().y); };
  refresh();
  screen.keep(list.scrolled().connect(refresh));
  // Asks again and again, because there is no signal when rows are added or grow.
  screen.every(0.2f, refresh);
}

}  // namespace qel
