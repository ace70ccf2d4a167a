#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "qel/gameplay/artifact/model/Artifact.h"
#include "qel/gameplay/develop/model/GrowthStep.h"

namespace qel {

/// What an action with an artifact may lead to. Screens show these chances, and the server draws by them.
struct ArtifactOutcome {
  // "Normal", "Crit" or "Failure", when nothing rises
  std::string flag;
  double chance = 0;
  // Points that aren't full yet, and the levels that each gains.
  std::vector<std::pair<std::string, int>> points;
};

/// How artifacts grow: what each step costs, and when it is allowed. Screens ask here what to offer, the server what to
/// accept.
class ArtifactGrowth {
 public:
  explicit ArtifactGrowth(World& world) : _world(world) {}

  /// Unlocks the artifact, or begins its next stage.
  GrowthStep stageStep(const Artifact& artifact) const;
  GrowthStep pointStep(const Artifact& artifact, std::string_view pointId) const;
  GrowthStep actionStep(const Artifact& artifact, std::string_view actionId) const;
  /// Resets all points of the present stage. The costs of this step are the price; what the points have cost comes
  /// back.
  GrowthStep resetStep(const Artifact& artifact) const;
  GrowthStep soulStep(const Artifact& artifact, std::string_view soulId) const;
  GrowthStep soulResetStep(const Artifact& artifact) const;

  /// What the next choice or action costs, whichever it is.
  Amounts nextCost(const Artifact& artifact) const;

  std::vector<ArtifactOutcome> outcomes(const Artifact& artifact, std::string_view actionId) const;
  /// The outcome for a random number in [0, 1).
  static const ArtifactOutcome& outcomeOf(const std::vector<ArtifactOutcome>& outcomes, double draw);
  /// Whether the action can still raise a point.
  bool canRaisePoints(const Artifact& artifact, std::string_view actionId) const;

 private:
  /// `entries` have an amount for each level; the last one holds for all levels that follow.
  Amounts costs(const Value& entries, int level) const;
  World& _world;
};

}  // namespace qel
