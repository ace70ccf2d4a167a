#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/myth/controller/MythSystem.h"
#include "qel/gameplay/myth/view/MythViews.h"

namespace qel {

class ProgressBarWidget;
class TabController;

/// All achievements, each drawn as a moth, and the rewards for them. Tab 1 is for all maps together; then the maps
/// follow in the order in which the player first entered them.
class MythAchieveMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const MythAchieve& data);

 private:
  const MythAchieveMent& all() const { return _game.getMythAchieveMent(); }
  /// The map of the open tab; null for all maps.
  const MythMapDp* map() const {
    return _tab == 1 ? nullptr : all().getMapList()[static_cast<std::size_t>(_tab) - 2].get();
  }
  void showTab(int tab);
  void refresh();
  void showMaps();
  void fillTask(Node& cell, const MythDpTask& task);
  void choose(int place);
  void showProgress();
  /// "37%", rounded down.
  std::string rateText(double score, double total) const;
  void openRewards();

  MythGame& _game = get<MythSystem>().getMythGame();
  TabController* _tabs = nullptr;
  ProgressBarWidget* _rewardBar = nullptr;
  int _tab = 1, _chosen = 1;
};

}  // namespace qel
