#pragma once

#include <map>
#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/soul/controller/TemplePlace.h"
#include "qel/gameplay/soul/view/SoulPopups.h"

namespace qel {

class HeroSoulTempleBagWidget;

/// Where souls are made of others: what is held before the lamp makes the shadow, darker with every piece.
class HeroSoulTempleMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void didFinishLaunching() override { notifyWaiting("enter_soul_bag_view"); }

 private:
  void showSoul();
  bool hasRaisedOne() const;
  void refresh();
  /// What was chosen may have been spent or put on since.
  void dropWhatIsGone();
  void showPlace(Node& slot, const TemplePlace& place);
  std::int64_t held(const TemplePlace& place) const;
  /// What can still go there: neither what lies in the other places nor what is worn.
  TempleUnits candidates(const TemplePlace& place) const;
  void onClickPlace(const TemplePlace& place);
  void onClickCompare();
  void runCompareAnim(std::function<void()> done);

  std::vector<TemplePlace> _places;
  // By place
  std::map<std::string, TempleUnits> _chosen;
  HeroSoulTempleBagWidget* _bag = nullptr;
};

}  // namespace qel
