#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/grid/GridPanels.h"

namespace qel {

/// Somebody has a request, and each answer hangs on a thread. Closed without one, it can be asked for again.
class MythInteractiveMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const GridPanel& data);

 private:
  void showOption(int number, const Value& option, const Value& cost);
  void choose(int number);
  Value _panel;
  GridActions* _actions = nullptr;
};

}  // namespace qel
