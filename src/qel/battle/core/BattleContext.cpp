/*
 * Assembles one battle and owns its fighters. The constructor hands the context itself to the
 * players and systems, so they reach each other through it. Fighters are only added to `_units`
 * and not taken out, so references to them hold, and findUnit() finds them, after they have left
 * the field.
 */
#include "qel/battle/core/BattleContext.h"

#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/BattleSkillSystem.h"
#include "qel/battle/core/BuffSystem.h"
#include "qel/battle/core/FormationSystem.h"
#include "qel/battle/core/HealthSystem.h"
#include "qel/battle/core/RageSystem.h"
#include "qel/battle/core/Unit.h"

namespace qel {

// Members are built in the order of their declaration. `field` has to come before the players,
// because their constructor reads its capacity.
BattleContext::BattleContext(const BattleSetup& setup, std::int64_t seed, BattleRecorder& recorder)
    : setup(setup),
      recorder(recorder),
      random(seed),
      field(setup.fieldCapacity == kBFCapacity9 ? kBFCapacity9 : kBFCapacity6),
      _players{std::make_unique<BattlePlayer>(*this, setup.playerA, kBattleSideA),
               std::make_unique<BattlePlayer>(*this, setup.playerB, kBattleSideB)},
      _buffs(std::make_unique<BuffSystem>(*this)),
      _health(std::make_unique<HealthSystem>(*this)),
      _rage(std::make_unique<RageSystem>(*this)),
      _formation(std::make_unique<FormationSystem>(*this)),
      _skills(makeSkillSystem(*this)) {}

// Defined here because the header only declares the systems, and unique_ptr needs their complete
// types to delete them.
BattleContext::~BattleContext() = default;

std::vector<Unit*> BattleContext::livingUnits(int side) const {
  std::vector<Unit*> units = field.units(side);
  std::erase_if(units, [](const Unit* unit) { return !unit->isAlive(); });
  return units;
}

Unit* BattleContext::findUnit(std::string_view id) const {
  for (const auto& unit : _units)
    if (unit->id() == id) return unit.get();
  return nullptr;
}

Unit& BattleContext::createUnit(const UnitData& data, BattlePlayer& owner) {
  _rageGrowsBySecond |= data.rageRules.contains("second");
  return *_units.emplace_back(std::make_unique<Unit>(data, owner));
}

}  // namespace qel
