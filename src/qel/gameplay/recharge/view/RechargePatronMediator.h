#pragma once

#include <cstdint>

#include "qel/base/BaseViewMediator.h"

namespace qel {

/// The page with what each VIP level gives.
class RechargePatronMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView();

 private:
  void showLevels();
  // The VIP experience for which the list was filled.
  std::int64_t _shown = -1;
};

}  // namespace qel
