#pragma once

#include <map>
#include <string>
#include <utility>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/hero/api.h"

namespace qel {

class CountSliderWidget;
class TabBtnWidget;

/// Exchanges universal hero pieces: one for a piece of a certain hero, or several for a rarer universal piece. A check
/// box keeps star-ups from spending universal pieces when the hero's own pieces aren't enough.
class AllPowerfulTabMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const AllPowerful& data);

 private:
  /// What a single exchange takes, and what it gives.
  std::pair<Amount, Amount> exchange() const;
  void choose(int tab);
  void refresh();
  void showExchangeRate();
  void onClickChange();
  void keepFromStarUps(bool keeps);

  std::string _heroId;
  // The shown tab: true for rarer universal pieces, false for those of the hero.
  bool _forUniversal = false;
  CountSliderWidget* _count = nullptr;
  // The count that was last chosen on each tab, by `_forUniversal`.
  std::map<bool, int> _chosenCounts;
};

}  // namespace qel
