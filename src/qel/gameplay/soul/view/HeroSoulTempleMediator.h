#pragma once

#include <map>
#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/soul/controller/TemplePlace.h"
#include "qel/gameplay/soul/view/SoulPopups.h"

namespace qel {

class HeroSoulTempleBagWidget;

/// The soul temple, where souls are made of other souls and of items. The new soul's shadow gets darker with every
/// place of the recipe that is filled.
class HeroSoulTempleMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void didFinishLaunching() override { notifyWaiting("enter_soul_bag_view"); }

 private:
  void showSoul();
  bool hasRaisedOne() const;
  void refresh();
  /// Drops chosen souls and pieces that were spent or put on meanwhile.
  void deselectMissing();
  void showPlace(Node& slot, const TemplePlace& place);
  std::int64_t held(const TemplePlace& place) const;
  /// What can still go to this place: neither what was chosen for the others nor souls that heroes wear.
  TempleUnits candidates(const TemplePlace& place) const;
  void onClickPlace(const TemplePlace& place);
  void onClickCompare();
  void runCompareAnim(std::function<void()> done);

  std::vector<TemplePlace> _places;
  // The chosen souls and pieces, by TemplePlace::key.
  std::map<std::string, TempleUnits> _chosen;
  HeroSoulTempleBagWidget* _bag = nullptr;
};

}  // namespace qel
