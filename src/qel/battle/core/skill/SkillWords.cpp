#include "qel/battle/core/skill/SkillWords.h"

#include "qel/battle/core/BattleEntity.h"

namespace qel {

BuffTimingFilter ofActor(const Unit& unit) {
  return [meant = &unit](const BuffTiming& timing) { return timing.actor == meant; };
}

BuffTimingFilter ofActorSide(const BattleEntity& entity) {
  return [side = entity.side()](const BuffTiming& timing) { return timing.side == side; };
}

BuffTimingFilter ofRivalSide(const BattleEntity& entity) {
  return [side = opposeBattleSide(entity.side())](const BuffTiming& timing) { return timing.side == side; };
}

BuffTimingFilter ofActionType(SkillKind kind) {
  return [kind](const BuffTiming& timing) { return timing.what == BuffTiming::Acted && timing.kind == kind; };
}

BuffTimes operator||(BuffTimes a, BuffTimes b) {
  const auto counts = [](const BuffTimes& times, const BuffTiming& timing) {
    return (!times.event || *times.event == timing.what) && (!times.filter || times.filter(timing));
  };
  const int value = a.value;
  return {value, {}, [counts, a = std::move(a), b = std::move(b)](const BuffTiming& timing) {
            return counts(a, timing) || counts(b, timing);
          }};
}

EffectWord numericEffect(const SignedAttribute& attribute, double value) {
  return effect::numericEffect(attribute.sign + std::string(attribute.attribute.name), value);
}

}  // namespace qel
