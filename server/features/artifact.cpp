// Artifacts, which players know as Props: growing, resetting, souls and rewards.
#include "protocol/artifact.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/gameplay/artifact/model/ArtifactGrowth.h"
#include "qel/gameplay/artifact/model/ArtifactList.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "server/core/Goods.h"
#include "server/core/Server.h"

namespace qel {
namespace {

using namespace protocol::artifact;
using namespace protocol::develop;

// The field may itself be a path, such as "paid." and the id of a cost. Removing "paid" thus
// clears all the costs noted below it.
std::string pathOf(const Artifact& artifact, std::string_view field) {
  return kDevelop + "artifacts." + artifact.getId() + "." + std::string(field);
}

// A step's own refusal comes first, and then nothing is spent. The result is 0 when the costs were
// paid, else the code to refuse with.
int pay(PlayerData& player, const GrowthStep& step) { return step.refusal ? step.refusal : spend(player, step.costs); }

/// Pays for a step of growth, and notes its costs in the player's data, because a reset gives them back.
int payAndNote(PlayerData& player, const Artifact& artifact, const GrowthStep& step) {
  if (const int code = pay(player, step)) return code;
  // Costs with the same id are added up first. The notes grow from step to step: 30 and later 50
  // make 80 to give back.
  for (const Amount& cost : merged(step.costs))
    player.add(pathOf(artifact, "paid." + cost.id), static_cast<double>(cost.amount));
  return 0;
}

// Raises a point, but not above its maximum: level 8 with 5 more and a maximum of 10 becomes 10.
void addLevels(PlayerData& player, const ArtifactPoint& point, const Artifact& artifact, int levels) {
  player.set(pathOf(artifact, "artiPoints." + point.getId() + ".level"),
             std::min(point.getLevel() + levels, point.getMaxLevel()));
}

/// Offers three random points that can still rise, if the artifact grows by such choices.
void offerPoints(PlayerData& player, const Artifact& artifact) {
  constexpr std::size_t kOffered = 3;
  if (artifact.growsBy() != ArtifactGrowsBy::Choices) return;
  std::vector<std::string> open;
  for (const auto& point : artifact.getPointArray())
    if (!point->isMax()) open.push_back(point->getId());
  // Starts empty, so an old offer is replaced even when no point can rise any more.
  Value offer = Value::map();
  while (!open.empty() && offer.size() < kOffered) {
    // The random number counts from 1, hence the subtraction. Each drawn point is erased below, so
    // an offer has no point twice; with only two open points it has two.
    const auto outcome = open.begin() + player.world().random().random(static_cast<int>(open.size())) - 1;
    offer.set(std::to_string(offer.size()), *outcome);
    open.erase(outcome);
  }
  player.set(pathOf(artifact, "pointLvUpChoice"), offer);
}

// Stamps each entry that has become due with the server's time in whole seconds, so 12345
// milliseconds are stored as 12.
void addDueLogs(PlayerData& player, const Artifact& artifact) {
  for (const std::string& entry : artifact.dueLogs())
    player.set(pathOf(artifact, "artiLogs." + entry + ".time"), player.world().serverMillis() / 1000);
}

int raisePoint(PlayerData& player, const Artifact& artifact, const RaisePoint& asked) {
  if (const int code = payAndNote(player, artifact, ArtifactGrowth(player.world()).pointStep(artifact, asked.pointId)))
    return code;
  // The dereference depends on pointStep() refusing an id that the artifact doesn't have.
  const ArtifactPoint& point = *artifact.getPointById(asked.pointId);
  // A point that is chosen for the first time gets the next free position: with two there already,
  // it is stored as "pos.2". This has to be asked before addLevels() changes the level.
  if (artifact.growsBy() == ArtifactGrowsBy::Choices && point.getSubShowLevel() == 0)
    player.set(pathOf(artifact, "pos." + std::to_string(player.at(pathOf(artifact, "pos")).size())), asked.pointId);
  addLevels(player, point, artifact, 1);
  player.did({DeedKind::kArtifact, 1, {artifact.getId()}});
  // Follows the new level, because points at their maximum are left out of the offer.
  offerPoints(player, artifact);
  return 0;
}

int nextStage(PlayerData& player, const Artifact& artifact, const ArtifactRequest&) {
  // Paid without a note, so a later reset doesn't give back the price of a stage.
  if (const int code = pay(player, ArtifactGrowth(player.world()).stageStep(artifact))) return code;
  // Remembers where the new stage starts, for reset(). If time is 40 here and 15 actions follow, a
  // reset goes from 55 back to 40. The points and the noted costs start anew, but "pos" stays.
  player.set(pathOf(artifact, "timeBefore"), artifact.getTime());
  player.remove(pathOf(artifact, "artiPoints"));
  player.remove(pathOf(artifact, "paid"));
  player.set(pathOf(artifact, "stage"), artifact.getStage() + 1);
  offerPoints(player, artifact);
  return 0;
}

/// Gives those of the rewards that are ready, and returns them.
Rewards giveEarned(PlayerData& player, const Artifact& artifact, const std::vector<ArtifactReward>& rewards) {
  std::vector<Rewards> given;
  for (const ArtifactReward& reward : rewards) {
    if (reward.state != ArtifactRewardState::kCanGet) continue;
    // Marked as taken before it is given, each under its own stage and rate: the one for stage 2
    // at 50 percent is "rewards.2.50". Rewards that aren't ready are skipped without an error;
    // giveAll() is for callers that need all or nothing.
    player.set(pathOf(artifact, "rewards." + std::to_string(reward.stage) + "." + std::to_string(reward.rate)),
               static_cast<int>(ArtifactRewardState::kHasGet));
    given.push_back(readFields<Rewards>(giveReward(player, reward.id)));
  }
  return RewardSystem::mergeRewards(given);
}

AnswerTo<Given> reset(PlayerData& player, const Artifact& artifact, const ArtifactRequest&) {
  // Read first, because the notes are removed below. The refund is given only at the end, so the
  // player must be able to pay for the reset without it.
  const Amounts back = artifact.getPaid();
  if (const int code = pay(player, ArtifactGrowth(player.world()).resetStep(artifact))) return code;
  // Rewards that were earned are given before the reset. The one for 0 percent comes without any progress, so it waits.
  std::vector<ArtifactReward> stageRewards = artifact.getRewardListByStage();
  std::erase_if(stageRewards, [](const ArtifactReward& reward) { return reward.rate == 0; });
  const Rewards earned = giveEarned(player, artifact, stageRewards);
  // Goes back to the beginning of this stage, not to 0; the progress of earlier stages remains.
  player.set(pathOf(artifact, "time"), artifact.getTimeBefore());
  player.remove(pathOf(artifact, "artiPoints"));
  player.remove(pathOf(artifact, "paid"));
  // Later stages need the points that the first one has revealed.
  if (artifact.getStage() <= 1) player.remove(pathOf(artifact, "pos"));
  offerPoints(player, artifact);
  return Given{writeFields(RewardSystem::mergeRewards({readFields<Rewards>(give(player, back)), earned}))};
}

AnswerTo<ActionResult> doAction(PlayerData& player, const Artifact& artifact, const DoAction& asked) {
  const ArtifactGrowth growth(player.world());
  if (const int code = payAndNote(player, artifact, growth.actionStep(artifact, asked.actionId))) return code;
  const auto outcomes = growth.outcomes(artifact, asked.actionId);
  // A single random number picks one outcome, and all the points of that outcome rise together.
  const ArtifactOutcome& outcome = ArtifactGrowth::outcomeOf(outcomes, player.world().random().rand());
  ActionResult result{outcome.flag, {}};
  for (const auto& [id, levels] : outcome.points) {
    addLevels(player, *artifact.getPointById(id), artifact, levels);
    // The answer tells the levels of the outcome, while addLevels() may store fewer at a point's
    // maximum.
    result.levels[id] = levels;
  }
  // Time counts actions, one for each.
  player.add(pathOf(artifact, "time"), 1);
  player.did({DeedKind::kArtifact, 1, {artifact.getId()}});
  return result;
}

int activateSoul(PlayerData& player, const Artifact& artifact, const ActivateSoul& asked) {
  // Not noted either, so reset() neither returns this price nor touches the souls.
  if (const int code = pay(player, ArtifactGrowth(player.world()).soulStep(artifact, asked.soulId))) return code;
  player.set(pathOf(artifact, "artiSouls." + asked.soulId), 1);
  return 0;
}

int resetSouls(PlayerData& player, const Artifact& artifact, const ResetSouls& asked) {
  // Without an id, or with an empty one, all the souls are reset. The price doesn't depend on
  // which of the two was asked.
  const std::string soul = asked.soulId.value_or("");
  if (!soul.empty()) {
    // A single soul needs an unlocked slot. This is checked before paying, so a bad request costs
    // nothing.
    const ArtifactSoul* slot = artifact.getSoulSlotById(soul);
    if (!slot || slot->lockState != ArtifactSoulLockState::kUnLock) return kBadRequest;
  }
  if (const int code = pay(player, ArtifactGrowth(player.world()).soulResetStep(artifact))) return code;
  player.remove(pathOf(artifact, soul.empty() ? "artiSouls" : "artiSouls." + soul));
  return 0;
}

/// Gives all these rewards; or none, when one of them isn't earned or was already taken.
AnswerTo<Given> giveAll(PlayerData& player, const Artifact& artifact, const std::vector<ArtifactReward>& rewards) {
  if (rewards.empty()) return kConditionMissing;
  // Checks the whole list before anything is given. The first reward that isn't ready decides the
  // code.
  for (const ArtifactReward& reward : rewards)
    if (reward.state != ArtifactRewardState::kCanGet)
      return reward.state == ArtifactRewardState::kHasGet ? kAlreadyDone : kConditionMissing;
  return Given{writeFields(giveEarned(player, artifact, rewards))};
}

AnswerTo<Given> takeRewards(PlayerData& player, const Artifact& artifact, const TakeRewards& asked) {
  std::vector<ArtifactReward> wanted = artifact.getOneGetRewards();
  for (ArtifactReward& reward : artifact.getRewardListByStage()) wanted.push_back(std::move(reward));
  // Keeps only what the player asked for. Ids that match nothing are ignored, but if none match,
  // the empty list makes giveAll() refuse.
  std::erase_if(wanted, [&](const ArtifactReward& reward) {
    return std::ranges::find(asked.rewardIds, reward.id) == asked.rewardIds.end();
  });
  return giveAll(player, artifact, wanted);
}

AnswerTo<Given> takeEarlierRewards(PlayerData& player, const Artifact& artifact, const ArtifactRequest&) {
  return giveAll(player, artifact, artifact.getOneGetRewards());
}

/// Handles a request about an artifact: `handler` gets the artifact. Afterwards its research log gets the entries that
/// its new progress has reached.
template <class Params, class Reply, class Handler>
void handleArtifact(Server& server, const Ask<Params, Reply>& ask, Handler handler) {
  // The handler is copied into the lambda, which outlives this call. It runs only for an artifact
  // that exists and while the system is unlocked, so the handlers don't check either.
  server.handle(ask, [handler](PlayerData& player, const Params& asked) -> AnswerTo<Reply> {
    const Artifact* artifact = player.world().get<ArtifactList>().getArtifactById(asked.id);
    if (!artifact) return kBadRequest;
    if (!SystemKeeper(player.world()).isUnlock("Artifact_System")) return kLocked;
    AnswerTo<Reply> answer = handler(player, *artifact, asked);
    // Asked after the handler, whose changes may have made entries due; a refused request adds
    // none.
    if (answer.resCode == GS_SUCCESS) addDueLogs(player, *artifact);
    return answer;
  });
}

}  // namespace

namespace features {

// Handlers that return an int give a code, with 0 for success; the others return a whole answer.
// Both become the AnswerTo that handleArtifact() examines.
void artifact(Server& server) {
  handleArtifact(server, kUpArtifactPoint, raisePoint);
  handleArtifact(server, kUpArtifact, nextStage);
  handleArtifact(server, kRsetArtifact, reset);
  handleArtifact(server, kUpArtifactIlvana, doAction);
  handleArtifact(server, kUnlockSoul, activateSoul);
  handleArtifact(server, kRsetSoul, resetSouls);
  handleArtifact(server, kArtiRewards, takeRewards);
  handleArtifact(server, kHistoryRewards, takeEarlierRewards);
}

}  // namespace features
}  // namespace qel
