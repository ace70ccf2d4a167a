#include "qel/gameplay/common/ScrollArrows.h"

#include <algorithm>

namespace qel {

ScrollArrows::ScrollArrows(Client& client, Node& view, Data data) : BaseWidget(client, view), _data(data) {
  onTap("btn_left", [this] { scrollBy(-_data.step); });
  onTap("btn_right", [this] { scrollBy(_data.step); });
  keep(_data.strip->scrolled().connect([this] { refresh(); }));
  refresh();
  // The length of a strip is only known after its layout, which may come much later, for example when its panel
  // unfolds. So the arrows are refreshed again and again.
  constexpr float kInterval = 0.1f;
  every(kInterval, [this] { refresh(); });
}

void ScrollArrows::scrollBy(float way) {
  ScrollView& strip = *_data.strip;
  if (!strip.moving()) strip.scrollTo({std::clamp(strip.offset().x + way, 0.0f, strip.range().x), 0}, true);
}

void ScrollArrows::refresh() {
  const ScrollView& strip = *_data.strip;
  child("btn_left").setVisible(strip.offset().x > 1);
  child("btn_right").setVisible(strip.offset().x < strip.range().x - 1);
}

}  // namespace qel
