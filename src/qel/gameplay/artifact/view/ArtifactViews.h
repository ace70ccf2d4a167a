#pragma once

#include "qel/gameplay/artifact/api.h"

namespace qel {

// The pages and popups of the screen of Props. Nobody else opens them.
inline constexpr View<> kArtifactLockView{"ArtifactLockView"};
inline constexpr View<> kArtifactDevelopView{"ArtifactDevelopView"};

/// Which Prop a popup is about.
struct OneArtifact {
  std::string artifactId;
  FIELDS(artifactId)
};
inline constexpr View<OneArtifact> kArtifactRewardListTipView{"ArtifactRewardListTipView"};
inline constexpr View<OneArtifact> kArtifactAttrEffectView{"ArtifactAttrEffectView"};
inline constexpr View<OneArtifact> kArtifactLogTipView{"ArtifactLogTipView"};
inline constexpr View<OneArtifact> kArtifactIlvanaDevelopTipView{"ArtifactIlvanaDevelopTipView"};
inline constexpr View<OneArtifact> kUpArtifactPemiroaTipView{"UpArtifactPemiroaTipView"};
inline constexpr View<OneArtifact> kArtifactSoulView{"ArtifactSoulView"};

/// Asks before a Prop or its souls start afresh.
struct ArtifactRset {
  std::string id;
  ArtifactRsetType rSetState = ArtifactRsetType::kArtifact;
};
inline constexpr View<ArtifactRset> kArtifactRsetView{"ArtifactRsetView"};
inline constexpr View<ArtifactRewards> kArtifactRsetResultView{"ArtifactRsetResultView"};
/// A hero has become rarer.
inline constexpr View<ArtifactPointRaised> kArtifactRarityView{"ArtifactRarityView"};

}  // namespace qel
