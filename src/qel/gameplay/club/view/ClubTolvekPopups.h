#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/controller/ClubTolvekSystem.h"
#include "qel/gameplay/club/view/ClubViews.h"

namespace qel {

/// Today's packs as strings of beads on Tolvek's cane: here they are opened again, and the day is finished.
class ClubTolvekRecordMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void refresh();
  void fill(Node& place, const TolvekPack& pack, bool best);
  ClubTolvekSystem& _system = get<ClubTolvekSystem>();
};

class ClubTolvekRuleMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
};

/// Whose beads are the finest today.
class ClubTolvekRankMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
};

}  // namespace qel
