#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/develop/HeroSoulSystem.h"
#include "qel/gameplay/develop/model/soul/HeroSoulItem.h"
#include "qel/gameplay/soul/controller/SoulOffer.h"

namespace qel {

class GrowthCostsWidget;
class StrengthWidget;

/// One soul in detail, with the heroes who wear it. It can be raised, put on, taken off and set back to level 1.
class HeroSoulUpTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OpenSoul& data);
  void didFinishEnterTransition() override;

 private:
  const HeroSoulItem* soul() const { return get<HeroSoulSystem>().getSoulById(_data.soulId); }
  void refresh();
  void showWearers();
  void showEffects();
  void showLimits();
  void showStrength();
  void showRecipe();
  void onClickUp();
  void onClickPut();
  void takeOff(const std::string& heroId);
  /// The slot in which a hero wears the soul, or "".
  std::string slotOf(const std::string& heroId) const;

  OpenSoul _data;
  SoulOffer _offer;
  GrowthCostsWidget* _costs = nullptr;
  StrengthWidget* _strength = nullptr;
};

}  // namespace qel
