#pragma once

#include <vector>

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// Four boxes in any order, and one is the player's. Until it is open nobody leaves without a look at the lid.
class TeamBattleDoneMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  void onTouchMaskLayer() override;

 private:
  void refresh();
  void onClickBox(int index);
  // The box in each place.
  std::vector<int> _order;
  bool _entered = false;
};

}  // namespace qel
