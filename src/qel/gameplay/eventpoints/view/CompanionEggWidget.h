#pragma once

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/eventpoints/model/YolantuEvent.h"

namespace qel {

/// The companion egg on the artifact's page. A few taps hatch the egg. From then on the widget shows a chick.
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
