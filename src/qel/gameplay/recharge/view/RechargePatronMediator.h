#pragma once

#include <cstdint>

#include "qel/base/BaseViewMediator.h"

namespace qel {

/// What each level as a patron gives.
class RechargePatronMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView();

 private:
  void showLevels();
  std::int64_t _shown = -1;  // the patronage that the list was made for
};

}  // namespace qel
