#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/ladder/controller/LadderMatchSystem.h"

namespace qel {

/// The base of the popups about the season. Links open them, too, so they may have to ask the server for the season
/// first.
class LadderSeasonPopup : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  virtual void showSeason(const LadderMatchSystem& system) = 0;
};

}  // namespace qel
