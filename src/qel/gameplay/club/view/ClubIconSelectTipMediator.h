#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/view/ClubViews.h"

namespace qel {

/// All icons that a club can have; a tap chooses one.
class ClubIconSelectTipMediator : public AnsweringPopup<ChosenClubIcon> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData();
};

}  // namespace qel
