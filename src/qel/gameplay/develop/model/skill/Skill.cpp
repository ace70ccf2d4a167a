/*
 * Combines what a hero's configuration says about a slot with the synced level and lock. Names,
 * texts and the row come from the prototype of the skill that is in the slot at the moment, looked
 * up anew on each call. Star skills go another way: their level and lock follow from the hero's
 * stars, and the synced values play no part.
 */
#include "qel/gameplay/develop/model/skill/Skill.h"

#include "common/Fields.h"
#include "common/Steps.h"
#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroPrototype.h"
#include "qel/gameplay/develop/model/potential/HeroPotential.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/gameplay/develop/model/skill/SkillSlots.h"

namespace qel {

Skill::Skill(World& world, const Hero& owner, std::string slotId, std::string kind, std::string skillId)
    : _world(world), _owner(owner), _slotId(std::move(slotId)), _kind(std::move(kind)), _skillId(std::move(skillId)) {
  // A slot without a star requirement is open from the start.
  _opensByStar = owner.getHeroPrototype().getStarByslotSkillId(_slotId).has_value();
  if (!_opensByStar) _data.lock = SkillLockState::kUnLock;
}

std::string Skill::getSkillId() const { return _owner.skillInPlaceOf(_skillId); }
const SkillPrototype& Skill::getSkillPrototype() const {
  return _world.get<PrototypeFactory>().getSkillPrototype(getSkillId());
}
RowOf<"Skill"> Skill::getConfig() const { return getSkillPrototype().getConfig(); }
std::string Skill::getName() const { return getSkillPrototype().getName(); }
std::string Skill::getType() const { return getSkillPrototype().getType(); }
int Skill::getQuality() const { return getConfig()["Quality"].asInt(1); }

int Skill::getLevel() const {
  // getLock() may be called here because getLockState() calls getLevel() for star skills alone;
  // otherwise the two would call each other without end.
  if (_kind != SkillSlotType::kStarSkill) return getLock() ? 0 : _data.level;
  int level = 0;
  const auto row = _world.config().row<"HeroStarSkill">(_owner.getConfig()["StarSkill"].text());
  // With steps at 1, 3 and 5 stars, a hero with 4 stars has level 2.
  for (const Value& step : row["Upgrade"].items())
    if (_owner.getStar() >= step["star"].integer()) ++level;
  return level;
}

SkillLockState Skill::getLockState() const {
  if (_kind == SkillSlotType::kStarSkill) return getLevel() > 0 ? SkillLockState::kUnLock : SkillLockState::kLock;
  if (_data.lock == SkillLockState::kUnLock || !_opensByStar) return SkillLockState::kUnLock;
  // There is a value here, since _opensByStar was set from the same lookup.
  const int star = *_owner.getHeroPrototype().getStarByslotSkillId(_slotId);
  return _owner.getStar() >= star ? SkillLockState::kCanUnLock : SkillLockState::kLock;
}

std::string Skill::getDesc(int level) const { return getSkillPrototype().getDesc(level < 0 ? getLevel() : level); }
std::vector<std::string> Skill::getBattleEffectsDesc() const {
  return getSkillPrototype().getBattleEffectsDesc(getLevel());
}

std::string Skill::getPotentialDesc() const {
  const std::vector<std::string> cards = SkillSlots(_world.config()).ofKind(SkillSlotType::kSkill);
  for (const auto& potential : _owner.getPotentialList()) {
    // PotentialBreakType begins with a kind for each card, in the order of the cards' slots.
    const auto card = static_cast<std::size_t>(potential->getBreakType()) - 1;
    // A break type of 0 wraps round to a huge index and fails the bounds check; type 2 means the
    // second card.
    if (card >= cards.size() || cards[card] != _slotId) continue;
    // The first potential for this slot decides, even if a later one is active.
    if (potential->getSkillStatus() != PotentialSkillStatus::kSkillActive) return {};
    std::string desc = getDesc();
    const SkillPrototype& gain = _world.get<PrototypeFactory>().getSkillPrototype(potential->getBreakSkill());
    for (const std::string& one : gain.getEffectDescs(1)) desc += "\n" + one;
    return desc;
  }
  return {};
}

void Skill::synchronize(const Value& skill) {
  fields::Reader reader{skill};
  _data.fields(reader);
  limitSteps({&_data.level});
}

}  // namespace qel
