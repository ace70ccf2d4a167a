#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/controller/ClubBossSystem.h"
#include "qel/gameplay/club/view/ClubViews.h"

namespace qel {

/// The details of one club boss: who has hit him, as sandbags that are the larger the more damage they stand for, and
/// his rewards.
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
