/*
 * Converts between plain FightValues and a fighter's changeable AttributeNumbers, and finds such a
 * number by its dotted name. The attribute lists are macros that expand X for each entry, so X is
 * defined anew for each list: plain attributes, those per skill kind and those per target tag.
 */
#include "qel/battle/core/FightAttributes.h"

#include <unordered_map>

namespace qel {

// The search starts at the second character, so a leading dot doesn't split. "a.b.c.d" becomes
// "a", "b" and "c.d". The parts are views and must not outlive the text.
AttributeName unpackAttrName(std::string_view dottedName) {
  const auto first = dottedName.find('.', 1);
  if (first == std::string_view::npos) return {dottedName, {}, {}};
  const auto second = dottedName.find('.', first + 1);
  if (second == std::string_view::npos) return {dottedName.substr(0, first), dottedName.substr(first + 1), {}};
  return {dottedName.substr(0, first), dottedName.substr(first + 1, second - first - 1), dottedName.substr(second + 1)};
}

// Target values of 0 or less get no entry here.
FightAttributes::FightAttributes(const FightValues& values) {
#define X(name, initial, whole) name.setBase(values.name);
  QEL_FIGHT_ATTRIBUTES(X)
#undef X
#define X(name, whole) \
  for (int i = 0; i < kActiveSkillKinds; ++i) name[i].setBase(values.name.values[i], whole);
  QEL_KIND_ATTRIBUTES(X)
#undef X
#define X(name)                                   \
  for (const auto& [target, value] : values.name) \
    if (value > 0) name[target].setBase(value);
  QEL_TARGET_ATTRIBUTES(X)
#undef X
}

// Returns null for unknown names and for the passive kind, which has no slot. A target attribute
// is created when the tag is new, so asking for one changes the map.
AttributeNumber* FightAttributes::find(std::string_view dottedName) {
  const AttributeName wanted = unpackAttrName(dottedName);
  if (wanted.first.empty()) {
    static const std::unordered_map<std::string_view, AttributeNumber FightAttributes::*> kPlain{
#define X(attribute, initial, whole) {#attribute, &FightAttributes::attribute},
        QEL_FIGHT_ATTRIBUTES(X)
#undef X
    };
    const auto found = kPlain.find(wanted.name);
    return found == kPlain.end() ? nullptr : &(this->*found->second);
  }
#define X(attribute, whole)                                                                     \
  if (wanted.name == #attribute) {                                                              \
    const auto kind = skillKindOf(wanted.first);                                                \
    return kind && *kind != SkillKind::Passive ? &attribute[static_cast<int>(*kind)] : nullptr; \
  }
  QEL_KIND_ATTRIBUTES(X)
#undef X
#define X(attribute) \
  if (wanted.name == #attribute) return &attribute[std::string(wanted.first)];
  QEL_TARGET_ATTRIBUTES(X)
#undef X
  return nullptr;
}

// Overwrites what it has numbers for; other tags already in `values` stay.
void FightAttributes::copyTo(FightValues& values) const {
#define X(attribute, initial, whole) values.attribute = attribute.value();
  QEL_FIGHT_ATTRIBUTES(X)
#undef X
#define X(attribute, whole) \
  for (int i = 0; i < kActiveSkillKinds; ++i) values.attribute.values[i] = attribute[i].value();
  QEL_KIND_ATTRIBUTES(X)
#undef X
#define X(attribute) \
  for (const auto& [target, number] : attribute) values.attribute[target] = number.value();
  QEL_TARGET_ATTRIBUTES(X)
#undef X
}

}  // namespace qel
