#pragma once

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

/// Whose beads are the finest today.
class ClubTolvekRankMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
