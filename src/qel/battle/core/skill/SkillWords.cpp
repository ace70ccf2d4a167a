/*
 * Builds the filters that decide which battle events use up a buff's lifetime, and turns a signed
 * attribute into a numeric effect. Filters for one fighter keep its address, not a copy, so the
 * fighter must outlive them; filters for a side keep only the side.
 */
#include "qel/battle/core/skill/SkillWords.h"

#include "qel/battle/core/Unit.h"

namespace qel {

EventFilter ofActor(const Unit& unit) {
  return [meant = &unit](const CountedEvent& timing) { return timing.actor == meant; };
}

EventFilter ofActorSide(const BattleEntity& entity) {
  return [side = entity.side()](const CountedEvent& timing) { return timing.side == side; };
}

EventFilter ofRivalSide(const BattleEntity& entity) {
  return [side = opposeBattleSide(entity.side())](const CountedEvent& timing) { return timing.side == side; };
}

EventFilter ofActionType(SkillKind kind) {
  return [kind](const CountedEvent& timing) { return timing.what == CountedEvent::Acted && timing.kind == kind; };
}

BuffTimes nextAct(const Unit& unit) {
  return acted(1, [&unit](const CountedEvent& timing) {
    // `acting` is read when the event comes, not when the buff is made.
    return timing.actor == &unit || (!unit.acting && timing.side == unit.side());
  });
}

BuffTimes operator||(BuffTimes a, BuffTimes b) {
  const auto counts = [](const BuffTimes& times, const CountedEvent& timing) {
    return (!times.event || *times.event == timing.what) && (!times.filter || times.filter(timing));
  };
  const int value = a.value;
  // The event stays empty because the two halves may want different kinds; counts() checks each
  // half's own. An event that fits both counts once.
  return {value, {}, [counts, a = std::move(a), b = std::move(b)](const CountedEvent& timing) {
            return counts(a, timing) || counts(b, timing);
          }};
}

OptionalEffect numericEffect(const SignedAttribute& attribute, double value) {
  return effect::numericEffect(attribute.sign + std::string(attribute.attribute.name), value);
}

}  // namespace qel
