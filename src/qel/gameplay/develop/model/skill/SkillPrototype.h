#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class World;

/// What a battle needs of a skill at a level.
struct BattleSkillData {
  std::string id;
  // The id of what the skill looks like; the same as `id`.
  std::string model;
  int level = 0;
  // {name: number at this level}
  Value args;
  // Duration in ms
  double duration = 0;
  // The energy that the skill costs in battle
  double cost = 0;
  // The row's ComboType; "" for none.
  std::string feature;
  // How the hero enters to use the skill, as in the row.
  std::string enterance;
  // The skill definition to run.
  std::string proto;
};

/// One row of "Skill": what it does at a level, in numbers and in words. PrototypeFactory hands them out.
class SkillPrototype {
 public:
  /// Throws when "Skill" has no row with this id.
  SkillPrototype(World& world, std::string id);

  const std::string& getId() const { return _id; }
  RowOf<"Skill"> getConfig() const { return _config; }
  std::string getName() const;
  /// "SKILL", "UNIQUE", "DEBUT", "PASSIVE", or "" for one that only carries effects.
  std::string getType() const { return _config["Type"].text(); }

  /// The arguments as the data writes them; at level 0 those for level 0, when there are such.
  const Value& getArgsConfig(int level) const;
  /// The skill's arguments, worked out as numbers for the level.
  Value getEvalArgs(int level) const;
  /// `extraArgs` replace the skill's own arguments of the same names.
  BattleSkillData getBattleSkillData(int level, const Value& extraArgs = {}) const;

  /// Rows of "SkillAttrEffect" and "SkillSpecialEffect".
  std::vector<std::string> getAttrEffectIds(int level) const;
  std::vector<std::string> getSpecialEffectIds() const;

  /// The skill in a sentence or two, with the numbers of this level; at level 0 with those of level 1.
  std::string getDesc(int level, const Value& style = {}) const;
  /// What the skill does in battle, a text for each effect.
  std::vector<std::string> getBattleEffectsDesc(int level, const Value& style = {}) const;
  /// What a step up brings: the text finds the old numbers in Args, the gain in Args_Diff.
  std::string getBattleLevelUpDesc(std::string_view textKey, int level, int newLevel, const Value& style = {}) const;
  /// What the effects of the skill give, a text for each: attributes first.
  std::vector<std::string> getEffectDescs(int level, const Value& style = {}) const;
  std::vector<std::string> getAttrEffectDescs(const std::vector<std::string>& effects, int level,
                                              const Value& style = {}) const;

  /// The description of a row in "SkillAttrEffect" or "SkillSpecialEffect"; "" for an unknown id.
  static std::string getEffectDescByEffectId(World& world, std::string_view effectId, int level,
                                             const Value& style = {});
  /// What entry `index` (from 0) of an effect adds, and how it is shown; 0 and "" for an unknown id.
  static std::pair<double, std::string> getAddNumByConfig(World& world, std::string_view effectId, int level,
                                                          std::size_t index = 0);

 private:
  std::string fill(std::string_view textKey, int level, const Value& style) const;

  World& _world;
  std::string _id;
  RowOf<"Skill"> _config;
};

}  // namespace qel
