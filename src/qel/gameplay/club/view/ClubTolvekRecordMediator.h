#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/controller/ClubTolvekSystem.h"

namespace qel {

/// Today's packs from Tolvek's Trunk, each as a string of gems. Here the player opens packs again, and finishes the
/// day.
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
