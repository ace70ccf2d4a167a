#pragma once

#include "qel/battle/controller/DualPlayerLogic.h"

namespace qel {

/// The battle in turns. In a turn the player gets energy and has time for one combo. Then each of the player's fighters
/// that hasn't acted uses its regular attack. A round is one turn of each player.
class TurnBasedLogic : public DualPlayerLogic {
 public:
  using DualPlayerLogic::DualPlayerLogic;
  Outcome canOpen(const BattlePlayer& player) const override;
  Outcome input(const BattleInput& input) override;
  int round() const { return _round; }

 protected:
  void beginFight() override;
  void beginNextPhase() override;
  void update(int frames) override;
  bool isTimed() const override { return false; }
  double nextMoment() const override;

 private:
  enum class Step : std::uint8_t { Prepare, Strike };
  void enterTurn(BattlePlayer& player);
  void finishPreparation();
  void strikeNext();
  void leaveTurn();

  // The player who has the first turn of each round.
  BattlePlayer* _first = nullptr;
  // The player whose turn it is.
  BattlePlayer* _turn = nullptr;
  Step _step = Step::Prepare;
  int _round = 1;
  double _preparationEnd = 0;
};

}  // namespace qel
