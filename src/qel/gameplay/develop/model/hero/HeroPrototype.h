#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "config/RowOf.h"
#include "qel/gameplay/develop/model/effect/AttrEffect.h"

namespace qel {

class ConfigReader;
class World;

enum class HeroSexType { kFemale = 0, kMale = 1 };

/// A hero before any growth: attributes, skills, flags and soul slots. PrototypeFactory makes them.
class HeroPrototype {
 public:
  /// Throws when the hero has no row in "HeroBase" or "BattleModel", or names an unknown restraint.
  HeroPrototype(World& world, std::string id);

  const std::string& getId() const { return _id; }
  /// The row of "HeroBase".
  RowOf<"HeroBase"> getConfig() const { return _config; }
  /// The row of "BattleModel".
  RowOf<"BattleModel"> getModelConfig() const { return _modelConfig; }
  const std::string& getModelId() const { return _modelId; }
  int getRarity() const { return _config["Rarity"].asInt(); }

  /// Attributes that every new hero of this kind has, such as its chance of a critical hit; 0 for other types.
  double getBasicAttrNumByType(std::string_view attrType) const { return _basicAttrs[attrType]; }
  const AttrNumbers& getBasicAttrs() const { return _basicAttrs; }
  /// For attack, defence and health: what they start from, and the factor of the growth that is added (see
  /// HeroAttributes). Empty for other types.
  std::optional<double> getBaseNumByType(std::string_view attrType) const;
  std::optional<double> getBaseRatioByType(std::string_view attrType) const;
  /// {"SECT3HURTRATE": 0.05}: more of an attribute (less, below 0) against opponents of that sect.
  const std::map<std::string, double>& getRestrainMap() const { return _restrain; }

  const std::set<std::string, std::less<>>& getFlagMap() const { return _flags; }
  const std::vector<std::string>& getSectFlagList() const { return _sectFlags; }
  const std::vector<std::string>& getHeritageFlags() const { return _heritageFlags; }
  bool hasHeritageFlag(std::string_view flag) const;

  /// The skill with which a slot starts, or "".
  std::string getInitSkillIdBySlot(std::string_view slotId) const;
  /// The star that opens the slot; nothing when it is open from the start.
  std::optional<int> getStarByslotSkillId(std::string_view slotId) const;
  /// The slot that this star opens, or "". Of several, the one with the hero's HaloSkill, else the first.
  std::string getSlotIdByUnLockSkill(int star) const;

  /// The price of the step up from a star, in pieces and in gold, and the score of the star.
  std::int64_t getStarCostFragByStar(int star) const { return starRow(star)["StarUpFactor"].integer(); }
  std::int64_t getStarCostGoldByStar(int star) const { return starRow(star)["StarUpCost"].integer(); }
  double getStarValueByStar(int star) const { return starRow(star)["StarUpScore"].number(); }

  struct OwnSoul {
    std::string soulId;
    std::string slotId;
    // The number of the slot, from 1, among those with a fixed soul.
    int index = 0;
  };
  const std::vector<OwnSoul>& getOwnSoulList() const { return _ownSouls; }
  struct UnlockSoul {
    int quality = 0;
    std::string slotId;
  };
  /// The soul slots with the quality that opens each, the highest quality first.
  const std::vector<UnlockSoul>& getUnlockSoulList() const { return _unlockSouls; }
  std::vector<std::string> getSoulSlotIdByQuality(int quality) const;
  int getInnerAttrMaxPage() const { return static_cast<int>(_config["InnerAttr"].size()); }

 private:
  RowOf<"HeroStarBase"> starRow(int star) const;
  void readAttributes();
  void readSkills();
  void readFlags();
  void readSouls();

  ConfigReader& _reader;
  std::string _id;
  RowOf<"HeroBase"> _config;
  RowOf<"BattleModel"> _modelConfig;
  std::string _modelId;
  AttrNumbers _basicAttrs;
  std::map<std::string, double> _restrain;
  std::map<std::string, std::string, std::less<>> _initSkills;
  std::set<std::string, std::less<>> _flags;
  std::vector<std::string> _sectFlags;
  std::vector<std::string> _heritageFlags;
  std::vector<OwnSoul> _ownSouls;
  std::vector<UnlockSoul> _unlockSouls;
};

}  // namespace qel
