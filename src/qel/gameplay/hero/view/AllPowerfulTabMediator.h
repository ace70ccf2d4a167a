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

/// Changes universal Snippets: into those of one hero, or so many into a rarer one. Or keeps them from star-ups, which
/// take them when a hero's own run short.
class AllPowerfulTabMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const AllPowerful& data);

 private:
  /// What one unit takes and gives.
  std::pair<Amount, Amount> unit() const;
  void choose(int tab);
  void refresh();
  void sayWhatOneTakes();
  void onClickChange();
  void lock(bool keeps);

  std::string _heroId;
  bool _universal = false;
  CountSliderWidget* _count = nullptr;
  // What was chosen on each side, while the other one is looked at.
  std::map<bool, int> _kept;
};

}  // namespace qel
