#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/controller/ClubBossSystem.h"
#include "qel/gameplay/club/view/ClubViews.h"

namespace qel {

/// Below the stage: everybody has hung a sandbag on the lift, as heavy as the damage; beside it what lies ready.
class ClubBossPointDetailMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ClubBossPointDetail& data);

 private:
  bool isOver() const;
  void refresh();
  void showBags();
  ClubBossSystem& _system = get<ClubBossSystem>();
  ClubBossPointDetail _data;
};

}  // namespace qel
