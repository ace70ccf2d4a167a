/*
 * Binds a fighter's skill data to a definition and a damage factor. The constructor relies on the
 * member order data, definition, damage, because damageOf() reads the definition that
 * definitionOf() has just found.
 */
#include "qel/battle/core/skill/BattleSkill.h"

#include <set>

#include "common/Log.h"

namespace qel {
namespace {

const char* plainDefinition(SkillKind kind) {
  if (kind == SkillKind::Regular) return "PLAIN_ATTACK";
  if (kind == SkillKind::Unique || kind == SkillKind::Debut) return "PLAIN_UNIQUE";
  return isCardSkill(kind) ? "PLAIN_CARD" : "DO_NOTHING";
}

const SkillDefinition& definitionOf(const SkillData& data) {
  const SkillIndex& skills = SkillIndex::instance();
  if (const SkillDefinition* definition = skills.find(data.proto)) return *definition;
  static std::set<std::string> told;
  // insert() reports a name as new only the first time, so each unknown name is logged once,
  // however many fighters have it.
  if (told.insert(data.proto).second)
    Log("battle").warn("Skill for name \"{}\" is not defined! {} is a plain one", data.proto, data.id);
  // The names from plainDefinition() have to be in the index.
  return *skills.find(plainDefinition(data.kind));
}

double plainFactor(SkillKind kind) {
  if (kind == SkillKind::Regular) return rules::kRegularFactor;
  // Card1 takes index 0 and the kind after it index 1, so the card kinds need consecutive values.
  if (isCardSkill(kind)) return rules::kCardFactors[static_cast<int>(kind) - static_cast<int>(SkillKind::Card1)];
  return kind == SkillKind::Passive ? 1 : rules::kUniqueFactor;
}

DamageFactor damageOf(const SkillData& data, const SkillDefinition& definition) {
  const Value& factors = data.args["dmgFactor"];
  if (factors.isList()) return {factors.at(0).number(1), factors.at(1).number(1), factors.at(2).number(0)};
  return {1, definition.name.starts_with("PLAIN_") ? plainFactor(data.kind) : 1, 0};
}

}  // namespace

BattleSkill::BattleSkill(const SkillData& data)
    : data(data), definition(definitionOf(data)), damage(damageOf(data, definition)) {}

}  // namespace qel
