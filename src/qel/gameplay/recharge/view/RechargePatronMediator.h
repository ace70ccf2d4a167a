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
  // The patronage that the list was made for.
  std::int64_t _shown = -1;
};

}  // namespace qel
