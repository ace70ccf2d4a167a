#pragma once

#include <deque>
#include <memory>
#include <optional>

#include "common/Random.h"
#include "qel/battle/core/BattleEntity.h"
#include "qel/battle/core/BattleField.h"
#include "qel/battle/core/BattleSetup.h"
#include "qel/battle/core/BattleTimers.h"
#include "qel/battle/core/EventCenter.h"

namespace qel {

class BuffSystem;
class DualPlayerLogic;
class FormationSystem;
class HealthSystem;
class RageSystem;
class BattleSkillSystem;

/// Holds all parts of one battle, which find each other here.
class BattleContext {
 public:
  BattleContext(const BattleSetup& setup, std::int64_t seed, BattleRecorder& recorder);
  ~BattleContext();

  const BattleSetup& setup;
  BattleRecorder& recorder;
  // Only the battle's rules draw from this generator. Computer players have generators of their own.
  Random random;
  BattleTimers timers;
  EventCenter events;
  BattleField field;

  /// Milliseconds since the battle was set up.
  double time() const { return timers.now(); }
  /// Milliseconds since the fight began ("GoFighting"), from which skills and time limits count; 0 before.
  double fightTime() const { return _fightStart ? time() - *_fightStart : 0; }
  bool isFighting() const { return _fightStart.has_value(); }
  void startFight() { _fightStart = time(); }

  BattlePlayer& player(int side) const { return *_players[side == kBattleSideA ? 0 : 1]; }
  BattlePlayer& rival(const BattleEntity& entity) const { return player(opposeBattleSide(entity.side())); }
  std::array<BattlePlayer*, 2> players() const { return {_players[0].get(), _players[1].get()}; }
  /// Fighters that stand on the field and live, in cell order.
  std::vector<Unit*> livingUnits(int side) const;
  Unit* findUnit(std::string_view id) const;

  BuffSystem& buffs() const { return *_buffs; }
  HealthSystem& health() const { return *_health; }
  RageSystem& rage() const { return *_rage; }
  FormationSystem& formation() const { return *_formation; }
  BattleSkillSystem& skills() const { return *_skills; }
  DualPlayerLogic& logic() const { return *_logic; }
  void setLogic(DualPlayerLogic& logic) { _logic = &logic; }

  RunId newRunId() { return ++_lastRunId; }

  template <class E>
  void record(BattleEntity& entity, E&& event) {
    if (!entity.timeline) entity.timeline = &recorder.newTimeline(entity.id(), "");
    recorder.record(*entity.timeline, std::forward<E>(event));
  }

  /// The new fighter refers to `data`, so `data` has to be part of the setup or come from keep().
  Unit& createUnit(const UnitData& data, BattlePlayer& owner);
  /// Keeps the data of a fighter that isn't in the setup until the battle ends.
  const UnitData& keep(UnitData data) { return _keptData.emplace_back(std::move(data)); }
  /// True once a fighter has entered whose rage grows every second. Few fighters have that rule.
  bool rageGrowsBySecond() const { return _rageGrowsBySecond; }
  /// Every fighter that was ever on the field, in order of arrival.
  const std::deque<std::unique_ptr<Unit>>& allUnits() const { return _units; }

 private:
  // The data that keep() was given: fighters that guided battles add.
  std::deque<UnitData> _keptData;
  std::deque<std::unique_ptr<Unit>> _units;
  std::array<std::unique_ptr<BattlePlayer>, 2> _players;
  std::unique_ptr<BuffSystem> _buffs;
  std::unique_ptr<HealthSystem> _health;
  std::unique_ptr<RageSystem> _rage;
  std::unique_ptr<FormationSystem> _formation;
  std::unique_ptr<BattleSkillSystem> _skills;
  DualPlayerLogic* _logic = nullptr;
  bool _rageGrowsBySecond = false;
  RunId _lastRunId = 0;
  std::optional<double> _fightStart;
};

}  // namespace qel
