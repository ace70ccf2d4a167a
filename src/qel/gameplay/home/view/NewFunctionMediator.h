#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/home/api.h"

namespace qel {

/// Announces a function that has just been unlocked.
class NewFunctionMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const NewFunction& data);
  void onRemove() override { notifyWaiting("exit_newsystem_view"); }
  /// A tap beside the popup closes it, but not in its first second, because such a tap was meant for something else.
  void onTouchMaskLayer() override;
  void onBack() override { close(); }

 private:
  bool _isRead = false;
};

}  // namespace qel
