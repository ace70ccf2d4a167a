#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/recruit/api.h"

namespace qel {

/// The chances of a pool, read from the same rows that the server draws from.
class RecruitPublicityMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const DrawRates& data);

 private:
  void showPool(const std::string& poolId);
};

}  // namespace qel
