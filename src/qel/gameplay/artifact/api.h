#pragma once

#include <string>

#include "qel/base/View.h"
#include "qel/gameplay/artifact/controller/ArtifactSystem.h"

namespace qel {

/// The screen of artifacts, opened at one of them. Without an id or a kind, it is the first one with a red point.
struct ShowArtifact {
  std::string artifactId;
  // A number of ArtifactUIType, for the first artifact of that kind.
  int artifactType = 0;
  FIELDS(artifactId, artifactType)
};
inline constexpr View<ShowArtifact> kArtifactListView{"ArtifactListView"};

/// Shows rules. Each line is a text key, or a text that is shown as it is.
struct Rules {
  std::string title;
  std::vector<std::string> ruleData;
  FIELDS(title, ruleData)
};
inline constexpr Popup<Rules> kArtifactRuleTipView{"ArtifactRuleTipView"};

}  // namespace qel
