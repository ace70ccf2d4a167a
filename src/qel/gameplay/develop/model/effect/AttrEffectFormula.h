#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/develop/model/effect/AttrEffect.h"

namespace qel {

class ConfigReader;

/// A row of "SkillAttrEffect" or "SkillSpecialEffect" at a level.
struct EffectLevel {
  std::string id;
  int level = 0;
};

/// Turns rows of "SkillAttrEffect" at a level into numbers and effects.
struct AttrEffectFormula {
  /// The element in which a number of that type counts: see HeroAttributes.
  static char getElementByConfig(std::string_view attrType, std::string_view environment = "ALL");
  /// What entry `index` (from 0) adds at a level, also of a row of "SkillSpecialEffect". FIXED is the same at every
  /// level; the others give 0 at level 0.
  static double getAddNumByConfig(const Value& config, std::size_t index, int level);
  /// The number as screens show it: "5%" or "120".
  static std::string changeAddNumForShow(const Value& config, std::size_t index, double number);
  /// A change to one attribute. Where it counts in the sum follows from its type and environment.
  static AttrEffect createEffect(std::string_view attrType, double attrNum, std::string_view environment = "ALL",
                                 std::string_view target = "SELF");
  /// What a row of "SkillAttrEffect" gives: an effect for each of its environments and entries. An unknown id throws.
  static std::vector<AttrEffect> createAttEffect(ConfigReader& config, const EffectLevel& effect);

  struct AttrOfEffect {
    std::string attrType;
    double attrNum = 0;
  };
  struct AttrMap {
    const Value& config;
    // The numbers by attribute type; of several entries with one type the last counts.
    AttrNumbers attrMap;
    // All entries in the order of the row.
    std::vector<AttrOfEffect> attrList;
  };
  /// What a row of "SkillAttrEffect" gives at `level`; nothing for an unknown id.
  static std::optional<AttrMap> getAttrMapByEffectId(ConfigReader& config, std::string_view effectId, int level);
};

/// Turns rows of "SkillSpecialEffect" into effects.
struct SpecialEffectFormula {
  /// What a row of "SkillSpecialEffect" gives at its level; nothing for an unknown id.
  static std::vector<SpecialEffect> createEffect(ConfigReader& config, const EffectLevel& effect,
                                                 std::string_view heroId = {});
};

/// A number that grows with a level, as the data writes it: FIXED 5, LINEAR [first, step], CUSTOM [by level].
double numberAtLevel(std::string_view growType, const Value& value, int level);

}  // namespace qel
