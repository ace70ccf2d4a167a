#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/develop/HeritageSystem.h"
#include "qel/gameplay/develop/model/heritage/HeritageHallModel.h"
#include "qel/gameplay/heritage/api.h"

namespace qel {

/// Houses with faces, three to a page. An open one lets you in by the mouth, one that may be opened wears a ribbon, the
/// others are nailed shut.
class HeritageMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenHeritage& data);
  void didFinishLaunching() override { notifyWaiting("enter_heritageMain_view"); }
  void resumeWithData(const Payload&) override { refresh(); }

 private:
  /// The page that has something to do, as far as it may be seen.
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
