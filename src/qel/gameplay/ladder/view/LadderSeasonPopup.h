#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/ladder/controller/LadderMatchSystem.h"

namespace qel {

/// A popup about the season. Links open it, too, so it may have to ask the server first.
class LadderSeasonPopup : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  virtual void showSeason(const LadderMatchSystem& system) = 0;
};

}  // namespace qel
