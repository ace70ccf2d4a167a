#pragma once

#include <string_view>

#include "qel/gameplay/develop/model/effect/AttrType.h"

namespace qel {

/// The icon of an attribute; all that is neither defence nor health makes blows stronger.
inline std::string_view attrIcon(std::string_view attrType) {
  const std::string_view base = HeroAttrTypeConfig::changeBaseAttrType(attrType);
  return base == HeroAttributeType::kDefense ? "armour" : base == HeroAttributeType::kHp ? "health" : "sword";
}

}  // namespace qel
