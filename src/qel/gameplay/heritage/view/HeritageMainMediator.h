#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/develop/HeritageSystem.h"
#include "qel/gameplay/develop/model/heritage/HeritageHallModel.h"
#include "qel/gameplay/heritage/api.h"

namespace qel {

/// All mask halls, three to a page. A hall that can be unlocked now has a ribbon; a locked hall is nailed shut.
class HeritageMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenHeritage& data);
  void didFinishLaunching() override { notifyWaiting("enter_heritageMain_view"); }
  void resumeWithData(const Payload&) override { refresh(); }

 private:
  /// The page to begin with, of those that the player may see: one where there is something to do, else the first one
  /// with an unlocked hall.
  int firstPage() const;
  void refresh();
  void showHall(int place, const HeritageHallModel& hall);
  void onClickHall(int place);
  void turnPage(int step);
  void openTasks();

  std::vector<HeritagePage> _pages;
  // How many pages the player's level lets him see, and the shown one, from 1.
  int _pageCount = 1, _page = 1;
  // While a hall that was just unlocked is animated, the pages don't turn.
  bool _isAnimating = false;
};

}  // namespace qel
