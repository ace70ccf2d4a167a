#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class Hero;
class World;

/// A hero's relation to one of the pieces of equipment. Every awakening of the piece raises the relation by one level,
/// and each level brings a lasting effect.
class Relation {
 public:
  Relation(World& world, const Hero& owner, std::string id);

  const std::string& getId() const { return _id; }
  /// The row of "HeroRelation".
  RowOf<"HeroRelation"> getConfig() const { return _config; }
  int getLevel() const;
  bool getIsActive() const { return getLevel() > 0; }
  int getMaxLevel() const { return _config["EffectLevel"].asInt(); }
  /// A row of "SkillSpecialEffect"; "" beyond the last level.
  std::string getEffectIdByLevel(int level) const;

  struct ChangedSkill {
    std::string slotId, before, after;
  };
  /// The skill that the relation's first level puts in place of another, if it does.
  std::optional<ChangedSkill> getChangeSkillIds() const;

  static std::string getName(World& world, int level, RowOf<"HeroRelation"> config);
  static std::string getShortEffectDesc(World& world, int level, const Value& config, const Value& style = {});

 private:
  World& _world;
  const Hero& _owner;
  std::string _id;
  RowOf<"HeroRelation"> _config;
};

}  // namespace qel
