#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// What gems are worth, and when the rewards are paid.
class ClubTolvekRuleMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
};

}  // namespace qel
