#pragma once

#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/myth/controller/MythSystem.h"

namespace qel {

/// Something to choose from lies on a sheet, and comes when that hangs.
class MythSheetMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void didFinishEnterTransition() override { dispatch(EVT_MYTH_POP_ANIM_END); }

 protected:
  void showAfterSheet(std::string path);
  /// Null once it has gone.
  const GridElement* elementAt(GridPos pos) const;
  /// Not enough Prisms: a question that leads to where there are more.
  void askForDiamonds();
};

}  // namespace qel
