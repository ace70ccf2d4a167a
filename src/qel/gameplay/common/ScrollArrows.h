#pragma once

#include "engine/widgets/ScrollView.h"
#include "qel/base/BaseWidget.h"

namespace qel {

/// The buttons "btn_left" and "btn_right" beside a strip that scrolls sideways. Each scrolls the strip by `step`, and
/// is visible as long as there is more on its side.
///
///   bindWidget<ScrollArrows>("hero_list", {&view().child<ScrollView>("hero_list.list"), 6 * kCell});
class ScrollArrows : public BaseWidget {
 public:
  struct Data {
    ScrollView* strip = nullptr;
    // How far a tap scrolls the strip, in design pixels.
    float step = 0;
  };
  ScrollArrows(Client& client, Node& view, Data data);

 private:
  void scrollBy(float way);
  void refresh();
  const Data _data;
};

}  // namespace qel
