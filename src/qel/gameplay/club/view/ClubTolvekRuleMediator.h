#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// The rules of Tolvek's Trunk: what gems are worth, and when the player gets the rewards.
class ClubTolvekRuleMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
};

}  // namespace qel
