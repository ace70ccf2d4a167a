#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// How beads count, and when their goods are paid.
class ClubTolvekRuleMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
};

}  // namespace qel
