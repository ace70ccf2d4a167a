#pragma once

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/eventpoints/model/YolantuEvent.h"

namespace qel {

/// The egg in the ring. A few taps hatch it; then its chick stays for good.
class CompanionEggWidget : public BaseWidget {
 public:
  CompanionEggWidget(Client& client, Node& view);

 private:
  void refresh();
  void onClickEgg();

  YolantuEvent _egg;
  int _taps = 0;
};

}  // namespace qel
