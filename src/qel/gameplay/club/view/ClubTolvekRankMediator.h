#pragma once

#include "engine/Skin.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/controller/ClubTolvekSystem.h"

namespace qel {

/// The ranking of today's gems.
class ClubTolvekRankMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void fill(Node& row, const ClubTolvekSystem::RankRecord& one, Surface on) const;
};

}  // namespace qel
