#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/campwar/controller/CampWarSystem.h"
#include "qel/gameplay/campwar/view/CampWarViews.h"

namespace qel {

/// The whole hall as a board of small squares, for whoever writes a letter and wants to point at a seat.
class CampMiniMapMediator : public AnsweringPopup<PickedSeat> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData();

 private:
  void addCell(int place, int shownAt);

  const CampWarGame& _game = get<CampWarSystem>().getCurrentCampWarGame();
};

}  // namespace qel
