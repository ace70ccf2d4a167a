#include "qel/battle/core/skill/SkillWords.h"

namespace qel {

Until combosOf(int side, int times) {
  return {times, BuffTiming::EndCombo, [side](const BuffTiming& timing) { return timing.side == side; }};
}

Until acts(const Unit& unit) {
  return {1, BuffTiming::Acted, [meant = &unit](const BuffTiming& timing) { return timing.actor == meant; }};
}

Until anyActsOf(int side) {
  return {1, BuffTiming::Acted, [side](const BuffTiming& timing) { return timing.side == side; }};
}

Until uniqueOrComboOf(int side) {
  return {1, {}, [side](const BuffTiming& timing) {
            return timing.what == BuffTiming::Acted ? timing.kind == SkillKind::Unique : timing.side == side;
          }};
}

EffectWord raise(const Attribute& attribute, double value) {
  return effect::numeric("+" + std::string(attribute.name), value);
}

EffectWord lower(const Attribute& attribute, double value) {
  return effect::numeric("-" + std::string(attribute.name), value);
}

}  // namespace qel
