#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/hero/controller/CostumeOffer.h"

namespace qel {

class GrowthCostsWidget;

/// One piece of a hero's costume, and how to make it better. Arrows lead to the other pieces.
class HeroCostumeMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const HeroCostume& data);

 private:
  void turn(int step);
  void refresh();
  void showGains(const CostumeOffer& offer);
  void onClickUp();
  void onClickAll();
  void onRisen();
  const HeroEquip* equip() const;

  HeroCostume _data;
  GrowthCostsWidget* _costs = nullptr;
};

}  // namespace qel
