#pragma once

#include <string_view>

#include "engine/Picture.h"

namespace qel {

/// The papers that fly where a skill strikes. Every hero has a kind of its own, so that one knows who it was.
struct SkillPapers {
  Color color;
  // None: cut scraps of the colour alone.
  Picture shape;
};
/// Of a "HitEffect" in the table of skills; an unknown one is plain paper.
SkillPapers papersOf(std::string_view effect);
/// Plain scraps of a colour.
inline SkillPapers plainPapers(Color color) { return {color, {}}; }

}  // namespace qel
