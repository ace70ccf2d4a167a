#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/develop/HeritageSystem.h"
#include "qel/gameplay/develop/model/heritage/HeritageHallModel.h"
#include "qel/gameplay/heritage/api.h"

namespace qel {

/// All mask halls as houses, three to a page. One that can be unlocked now has a ribbon, a locked one is nailed shut.
class HeritageMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenHeritage& data);
  void didFinishLaunching() override { notifyWaiting("enter_heritageMain_view"); }
  void resumeWithData(const Payload&) override { refresh(); }

 private:
  /// The first page with something to do, among those that the player may see.
  int firstPage() const;
  void refresh();
  void showHall(int place, const HeritageHallModel& hall);
  void onClickHall(int place);
  void turnPage(int step);
  void openTasks();

  std::vector<HeritagePage> _pages;
  int _count = 1, _page = 1;
  bool _unlocking = false;
};

}  // namespace qel
