#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/myth/controller/MythSystem.h"
#include "qel/gameplay/myth/view/MythViews.h"

namespace qel {

class ProgressBarWidget;
class TabController;

/// What the player has found out, each thing a moth on a sheet. All finds together open prizes, and so do those of each
/// map: tab 1 is all maps, then they follow in the order in which the player came there.
class MythAchieveMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const MythAchieve& data);

 private:
  const MythAchieveMent& all() const { return _game.getMythAchieveMent(); }
  /// Of the open tab; null for all maps.
  const MythMapDp* map() const {
    return _tab == 1 ? nullptr : all().getMapList()[static_cast<std::size_t>(_tab) - 2].get();
  }
  void showTab(int tab);
  void refresh();
  void showMaps();
  void fillTask(Node& cell, const MythDpTask& task);
  void choose(int place);
  void showTrack();
  /// "37%", in whole ones.
  std::string rateText(double score, double total) const;
  void openPrizes();

  MythGame& _game = get<MythSystem>().getMythGame();
  TabController* _tabs = nullptr;
  ProgressBarWidget* _track = nullptr;
  int _tab = 1, _chosen = 1;
};

}  // namespace qel
