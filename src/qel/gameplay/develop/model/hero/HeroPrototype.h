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

/// A hero as it is before anybody develops it: attributes by birth, skills, flags, soul slots. PrototypeFactory hands
/// them out.
class HeroPrototype {
 public:
  /// Throws without a row, without its figure, or for a restraint that no battle knows.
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
  /// What attack, defence and health start from, and how much of the growth they take; nothing for other types.
  std::optional<double> getBaseNumByType(std::string_view attrType) const;
  std::optional<double> getBaseRatioByType(std::string_view attrType) const;
  /// "SECT3HURTRATE": more or less of an attribute against such opponents.
  const std::map<std::string, double>& getRestrainMap() const { return _restrain; }

  const std::set<std::string, std::less<>>& getFlagMap() const { return _flags; }
  const std::vector<std::string>& getSectFlagList() const { return _sectFlags; }
  const std::vector<std::string>& getHeritageFlags() const { return _heritageFlags; }
  bool hasHeritageFlag(std::string_view flag) const;

  /// The skill with which a slot starts, or "".
  std::string getInitSkillIdBySlot(std::string_view slotId) const;
  /// The star that opens the slot; nothing when it is open from the start.
  std::optional<int> getStarByslotSkillId(std::string_view slotId) const;
  /// The slot that this star opens, or "". Of several, the one with the hero's halo, else the first.
  std::string getSlotIdByUnLockSkill(int star) const;

  /// What the step up from a star takes: Snippets and gold; and what a star is worth.
  std::int64_t getStarCostFragByStar(int star) const { return starRow(star)["StarUpFactor"].integer(); }
  std::int64_t getStarCostGoldByStar(int star) const { return starRow(star)["StarUpCost"].integer(); }
  double getStarValueByStar(int star) const { return starRow(star)["StarUpScore"].number(); }

  struct OwnSoul {
    std::string soulId;
    std::string slotId;
    // From 1, over the slots with a soul of their own.
    int index = 0;
  };
  const std::vector<OwnSoul>& getOwnSoulList() const { return _ownSouls; }
  struct UnlockSoul {
    int quality = 0;
    std::string slotId;
  };
  /// Highest quality first.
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
