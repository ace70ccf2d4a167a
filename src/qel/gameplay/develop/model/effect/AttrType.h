#pragma once

#include <string>
#include <string_view>

#include "common/Value.h"

namespace qel {

class Strings;

/// The attributes of a hero, as tables and rules name them. In a fighter's record they stand in small letters.
struct HeroAttributeType {
  static constexpr std::string_view kAttack = "ATK";
  static constexpr std::string_view kDefense = "DEF";
  static constexpr std::string_view kHp = "HP";
  static constexpr std::string_view kCritRate = "CRITRATE";
  static constexpr std::string_view kUncritRate = "UNCRITRATE";
  static constexpr std::string_view kCritStrg = "CRITSTRG";
  static constexpr std::string_view kBlockRate = "BLOCKRATE";
  static constexpr std::string_view kUnblockRate = "UNBLOCKRATE";
  static constexpr std::string_view kBlockStrg = "BLOCKSTRG";
  static constexpr std::string_view kHurtRate = "HURTRATE";
  static constexpr std::string_view kUnhurtRate = "UNHURTRATE";
  static constexpr std::string_view kAbsorption = "ABSORPTION";
  static constexpr std::string_view kReflection = "REFLECTION";
  static constexpr std::string_view kCureRate = "BECUREDRATE";
  static constexpr std::string_view kCtrlRate = "EFFECTRATE";
  static constexpr std::string_view kUnctrlRate = "UNEFFECTRATE";
};

/// What follows from the name of an attribute alone.
struct HeroAttrTypeConfig {
  /// Attack, defence and health, plain ("ATK") or as a share ("ATK_RATE").
  static bool isAttrBaseType(std::string_view type);
  /// Whether numbers of this type are fractions.
  static bool isAttrPercentageType(std::string_view type);
  /// Whether numbers of this type are shown with a "%".
  static bool isAttPercentType(std::string_view type) { return isAttrPercentageType(type); }
  /// "ATK" for "ATK_RATE": both raise the same attribute. Other types stay as they are.
  static std::string_view changeBaseAttrType(std::string_view type);
  /// The place of the attribute in lists on screens; smaller comes first.
  static int getAttributeOrderType(std::string_view type);

  static std::string getAttName(const Strings& strings, std::string_view type);
  /// "5%" for 0.05 of a percentage type; whole numbers for the others.
  static std::string changePercentAttrNumStr(std::string_view type, double number);
  struct Shown {
    std::string name;
    std::string number;
  };
  static Shown changeAttrForShow(const Strings& strings, std::string_view type, double number);
};

}  // namespace qel
