/*
 * Holds a fighter's state in battle and answers what it may do now. The constructor copies the
 * changing values out of UnitData, but keeps a reference to the data and the owner, so both must
 * outlive the fighter. Buffs reach the numbers by name through attribute(), and the checks for
 * acting return the first reason that applies.
 */
#include "qel/battle/core/Unit.h"

#include "common/Number.h"
#include "qel/battle/core/BattlePlayer.h"

namespace qel {

// Never below 1, so ratio() can't divide by zero. A maxHp of 1000 with a rate of 1.25 gives 1250.
double Health::maximum() const { return std::max(1.0, floorFixed(maxHp.value() * maxHpRate.value())); }

double Health::shield() const {
  double sum = 0;
  for (const Shield& shield : shields) sum += shield.value;
  return sum;
}

int Health::extraLives() const {
  int sum = 0;
  for (const Lives& some : lives) sum += some.left;
  return sum;
}

// Health of 0 or less in the data means that the fighter starts with full health.
Unit::Unit(const UnitData& data, BattlePlayer& owner)
    : BattleEntity(data.id, owner.side()),
      attributes(data.values),
      health(data.hp > 0 ? data.hp : data.hpMax, data.hpMax),
      rage(data.rp, std::max(0.0, data.rpMax), data.rageRate, data.rageRules),
      tags(data.tags),
      figureState(data.figureState),
      model(data.model),
      sect(data.sect),
      gender(data.gender),
      rarity(data.rarity),
      _data(data),
      _owner(owner) {
  // Health in the data may exceed the maximum: 1200 of 1000 starts as 1000.
  health.hp = std::min(health.hp, health.maximum());
  for (const auto& [name, value] : data.custom) _custom[name].setBase(value);
}

Unit::~Unit() = default;

void Unit::setCell(int cell) {
  // Cell 0 takes the fighter off the field, but the last real cell stays known, so that position()
  // still has an answer.
  if (cell) _lastCell = cell;
  _cell = cell;
}

AttributeNumber* Unit::attribute(std::string_view name) {
  if (name.empty()) return nullptr;
  if (name.front() == '$') {
    const auto found = _custom.find(name);
    // An unknown name gets an entry at once. Entries of a std::map don't move, so the pointer
    // stays good when others are added.
    return found != _custom.end() ? &found->second : &_custom[std::string(name)];
  }
  if (name == "maxHp") return &health.maxHp;
  if (name == "maxHpRate") return &health.maxHpRate;
  if (name == "rageRate") return &rage.growthRate;
  if (name == "taunt") return &taunt;
  return attributes.find(name);
}

double Unit::custom(std::string_view name) const {
  // Only looks, unlike attribute(), so reading a name that was never set creates no entry.
  const auto found = _custom.find(name);
  return found == _custom.end() ? 0 : found->second.value();
}

Outcome Unit::canAct() const {
  if (!isAlive()) return refused("ActorIsDying");
  if (hasStatus(Status::Dazed)) return refused("ActorIsDazed");
  if (hasStatus(Status::Frozen)) return refused("ActorIsFrozen");
  // Comes last, so a busy fighter that is also dazed or frozen is refused for that status.
  if (acting) return refused("ActorIsBusy");
  return kDone;
}

Outcome Unit::canFireUniqueSkill() const {
  if (!skill(SkillKind::Unique)) return refused("NoUniqueSkill");
  if (!rage.isFull()) return refused("RageNotEnough");
  // Silence stops the unique skill only; canAct() doesn't ask for it.
  if (hasStatus(Status::Silent)) return refused("ActorIsSilent");
  return canAct();
}

const SkillData* Unit::skill(SkillKind kind) const {
  // When several skills are of the same kind, the first one in the data counts.
  for (const SkillData& skill : _data.skills)
    if (skill.kind == kind) return &skill;
  return nullptr;
}

record::UnitInfo Unit::information() const {
  record::UnitInfo info;
  info.id = id();
  info.proto = _data.proto;
  info.model = model;
  info.owner = _owner.id();
  info.trait = _data.trait;
  info.name = _data.name;
  // Off the field `pos` still tells the last place, while `cell` is 0.
  info.pos = position();
  info.cell = _cell;
  info.hp = health.hp;
  info.hpMax = health.maximum();
  info.rp = rage.points();
  info.rpMax = rage.maximum();
  info.level = _data.level;
  info.star = _data.star;
  info.quality = _data.quality;
  info.tags = tags.all();
  info.hasUniqueSkill = skill(SkillKind::Unique) != nullptr;
  info.breakEnergy = _data.breakEnergy;
  return info;
}

}  // namespace qel
