#pragma once

#include "qel/battle/ai/GenericStrategy.h"

namespace qel {

/// Plays like somebody who knows the recipes: now and then it plans cards whose costs fire the dearest recipe that it
/// can pay for, and plays them one by one.
class ComboHumanStrategy : public GenericStrategy {
 public:
  using GenericStrategy::GenericStrategy;

 protected:
  Choice choose() override;
  void idle() override { _plan.reset(); }

 private:
  std::vector<Choice> makePlan();
  bool isStillPlayable(const Choice& choice) const;

  // None until the first choice after an idle moment.
  std::optional<std::vector<Choice>> _plan;
  // Their ids: a window may have been dealt anew.
  std::vector<std::string> _cards;
};

}  // namespace qel
