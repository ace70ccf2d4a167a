#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/home/api.h"

namespace qel {

/// Celebrates a function that has just opened. A tap beside it closes it after a moment.
class NewFunctionMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const NewFunction& data);
  void onRemove() override { notifyWaiting("exit_newsystem_view"); }
  /// Who tapped on something else has not read it yet.
  void onTouchMaskLayer() override;
  void onBack() override { close(); }

 private:
  bool _isRead = false;
};

}  // namespace qel
