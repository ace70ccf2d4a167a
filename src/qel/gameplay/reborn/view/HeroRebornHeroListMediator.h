#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/reborn/api.h"

namespace qel {

/// All heroes that the player owns: those of the main team first, then by combat.
class HeroRebornHeroListMediator : public AnsweringPopup<HeroChosen> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const ChooseHero& data);
};

}  // namespace qel
