#pragma once

#include "qel/gameplay/ladder/view/LadderStepMediator.h"

namespace qel {

/// Shows both teams, hero by hero, and the place of the fight.
class LadderLoadingMediator : public LadderStepMediator {
 public:
  using LadderStepMediator::LadderStepMediator;
  void enterWithData();

 private:
  void showTeam(Node& row, const std::vector<std::string>& heroes, float from);
};

}  // namespace qel
