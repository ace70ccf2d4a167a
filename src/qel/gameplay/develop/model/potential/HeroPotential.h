#pragma once

#include <string>

#include "common/Fields.h"
#include "common/Value.h"
#include "config/RowOf.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

class Hero;

enum class PotentialState { kLock = 0, kCanUnLock = 1, kUp = 2, kBreak = 3, kSucc = 4 };
enum class PotentialSkillStatus { kSkillNone = 0, kSkillActive = 1, KSkillCancel = 2 };
/// What breaking through brings; a row of "HeroPotential" names it by number.
enum class PotentialBreakType {
  // The first of the hero's cards gets better; the next two kinds do the same for the other cards.
  KOneSkillBreak = 1,
  KTwoSkillBreak = 2,
  KThreeSkillBreak = 3,
  // A new passive skill
  KPassiveSkillBreak = 4,
  // A new unique skill
  KBigSkillBreak = 5,
  // A heritage flag
  KFightBreak = 6,
  KAttrAdd = 7,
  KSpecialAdd = 8,
};

/// One of the eight potentials of a hero: opened after the one before it has been broken through, raised to its last
/// level, broken through in turn.
class HeroPotential {
 public:
  /// `index` from 1.
  HeroPotential(World& world, const Hero& owner, int index);

  /// A row of "HeroPotential".
  const std::string& getId() const { return _id; }
  RowOf<"HeroPotential"> getConfig() const { return _config; }
  int getIndex() const { return _index; }
  int getLv() const { return _data.lv; }
  int getMaxlv() const { return _config["MaxLevel"].asInt(8); }
  /// 1 once the player has opened the potential, else 0.
  int getOpenStatus() const { return _data.open ? 1 : 0; }
  /// 1 when breaking through brings a skill, else 0.
  int getBreaKOpenStatus() const { return _config.has("BreakSkill") ? 1 : 0; }
  PotentialBreakType getBreakType() const { return static_cast<PotentialBreakType>(_config["BreakType"].integer()); }
  std::string getBreakSkill() const { return _config["BreakSkill"].text(); }
  std::string getLevelUpSkill() const { return _config["LevelUpSkill"].text(); }
  PotentialState getState() const;
  bool isBroken() const { return _data.broken; }
  PotentialSkillStatus getSkillStatus() const;

  /// The price of the next level, or of the break after the last one.
  Amounts getCost() const;

  void synchronize(const Value& potential);

 private:
  struct Data {
    int lv = 0;
    bool open = false, broken = false, cancelled = false;
    FIELDS(lv, open, broken, cancelled)
  };
  const Hero& _owner;
  int _index;
  std::string _id;
  RowOf<"HeroPotential"> _config;
  Data _data;
};

}  // namespace qel
