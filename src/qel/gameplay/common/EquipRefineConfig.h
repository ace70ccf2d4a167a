#pragma once

#include "engine/widgets/Label.h"
#include "qel/gameplay/develop/model/equip/EquipRefineSlot.h"

namespace qel {

/// The text styles of attributes that refining has added to equipment: gold for attributes that raise the piece's own
/// ones, cyan for all others.
struct EquipRefineConfig {
  static void setAttrTypeColotStyle(Label& text, EquipRefineAttrShowType type) {
    const bool base = type == EquipRefineAttrShowType::kAddBase;
    TextStyle style = text.style();
    style.outline = Color{45, 17, 0, 255};
    style.outlineWidth = 2;
    style.gradient = true;
    style.gradientTop = base ? Color{255, 252, 228, 255} : Color{228, 255, 236, 255};
    style.gradientBottom = base ? Color{255, 222, 88, 255} : Color{88, 226, 255, 255};
    style.gradientFrom = 0.3f;
    style.gradientTo = 0.7f;
    text.setStyle(style);
  }
};

}  // namespace qel
