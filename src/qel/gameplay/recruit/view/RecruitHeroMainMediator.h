#pragma once

#include "qel/base/QelAreaViewMediator.h"

namespace qel {

/// Recruiting. Its page with the pools that are always open fills it; pages of passing occasions stand beside it.
class RecruitHeroMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void resumeWithData(const Payload& result) override;
  std::string getBackdrop() const override { return ""; }
};

}  // namespace qel
