#pragma once

#include "engine/Skin.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/controller/ClubTolvekSystem.h"

namespace qel {

/// The ranking of players by the gems that they have found in Tolvek's Trunk today.
class ClubTolvekRankMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void fill(Node& row, const ClubTolvekSystem::RankRecord& one, Surface on) const;
};

}  // namespace qel
