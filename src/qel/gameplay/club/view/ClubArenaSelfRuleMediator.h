#pragma once

#include "qel/gameplay/club/view/ClubArenaRuleMediator.h"

namespace qel {

/// How the player's own score in the club arena is computed, and which rewards it brings.
class ClubArenaSelfRuleMediator : public ClubArenaRuleMediator {
 public:
  using ClubArenaRuleMediator::ClubArenaRuleMediator;
  void enterWithData();

 private:
  void fill(const protocol::club::ClubArenaScores& scores);
};

}  // namespace qel
