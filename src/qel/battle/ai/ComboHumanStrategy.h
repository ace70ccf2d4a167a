#pragma once

#include "qel/battle/ai/GenericStrategy.h"

namespace qel {

/// Plays like somebody who knows the combo recipes. By chance it plans a whole combo: cards whose costs complete the
/// most expensive recipe that it can pay for.
class ComboHumanStrategy : public GenericStrategy {
 public:
  using GenericStrategy::GenericStrategy;

 protected:
  Choice choose() override;
  void beforeBeginning() override { _plan.reset(); }

 private:
  std::vector<Choice> makePlan();
  bool isStillPlayable(const Choice& choice) const;

  // The planned cards that are still to be played. No value until the first card of a combo is chosen.
  std::optional<std::vector<Choice>> _plan;
  // The ids of the planned cards, because a window may have another card by now.
  std::vector<std::string> _cards;
};

}  // namespace qel
