#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/campwar/controller/CampWarSystem.h"
#include "qel/gameplay/campwar/view/CampWarViews.h"

namespace qel {

/// The whole hall as a board of small squares, on which the player picks the seat that his letter names.
class CampMiniMapMediator : public AnsweringPopup<PickedSeat> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData();

 private:
  void addCell(int place, int shownAt);

  const CampWarGame& _game = get<CampWarSystem>().getCurrentCampWarGame();
};

}  // namespace qel
