#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/controller/ClubTolvekSystem.h"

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

}  // namespace qel
