#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

#include "qel/base/BaseViewMediator.h"

namespace qel {

/// The page with four rivals of different difficulty. A tap on one offers to found a team, or to join one.
class TeamBattleDifficultyMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void enterWithData();

 private:
  void addRival(const std::string& rival);
  void animateRivals();
  void choose(std::size_t place);
  void showBubble(std::size_t place);
  void letRivalsSpeak(std::int64_t count);
  bool _hasChosen = false;
};

}  // namespace qel
