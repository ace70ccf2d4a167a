#pragma once

#include <vector>

#include "qel/battle/core/BattleEntity.h"
#include "qel/battle/core/BattleSetup.h"

namespace qel {

/// One of the two sides' players: its fighters, waves, hero cards, energy and target.
class BattlePlayer : public BattleEntity {
 public:
  struct HeroCard {
    std::string id;
    const UnitData* fighter;
  };

  BattlePlayer(BattleContext& battle, const PlayerSetup& setup, int side);
  BattlePlayer* asPlayer() override { return this; }
  const PlayerSetup& setup() const { return _setup; }
  // True while a person plays this side, false for computer players and during auto play.
  bool byHand;
  // For a person who has asked for time (kTakeTime): the combo bar stays open while skills run, also in battles where
  // combos can be interrupted.
  bool takesTime = false;

  /// The fighters on the field, in cell order.
  const std::vector<Unit*>& fighters() const { return _fighters; }
  Unit* fighter(std::string_view id) const;
  int capacity() const { return _capacity; }
  int fieldRows() const;
  bool canAddMoreFighters(int count) const { return static_cast<int>(_fighters.size()) + count <= _capacity; }
  void addFighter(Unit& unit);
  void removeFighter(Unit& unit);
  bool isWipedOut() const { return _fighters.empty() && reviving == 0; }
  // Number of fallen fighters that are about to revive.
  int reviving = 0;
  // Number of fighters that have fallen since the latest wave entered.
  int fallen = 0;

  // --- waves
  const WaveData* comingWave() const {
    return _wave < static_cast<int>(_setup.waves.size()) ? &_setup.waves[_wave] : nullptr;
  }
  int waveNumber() const { return _wave; }
  void gotoNextWave() { ++_wave, fallen = 0; }
  int fightersInComingWaves() const;

  // --- hero cards
  const std::vector<std::optional<HeroCard>>& heroCards() const { return _heroCards; }
  /// The card at that place, counted from 1, if it has that id; else null.
  const HeroCard* heroCard(int place, std::string_view id) const;
  int unusedHeroCards() const;
  void fillHeroCards();
  void eraseHeroCard(std::string_view id);
  Outcome refreshHeroCards();
  void recordHeroCards();
  int refreshChances = 0;
  /// Milliseconds until the next hero card may be played.
  double spawnCooldown() const;
  void restartSpawnCooldown();

  // --- energy: 1000 make a point, and the value stays between 0 and the capacity
  double energy() const { return _energy; }
  double baseEnergy() const { return _setup.energy.base; }
  double energyCapacity() const { return _setup.energy.capacity; }
  void setEnergy(double value);
  bool consumeEnergy(double amount);
  /// Adds energy that skills, fallen fighters and rules give. Growth buffs change the amount.
  void gainEnergy(double amount);
  /// Adds exactly this amount: a price that is given back, or the energy of a new turn.
  void regainEnergy(double amount) { setEnergy(_energy + amount); }
  void recordEnergyStatus();
  void pauseEnergy(bool paused);
  bool isEnergyPaused() const { return _pauses > 0; }
  void growEnergy(int frames);
  // Growth per second; 0 while energy is paused.
  double energySpeed() const;
  AttributeNumber energySpeedRate{1};
  AttributeNumber energyGrowthRate{1};

  // --- target
  Unit* target() const { return _target; }
  /// `isChosen`: a person has aimed at this enemy, so Auto keeps it until it falls.
  void setTarget(Unit* target, bool isChosen = false);
  bool isTargetChosen() const { return _isTargetChosen; }
  /// The target when the player hasn't chosen one: the enemy with the strongest taunt, else the first living one in
  /// cell order. Null when no enemy lives.
  Unit* nextTarget() const;

 private:
  BattleContext& _battle;
  const PlayerSetup& _setup;
  int _capacity;
  std::vector<Unit*> _fighters;
  int _wave = 0;
  std::vector<std::optional<HeroCard>> _heroCards;
  // Heroes that no card shows yet.
  std::vector<const UnitData*> _bench;
  double _nextSpawn = 0;
  double _energy = 0;
  int _pauses = 0;
  Unit* _target = nullptr;
  bool _isTargetChosen = false;
};

}  // namespace qel
