#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/home/api.h"

namespace qel {

/// Celebrates a function that has just opened. A tap anywhere closes it.
class NewFunctionMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const NewFunction& data);
  void onRemove() override { notifyWaiting("exit_newsystem_view"); }
};

}  // namespace qel
