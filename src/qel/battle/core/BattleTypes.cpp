/*
 * Translates between the battle's enums and their names in both directions. Each table is indexed
 * by the enum's value, so its order has to follow the declaration.
 */
#include "qel/battle/core/BattleTypes.h"

namespace qel {

namespace {

constexpr std::array kStatusNames{"kBEProtege",  "kBEProtector", "kBEIgnoreProtect", "kBERevivable", "kBECardSealed",
                                  "kBEDazed",    "kBEFrozen",    "kBESilent",        "kBENumbed",    "kBEBurning",
                                  "kBEBleeding", "kBEPoisoned",  "kBEDamageImmunity"};
// This catches a missing name, but not two names in the wrong order.
static_assert(kStatusNames.size() == static_cast<std::size_t>(Status::Count));
constexpr std::array kGradeNames{"", "bad", "good", "perfect"};

// The position of the name becomes the enum value: "good" is at index 2, which is
// ComboGrade::Good.
template <class Enum, std::size_t N>
std::optional<Enum> find(const std::array<const char*, N>& names, std::string_view name) {
  for (std::size_t i = 0; i < N; ++i)
    if (name == names[i]) return static_cast<Enum>(i);
  return std::nullopt;
}

}  // namespace

std::optional<SkillKind> skillKindOf(std::string_view name) { return find<SkillKind>(kSkillKindNames, name); }
const char* statusName(Status status) { return kStatusNames[static_cast<std::size_t>(status)]; }
std::optional<Status> statusOf(std::string_view name) { return find<Status>(kStatusNames, name); }
const char* comboGradeName(ComboGrade grade) { return kGradeNames[static_cast<std::size_t>(grade)]; }
// Unlike the other lookups, an unknown name is no failure here but counts as no grade.
ComboGrade comboGradeOf(std::string_view name) {
  return find<ComboGrade>(kGradeNames, name).value_or(ComboGrade::None);
}

}  // namespace qel
