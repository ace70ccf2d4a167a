#pragma once

#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/controller/ClubBossSystem.h"

namespace qel {

/// All rewards of club bosses that the player can take.
class ClubBossGetRewardMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void refresh();
  ClubBossSystem& _system = get<ClubBossSystem>();
  std::vector<ClubBossReward> _rewards;
};

}  // namespace qel
