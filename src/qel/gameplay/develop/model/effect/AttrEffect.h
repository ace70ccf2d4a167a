#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"

namespace qel {

/// One change to one attribute. `elementType` says where it counts in the sum: see HeroAttributes.
struct AttrEffect {
  // "ATK" also for what the data calls "ATK_RATE"
  std::string attrType;
  double attrNum = 0;
  char elementType = 'a';
  // a GameEnvType
  std::string effectEvn = "ALL";
  // "SELF", or for all heroes that fit: "ALL", a hero flag, a sect or a role.
  std::string target = "SELF";
};

/// An effect that is more than a number: another skill, more flags, cheaper growth. `number` is its value at its level.
struct SpecialEffect {
  std::string effectType;
  double number = 0;
  Value parameter;
  // The hero that has the effect; "" when it belongs to the player.
  std::string heroId;
};

/// The types of SpecialEffect. The comments show the fields of its `parameter`.
struct SpecialEffectType {
  // {before, after, others: {before: after}}
  static constexpr std::string_view kChangeSkill = "CHANGESKILL";
  // {skill}
  static constexpr std::string_view kAddSkill = "ADDSKILL";
  // {flags}
  static constexpr std::string_view kAddFlags = "ADDFLAGS";
  // {attrType, target: hero ids, numbers: one for each hero, where they differ}: raises the hero's own value (see
  // HeroAttributes)
  static constexpr std::string_view kAddBaseAttr = "ADDBASEATTR";
  static constexpr std::string_view kAddAttr = "ADDATTR";        // {attrEffect: a row of SkillAttrEffect}
  static constexpr std::string_view kConsume = "CONSUME";        // {consumeType, subSystem, itemType, as}
  static constexpr std::string_view kPowerTimes = "POWERTIMES";  // more stamina buys a day
  static constexpr std::string_view kRarity = "RARITY";          // {heroId, value}: the hero counts as rarer
  static constexpr std::string_view kEnergy = "ENERGY";          // {effectEvn}: more energy at a battle's start
};

/// Attributes with their numbers, in alphabetical order.
class AttrNumbers {
 public:
  double operator[](std::string_view type) const {
    const auto found = _numbers.find(type);
    return found == _numbers.end() ? 0 : found->second;
  }
  double& edit(std::string_view type) {
    const auto found = _numbers.find(type);
    return found == _numbers.end() ? _numbers.emplace(type, 0).first->second : found->second;
  }
  auto begin() const { return _numbers.begin(); }
  auto end() const { return _numbers.end(); }
  bool empty() const { return _numbers.empty(); }
  std::size_t size() const { return _numbers.size(); }
  bool operator==(const AttrNumbers&) const = default;

 private:
  std::map<std::string, double, std::less<>> _numbers;
};

}  // namespace qel
