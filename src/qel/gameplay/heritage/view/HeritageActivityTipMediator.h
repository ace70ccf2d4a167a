#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/heritage/view/HeritagePopups.h"

namespace qel {

/// The tasks of the halls' activity, with their progress and the time left.
class HeritageActivityTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const HeritageTasks& data);

 private:
  void showTask(Node& row, const HeritageTask& task);
  void showTime(Node& row, const HeritageTask& task);
};

}  // namespace qel
