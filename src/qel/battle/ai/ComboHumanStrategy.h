#pragma once

#include "qel/battle/ai/GenericStrategy.h"

namespace qel {

/// Plays like somebody who knows the recipes: now and then it plans cards whose costs complete the most expensive
/// recipe that it can pay for, and plays them one by one.
class ComboHumanStrategy : public GenericStrategy {
 public:
  using GenericStrategy::GenericStrategy;

 protected:
  Choice choose() override;
  void beforeBeginning() override { _plan.reset(); }

 private:
  std::vector<Choice> makePlan();
  bool isStillPlayable(const Choice& choice) const;

  // The cards that are still to be played. None until the first choice after idle().
  std::optional<std::vector<Choice>> _plan;
  // The ids of the planned cards, because a window may have another card by now.
  std::vector<std::string> _cards;
};

}  // namespace qel
