#include "qel/base/widgets/ScrollNavigate.h"

#include "engine/widgets/ScrollView.h"
#include "qel/base/BaseWidget.h"

namespace qel {

void bingArrowForScrollView(ScreenPart& screen, ScrollView& list, Node& arrow) {
  arrow.setTouchable(false);
  const auto refresh = [&list, &arrow] { arrow.setVisible(list.offset().y + 2 < list.range().y); };
  refresh();
  screen.keep(list.scrolled().connect(refresh));
  // Rows come and grow without a word.
  screen.every(0.2f, refresh);
}

}  // namespace qel
