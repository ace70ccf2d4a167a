#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/heritage/view/HeritagePopups.h"

namespace qel {

/// What the halls ask the company to do, how far it has got, and how long it may take.
class HeritageActivityTipMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const HeritageTasks& data);

 private:
  void showTask(Node& row, const HeritageTask& task);
  void showTime(Node& row, const HeritageTask& task);
};

}  // namespace qel
