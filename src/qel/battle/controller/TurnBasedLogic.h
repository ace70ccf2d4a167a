#pragma once

#include "qel/battle/controller/DualPlayerLogic.h"

namespace qel {

/// The battle in turns. A turn brings energy, then time for one combo; then the player's fighters that have not acted
/// strike once each. A round is a turn of both.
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
  BattlePlayer* _turn = nullptr;
  Step _step = Step::Prepare;
  int _round = 1;
  double _preparationEnd = 0;
};

}  // namespace qel
