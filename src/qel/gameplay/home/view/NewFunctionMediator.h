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
  /// Ignores taps in the first second, because they were meant for something else and the player has read nothing yet.
  void onTouchMaskLayer() override;
  void onBack() override { close(); }

 private:
  bool _isRead = false;
};

}  // namespace qel
