#pragma once

#include "qel/gameplay/ladder/view/LadderStepMediator.h"

namespace qel {

/// One poster for both. Each sends heroes home and chooses others, at the same moment and face down.
class LadderBanpickMediator : public LadderStepMediator {
 public:
  using LadderStepMediator::LadderStepMediator;
  void enterWithData();

 private:
  void askTime();
  void build();
  void refresh();
  std::string whyNot(const std::string& hero) const;
  void showPicks(Node& hooks, const std::vector<std::string>& picks);
  void showRoles();
  int _step = -1;
  // For whom, while the server has not said so yet.
  std::vector<std::string> _asked;
};

}  // namespace qel
