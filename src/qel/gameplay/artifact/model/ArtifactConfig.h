#pragma once

#include <string_view>

namespace qel {

/// The kinds of artifacts, as "ArtifactMain" writes them in ArtiType, UIType and ShowType.
enum class ArtifactUIType {
  kNone = 0,
  kSword = 1,
  kSlass = 2,
  kPemiroa = 3,
  kIlvana = 4,
  kJade = 5,
  kMirenda = 6,
  kBook1 = 7,
  kBook2 = 8,
  kBook3 = 9,
  kBook4 = 10,
};
using ArtifactType = ArtifactUIType;

enum class ArtifactLockState { kLock = 0, kCanUp = 1, kNotCanUp = 2 };
enum class ArtifactStageState { kNone = 0, kOne = 1, kTwo = 2, kThree = 3 };
enum class ArtifactRewardState { kNotGet = 0, kCanGet = 1, kHasGet = 2 };
enum class ArtifactPointLockState { kLock = 0, kCanUp = 1, kNotCanUp = 2 };
enum class ArtifactPointShowState { kLock = 0, kMaxLevel = 2, kCanUp = 3, kActive = 4 };
enum class ArtifactSoulLockState { kLock = 0, kCanUnlock = 1, kUnLock = 2 };

/// What a reset takes back.
enum class ArtifactRsetType { kArtifact = 1, kSoul = 2 };

/// How the kinds of artifacts differ on the screen.
struct ArtifactUI {
  ArtifactUIType type;
  // The layout in which artifacts of this kind grow, with a node for each point.
  const char* csb;
  // The kind's name in statistics: "artifact_sword_click", "artifact_sword_box_click", "artifact_sword_soul_click"
  const char* name;

  /// Null for a kind that does not exist.
  static const ArtifactUI* find(ArtifactUIType type);
};

struct ArtifactConfig {
  static bool isBook(ArtifactUIType type) { return type >= ArtifactUIType::kBook1 && type <= ArtifactUIType::kBook4; }
};

}  // namespace qel
