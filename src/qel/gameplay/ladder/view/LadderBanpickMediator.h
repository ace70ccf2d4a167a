#pragma once

#include "qel/gameplay/ladder/view/LadderStepMediator.h"

namespace qel {

/// Both players ban heroes and choose others from one list, at the same moment and without seeing the other's choice.
class LadderBanpickMediator : public LadderStepMediator {
 public:
  using LadderStepMediator::LadderStepMediator;
  void enterWithData();

 private:
  void askTime();
  void build();
  void refresh();
  std::string whyNot(const std::string& hero) const;
  void showPicks(Node& places, const std::vector<std::string>& picks);
  void showRoles();
  int _step = -1;
  // Heroes that the player has chosen, but that the server has not confirmed yet.
  std::vector<std::string> _asked;
};

}  // namespace qel
