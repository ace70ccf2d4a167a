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
  // Somebody plays, and the computer doesn't do it for them.
  bool byHand;
  // The bar waits for its fighters, though scenes can be interrupted.
  bool takesTime = false;

  /// On the field, in cell order.
  const std::vector<Unit*>& fighters() const { return _fighters; }
  Unit* fighter(std::string_view id) const;
  int capacity() const { return _capacity; }
  int fieldRows() const;
  bool canAddMoreFighters(int count) const { return static_cast<int>(_fighters.size()) + count <= _capacity; }
  void addFighter(Unit& unit);
  void removeFighter(Unit& unit);
  bool isWipedOut() const { return _fighters.empty() && reviving == 0; }
  // Fallen ones that are about to come back.
  int reviving = 0;
  // Since its latest wave entered.
  int fallen = 0;

  // Waves
  const WaveData* comingWave() const {
    return _wave < static_cast<int>(_setup.waves.size()) ? &_setup.waves[_wave] : nullptr;
  }
  int waveNumber() const { return _wave; }
  void gotoNextWave() { ++_wave, fallen = 0; }
  int fightersInComingWaves() const;

  // Hero cards
  const std::vector<std::optional<HeroCard>>& heroCards() const { return _heroCards; }
  const HeroCard* heroCard(int place, std::string_view id) const;
  int unusedHeroCards() const;
  void fillHeroCards();
  void eraseHeroCard(std::string_view id);
  Outcome refreshHeroCards();
  void recordHeroCards();
  int refreshChances = 0;
  /// Milliseconds until the next one may be called.
  double spawnCooldown() const;
  void restartSpawnCooldown();

  // Energy, 1000 a point. It never leaves 0 to capacity.
  double energy() const { return _energy; }
  double baseEnergy() const { return _setup.energy.base; }
  double energyCapacity() const { return _setup.energy.capacity; }
  void setEnergy(double value);
  bool consumeEnergy(double amount);
  /// From skills, fallen fighters and rules; growth buffs act on it.
  void gainEnergy(double amount);
  void regainEnergy(double amount) { setEnergy(_energy + amount); }
  void recordEnergyStatus();
  void pauseEnergy(bool paused);
  bool isEnergyPaused() const { return _pauses > 0; }
  void growEnergy(int frames);
  // A second
  double energySpeed() const;
  AttributeNumber energySpeedRate{1};
  AttributeNumber energyGrowthRate{1};

  // Target
  Unit* target() const { return _target; }
  void setTarget(Unit* target);
  /// Whom it would take of itself: taunting enemies come first, by strength and then by cell; else the lowest cell of
  /// the front rank.
  Unit* nextTarget() const;

 private:
  BattleContext& _battle;
  const PlayerSetup& _setup;
  int _capacity;
  std::vector<Unit*> _fighters;
  int _wave = 0;
  std::vector<std::optional<HeroCard>> _heroCards;
  // Not shown yet
  std::vector<const UnitData*> _bench;
  double _nextSpawn = 0;
  double _energy = 0;
  int _pauses = 0;
  Unit* _target = nullptr;
};

}  // namespace qel
