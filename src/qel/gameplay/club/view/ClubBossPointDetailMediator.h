#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/controller/ClubBossSystem.h"
#include "qel/gameplay/club/view/ClubViews.h"

namespace qel {

/// The details of a club boss: his rewards, and who has dealt damage to him. Each of these players has a sandbag, which
/// is the larger the more damage he has dealt.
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
