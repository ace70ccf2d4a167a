#pragma once

#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/potential/api.h"

namespace qel {

class GrowthCostsWidget;
class StrengthWidget;

/// A page of a hero's inner attribute points. The button opens the next point, or the next page once all are open.
class HeroInnerAttrMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OpenPotential& data);

 private:
  const Hero& hero() const;
  /// 0 when all points of the page are open.
  int nextPoint() const;
  void refresh();
  void showPoint(int index);
  void onClickFind();

  std::string _heroId;
  bool _finding = false;
  StrengthWidget* _strength = nullptr;
  GrowthCostsWidget* _costs = nullptr;
};

}  // namespace qel
