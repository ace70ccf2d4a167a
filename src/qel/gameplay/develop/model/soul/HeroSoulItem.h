#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "config/RowOf.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

class Hero;
class SkillPrototype;

/// The kinds of soul, as "HeroSoulLib" names them.
struct HeroSoulType {
  static constexpr std::string_view kAnger = "ANGER";
  static constexpr std::string_view kAttr = "ATTR";
  static constexpr std::string_view kCommand = "COMMAND";
  static constexpr std::string_view kGlobal = "GLOBAL";
  static constexpr std::string_view kHalo = "HALO";
  static constexpr std::string_view kPassive = "PASSIVE";
  static constexpr std::string_view kTalent = "TALENT";
};

/// A soul that the player owns. Up to two heroes may wear the same one.
class HeroSoulItem {
 public:
  static constexpr int kMostWearers = 2;

  HeroSoulItem(World& world, std::string id);

  const std::string& getId() const { return _id; }
  /// The row of "HeroSoulLib".
  RowOf<"HeroSoulLib"> getConfig() const { return _config; }
  int getLevel() const { return _level; }
  int getLevelMax() const { return _config["LevelMax"].asInt(1); }
  /// The level of the soul's skill.
  int getAttrLevel() const { return _level; }
  const SkillPrototype& getSkill() const;
  std::string getName() const { return getName(_world, _id); }

  std::vector<std::string> getUseHeros() const;
  int getUseCount() const { return static_cast<int>(getUseHeros().size()); }
  /// Whether heroes can put the soul on and take it off. False for a hero's fixed soul.
  bool canLearn() const;
  /// Whether one more hero can wear the soul.
  bool canPut() const { return canLearn() && getUseCount() < kMostWearers; }
  /// To wear the soul, a hero needs one of these flags; empty when all heroes may.
  std::vector<std::string> getHeroCondition() const;
  bool mayWear(const Hero& hero) const;
  /// The price of the next level; empty at the highest level.
  Amounts getCostByUpLevel() const;
  /// What comes back when the soul is set back to level 1: everything when `paid`, else four fifths.
  Amounts getCostsBack(bool paid) const;

  void synchronize(const Value& soul);
  /// Runs `look` while the soul counts as being of that level.
  void previewLevel(int level, const std::function<void()>& look);

  static std::string getName(World& world, std::string_view soulId);
  /// The id of the soul's pieces.
  static std::string getPieceId(std::string_view soulId) { return "IM_FSoul" + std::string(soulId); }
  static std::string getTypeName(World& world, std::string_view type);

 private:
  World& _world;
  std::string _id;
  RowOf<"HeroSoulLib"> _config;
  int _level = 1;
};

}  // namespace qel
