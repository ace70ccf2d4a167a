/*
 * Works out what a step in an artifact's growth costs and whether it may be taken. The step
 * methods return costs and refusal together, and a refusal of 0 lets the step pass. Amounts come
 * from the config by level and go through ConsumeSystem. For growth by actions, outcomes() turns
 * the table's ranges into chances, canRaisePoints() uses them to refuse an action that can raise
 * nothing, and outcomeOf() picks one by a random number. Nothing here changes the artifact.
 */
#include "qel/gameplay/artifact/model/ArtifactGrowth.h"

#include <algorithm>

#include "common/Steps.h"
#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/gameplay/develop/model/effect/ConsumeSystem.h"

namespace qel {

using namespace protocol::develop;

Amounts ArtifactGrowth::costs(const Value& entries, int level) const {
  const ConsumeSystem prices(_world);
  Amounts costs;
  for (const Value& entry : entries.items()) {
    const Value& amounts = entry["amount"];
    // An entry without amounts is left out, so the result can be shorter than `entries`, or empty.
    if (amounts.empty()) continue;
    const std::int64_t amount = stepAt(amounts, level).integer();
    costs.push_back(
        {entry["id"].text(), prices.getProduce(ConsumeEffectType::kArtifactPoint, entry["id"].view()).apply(amount)});
  }
  return costs;
}

// Growth by actions is priced by getTime(), other growth by getSubShowLevel() of the whole
// artifact. The price doesn't depend on which point or action is chosen.
Amounts ArtifactGrowth::nextCost(const Artifact& artifact) const {
  return costs(artifact.getConfig()["Consume"],
               artifact.growsBy() == ArtifactGrowsBy::Actions ? artifact.getTime() : artifact.getSubShowLevel());
}

GrowthStep ArtifactGrowth::stageStep(const Artifact& artifact) const {
  if (artifact.getLockState() == ArtifactLockState::kCanUp) return {};
  return {{}, artifact.isMaxStage() ? kLevelLimit : kConditionMissing};
}

GrowthStep ArtifactGrowth::pointStep(const Artifact& artifact, std::string_view pointId) const {
  const ArtifactPoint* point = artifact.getPointById(pointId);
  if (!point || artifact.growsBy() == ArtifactGrowsBy::Actions) return {{}, kBadRequest};
  // Growth by choice has one price for the whole artifact. Otherwise the point's own list for the
  // stage counts, at its present level. A step refused below keeps its costs.
  GrowthStep step{artifact.growsBy() == ArtifactGrowsBy::Choices
                      ? nextCost(artifact)
                      : costs(forStage(point->getConfig()["Cost"], artifact.getStage()), point->getLevel())};
  if (point->getLockState() == ArtifactPointLockState::kNotCanUp) step.refusal = kLevelLimit;
  if (point->getLockState() == ArtifactPointLockState::kLock) step.refusal = kLocked;
  return step;
}

GrowthStep ArtifactGrowth::actionStep(const Artifact& artifact, std::string_view actionId) const {
  const auto& actions = artifact.getBehaviorArray();
  if (std::ranges::find(actions, actionId) == actions.end()) return {{}, kBadRequest};
  if (artifact.getStage() == 0) return {{}, kLocked};
  return {nextCost(artifact), canRaisePoints(artifact, actionId) ? 0 : kLevelLimit};
}

GrowthStep ArtifactGrowth::resetStep(const Artifact& artifact) const {
  return {{{std::string(CurrencyIdKind::kDiamond), _world.config().constant("Arti_ResetPrice").integer()}},
          artifact.canRset() ? 0 : kConditionMissing};
}

GrowthStep ArtifactGrowth::soulStep(const Artifact& artifact, std::string_view soulId) const {
  const ArtifactSoul* soul = artifact.getSoulSlotById(soulId);
  if (!soul) return {{}, kBadRequest};
  if (soul->lockState == ArtifactSoulLockState::kUnLock) return {{}, kAlreadyDone};
  return {{}, soul->lockState == ArtifactSoulLockState::kCanUnlock ? 0 : kLocked};
}

GrowthStep ArtifactGrowth::soulResetStep(const Artifact& artifact) const {
  return {{{std::string(CurrencyIdKind::kDiamond), _world.config().constant("Arti_SoulResetPrice").integer()}},
          artifact.getActiveSoulCount() > 0 ? 0 : kAlreadyDone};
}

std::vector<ArtifactOutcome> ArtifactGrowth::outcomes(const Artifact& artifact, std::string_view actionId) const {
  // Only what the present stage can draw counts: a point that the action raises in another stage is no reason to pay.
  const std::string field = "Stage" + std::to_string(std::max(artifact.getStage(), 1)) + "Effect";
  std::vector<ArtifactOutcome> outcomes;
  // The table writes the upper end of each range, not its width.
  double below = 0;
  for (const Value& row : _world.config().getDataByNameIdAndKey("ArtifactAction", actionId, field).items()) {
    // Upper ends of 0.7 and 1 give the chances 0.7 and 0.3. This needs the rows in ascending order
    // of Rate.
    ArtifactOutcome& outcome = outcomes.emplace_back(ArtifactOutcome{row["Flag"].text(), row["Rate"].number() - below});
    below = row["Rate"].number();
    for (const auto& [id, levels] : row["Point"].members())
      if (const ArtifactPoint* point = artifact.getPointById(id); point && !point->isMax())
        outcome.points.emplace_back(id, levels.asInt());
    // Full points and ids that the artifact doesn't have were passed over above, so a row can end
    // up with nothing to raise. It keeps its chance, but counts as a failure.
    if (outcome.points.empty()) outcome.flag = "Failure";
  }
  return outcomes;
}

// Adds up the chances until they exceed `draw`: with 0.7 and 0.3, a draw of 0.69 gives the first
// outcome and 0.7 the second. The last one also catches a sum that rounding leaves just below 1.
// The list must not be empty.
const ArtifactOutcome& ArtifactGrowth::outcomeOf(const std::vector<ArtifactOutcome>& outcomes, double draw) {
  double bound = 0;
  for (const ArtifactOutcome& outcome : outcomes)
    if (draw < (bound += outcome.chance)) return outcome;
  return outcomes.back();
}

bool ArtifactGrowth::canRaisePoints(const Artifact& artifact, std::string_view actionId) const {
  return std::ranges::any_of(outcomes(artifact, actionId),
                             [](const ArtifactOutcome& outcome) { return !outcome.points.empty(); });
}

}  // namespace qel
