#pragma once

#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/ruxfight/api.h"

namespace qel {

/// Shows who has signed up, and until when others can.
class RuxFightApplyMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  std::string getBackdrop() const override { return {}; }
  void setupView();
  void refreshView() override;

 private:
  void showTime();
  RuxFightSystem& _system = get<RuxFightSystem>();
};

}  // namespace qel
