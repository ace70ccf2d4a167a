#pragma once

#include "qel/gameplay/artifact/api.h"

namespace qel {

// The pages and popups of the screen of artifacts. No other feature opens them.
inline constexpr InnerView<> kArtifactLockView{"ArtifactLockView"};
inline constexpr InnerView<> kArtifactDevelopView{"ArtifactDevelopView"};

/// The artifact that a popup is about.
struct OneArtifact {
  std::string artifactId;
  FIELDS(artifactId)
};
inline constexpr Popup<OneArtifact> kArtifactRewardListTipView{"ArtifactRewardListTipView"};
inline constexpr Popup<OneArtifact> kArtifactAttrEffectView{"ArtifactAttrEffectView"};
inline constexpr Popup<OneArtifact> kArtifactLogTipView{"ArtifactLogTipView"};
inline constexpr Popup<OneArtifact> kArtifactIlvanaDevelopTipView{"ArtifactIlvanaDevelopTipView"};
inline constexpr Popup<OneArtifact> kUpArtifactPemiroaTipView{"UpArtifactPemiroaTipView"};
inline constexpr Popup<OneArtifact> kArtifactSoulView{"ArtifactSoulView"};

/// Asks before an artifact or its souls are reset.
struct ArtifactRset {
  std::string id;
  ArtifactRsetType rSetState = ArtifactRsetType::kArtifact;
};
inline constexpr Popup<ArtifactRset> kArtifactRsetView{"ArtifactRsetView"};
inline constexpr Popup<ArtifactRewards> kArtifactRsetResultView{"ArtifactRsetResultView"};
/// A hero has become rarer.
inline constexpr Popup<ArtifactPointRaised> kArtifactRarityView{"ArtifactRarityView"};

}  // namespace qel
