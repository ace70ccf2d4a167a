#pragma once

#include <string>

#include "qel/base/View.h"

namespace qel {

/// The pages of the equipment screen. Links name them by number.
enum class EquipViewType { kLevel = 1, kStar = 2, kRefine = 3, kEvolve = 5 };

/// The equipment of one hero, a piece at a time:
///
///   push(kEquipView, {.id = "H002", .equipIndex = 2, .tabType = static_cast<int>(EquipViewType::kStar)});
///
/// Without an id it shows the hero with the piece that is nearest to its next step there, without an index that piece.
struct OpenEquip {
  std::string id;
  // The piece's position, from 1 to 4; 0 for the one that is nearest to its next step.
  int equipIndex = 0;
  int tabType = static_cast<int>(EquipViewType::kLevel);
  FIELDS(id, equipIndex, tabType)
};
inline constexpr View<OpenEquip> kEquipView{"EquipView"};

}  // namespace qel
