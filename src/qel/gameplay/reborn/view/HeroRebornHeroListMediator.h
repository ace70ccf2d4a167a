#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/reborn/api.h"

namespace qel {

/// All heroes of the company, those on the stage first, then by strength.
class HeroRebornHeroListMediator : public AnsweringPopup<HeroChosen> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const ChooseHero& data);
};

}  // namespace qel
