/*
 * Finds an icon's name for an attribute by searching a small table. The result points to a string
 * literal, so it stays valid after the local table is gone.
 */
#pragma once

#include <string_view>
#include <utility>

#include "qel/gameplay/develop/model/effect/AttrType.h"

namespace qel {

/// The icon of an attribute. Attributes without an icon of their own get a sword.
inline std::string_view attrIcon(std::string_view attrType) {
  constexpr std::pair<std::string_view, std::string_view> kIcons[] = {
      {HeroAttributeType::kDefense, "armour"},
      {HeroAttributeType::kHp, "health"},
      {HeroAttributeType::kCritRate, "ico_myth_grow_critrate"},
      {HeroAttributeType::kBlockRate, "ico_myth_grow_blockrate"},
      {HeroAttributeType::kHurtRate, "ico_myth_grow_hurtrate"},
      {HeroAttributeType::kUnhurtRate, "shield"},
      {HeroAttributeType::kAbsorption, "Buff_Absorption"},
      {HeroAttributeType::kCureRate, "heal"},
      {HeroAttributeType::kCtrlRate, "stun"},
      {HeroAttributeType::kUnctrlRate, "guard"},
      {HeroAttributeType::kUncritRate, "guard"},
  };
  // The table lists base types, so the given type is reduced to its base before the search;
  // variants with the same base thus share an icon.
  const std::string_view base = HeroAttrTypeConfig::changeBaseAttrType(attrType);
  for (const auto& [type, icon] : kIcons)
    if (type == base) return icon;
  return "sword";
}

}  // namespace qel
