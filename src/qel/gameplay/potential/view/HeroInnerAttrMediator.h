#pragma once

#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/potential/api.h"

namespace qel {

class GrowthCostsWidget;
class StrengthWidget;

/// The page of a hero's inner attribute points that the player is opening. The button opens the next point, or turns to
/// the next page once all points of this one are open.
class HeroInnerAttrMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const OpenPotential& data);

 private:
  const Hero& hero() const;
  /// The first point of the page that isn't open, from 1; 0 when all are open.
  int firstClosedPoint() const;
  void refresh();
  void showPoint(int index);
  void onClickNext();

  std::string _heroId;
  // Whether a request is on its way. Until its answer comes, taps on the button do nothing.
  bool _isWaiting = false;
  StrengthWidget* _strength = nullptr;
  GrowthCostsWidget* _costs = nullptr;
};

}  // namespace qel
