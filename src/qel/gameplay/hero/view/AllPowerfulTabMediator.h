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

/// Exchanges universal hero pieces: for those of one hero, or several for a rarer universal one. A check box keeps
/// star-ups from taking universal pieces when the hero's own run short.
class AllPowerfulTabMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const AllPowerful& data);

 private:
  /// What one exchange takes and gives.
  std::pair<Amount, Amount> unit() const;
  void choose(int tab);
  void refresh();
  void sayWhatOneTakes();
  void onClickChange();
  void lock(bool keeps);

  std::string _heroId;
  bool _universal = false;
  CountSliderWidget* _count = nullptr;
  // The count that was chosen on each tab, by `_universal`.
  std::map<bool, int> _kept;
};

}  // namespace qel
