/*
 * Holds the fixed table that gives each kind of artifact its layout and its name in statistics,
 * and looks a kind up in it.
 */
#include "qel/gameplay/artifact/model/ArtifactConfig.h"

#include <algorithm>
#include <iterator>

namespace qel {
namespace {

using enum ArtifactUIType;

constexpr ArtifactUI kKinds[] = {
    {kSword, "asset/ui/ArtifactSword.csb", "sword"},       {kSlass, "asset/ui/ArtifactSlass.csb", "slass"},
    {kPemiroa, "asset/ui/artifactPemiroa.csb", "pemiroa"}, {kIlvana, "asset/ui/artifactIlvana.csb", "ilvana"},
    {kJade, "asset/ui/ArtifactJade.csb", "jade"},          {kMirenda, "asset/ui/artifactMirenda.csb", "xiamirenda"},
    {kBook1, "asset/ui/ArtifactBook1.csb", "book1"},       {kBook2, "asset/ui/ArtifactBook2.csb", "book2"},
    {kBook3, "asset/ui/ArtifactBook3.csb", "book3"},       {kBook4, "asset/ui/ArtifactBook2.csb", "book2"},
};

}  // namespace

// Searches by `type`, not by position, so kNone, which has no row, gives null. The pointer leads
// into the constant table, and callers must not free it.
const ArtifactUI* ArtifactUI::find(ArtifactUIType type) {
  const auto* found =
      std::find_if(std::begin(kKinds), std::end(kKinds), [&](const ArtifactUI& kind) { return kind.type == type; });
  return found == std::end(kKinds) ? nullptr : found;
}

}  // namespace qel
