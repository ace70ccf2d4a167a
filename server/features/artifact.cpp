// Props: unpacking, growing, starting afresh, souls and the prizes of research.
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

std::string pathOf(const Artifact& artifact, std::string_view field) {
  return kDevelop + "artifacts." + artifact.getId() + "." + std::string(field);
}

int pay(PlayerData& player, const GrowthStep& step) { return step.refusal ? step.refusal : spend(player, step.costs); }

/// What was paid is written down, so that who starts afresh gets back just that.
int payToGrow(PlayerData& player, const Artifact& artifact, const GrowthStep& step) {
  if (const int code = pay(player, step)) return code;
  for (const Amount& cost : merged(step.costs))
    player.add(pathOf(artifact, "paid." + cost.id), static_cast<double>(cost.amount));
  return 0;
}

void raise(PlayerData& player, const ArtifactPoint& point, const Artifact& artifact, int levels) {
  player.set(pathOf(artifact, "artiPoints." + point.getId() + ".level"),
             std::min(point.getLevel() + levels, point.getMaxLevel()));
}

/// Three points that can still rise, by lot.
void offerPoints(PlayerData& player, const Artifact& artifact) {
  constexpr std::size_t kOffered = 3;
  if (artifact.growsBy() != ArtifactGrowsBy::Choices) return;
  std::vector<std::string> open;
  for (const auto& point : artifact.getPointArray())
    if (!point->isMax()) open.push_back(point->getId());
  Value offer = Value::map();
  while (!open.empty() && offer.size() < kOffered) {
    const auto drawn = open.begin() + player.world().random().random(static_cast<int>(open.size())) - 1;
    offer.set(std::to_string(offer.size()), *drawn);
    open.erase(drawn);
  }
  player.set(pathOf(artifact, "pointLvUpChoice"), offer);
}

void writeLogs(PlayerData& player, const Artifact& artifact) {
  for (const std::string& entry : artifact.dueLogs())
    player.set(pathOf(artifact, "artiLogs." + entry + ".time"), player.world().serverMillis() / 1000);
}

Answer raisePoint(Request request, const Artifact& artifact) {
  PlayerData& player = request.player;
  const std::string pointId = request.params["pointId"].text();
  if (const int code = payToGrow(player, artifact, ArtifactGrowth(player.world()).pointStep(artifact, pointId)))
    return Answer::refuse(code);
  const ArtifactPoint& point = *artifact.getPointById(pointId);
  if (artifact.growsBy() == ArtifactGrowsBy::Choices && point.getSubShowLevel() == 0)
    player.set(pathOf(artifact, "pos." + std::to_string(player.at(pathOf(artifact, "pos")).size())), pointId);
  raise(player, point, artifact, 1);
  player.did({DeedKind::kArtifact, 1, {artifact.getId()}});
  offerPoints(player, artifact);
  return {};
}

Answer nextStage(Request request, const Artifact& artifact) {
  PlayerData& player = request.player;
  if (const int code = pay(player, ArtifactGrowth(player.world()).stageStep(artifact))) return Answer::refuse(code);
  player.set(pathOf(artifact, "timeBefore"), artifact.getTime());
  player.remove(pathOf(artifact, "artiPoints"));
  player.remove(pathOf(artifact, "paid"));
  player.set(pathOf(artifact, "stage"), artifact.getStage() + 1);
  offerPoints(player, artifact);
  return {};
}

/// Gives what is ready among these.
Rewards takeEarned(PlayerData& player, const Artifact& artifact, const std::vector<ArtifactReward>& rewards) {
  std::vector<Rewards> given;
  for (const ArtifactReward& reward : rewards) {
    if (reward.state != ArtifactRewardState::kCanGet) continue;
    player.set(pathOf(artifact, "rewards." + std::to_string(reward.stage) + "." + std::to_string(reward.rate)),
               static_cast<int>(ArtifactRewardState::kHasGet));
    given.push_back(readFields<Rewards>(giveReward(player, reward.id)));
  }
  return RewardSystem::mergeRewards(given);
}

Answer reset(Request request, const Artifact& artifact) {
  PlayerData& player = request.player;
  const Amounts back = artifact.getPaid();
  if (const int code = pay(player, ArtifactGrowth(player.world()).resetStep(artifact))) return Answer::refuse(code);
  // What was earned stays earned. The first prize is open without any work.
  std::vector<ArtifactReward> prizes = artifact.getRewardListByStage();
  std::erase_if(prizes, [](const ArtifactReward& prize) { return prize.rate == 0; });
  const Rewards earned = takeEarned(player, artifact, prizes);
  player.set(pathOf(artifact, "time"), artifact.getTimeBefore());
  player.remove(pathOf(artifact, "artiPoints"));
  player.remove(pathOf(artifact, "paid"));
  if (artifact.getStage() <= 1) player.remove(pathOf(artifact, "pos"));  // later coats stand on what is revealed
  offerPoints(player, artifact);
  return Value::map(
      {{"rewards", writeFields(RewardSystem::mergeRewards({readFields<Rewards>(give(player, back)), earned}))}});
}

Answer act(Request request, const Artifact& artifact) {
  PlayerData& player = request.player;
  const ArtifactGrowth growth(player.world());
  const std::string action = request.params["actionId"].text();
  if (const int code = payToGrow(player, artifact, growth.actionStep(artifact, action))) return Answer::refuse(code);
  const auto outcomes = growth.outcomes(artifact, action);
  const ArtifactOutcome& drawn = ArtifactGrowth::drawn(outcomes, player.world().random().rand());
  Value raised = Value::map();
  for (const auto& [id, levels] : drawn.points) {
    const ArtifactPoint* point = artifact.getPointById(id);
    if (!point || point->isMax()) continue;
    raise(player, *point, artifact, levels);
    raised.set(id, levels);
  }
  player.add(pathOf(artifact, "time"), 1);
  player.did({DeedKind::kArtifact, 1, {artifact.getId()}});
  return Value::map({{"Flag", drawn.flag}, {"Point", raised}});
}

Answer activateSoul(Request request, const Artifact& artifact) {
  const std::string soul = request.params["soulId"].text();
  if (const int code = pay(request.player, ArtifactGrowth(request.player.world()).soulStep(artifact, soul)))
    return Answer::refuse(code);
  request.player.set(pathOf(artifact, "artiSouls." + soul), 1);
  return {};
}

Answer resetSouls(Request request, const Artifact& artifact) {
  const std::string soul = request.params["soulId"].text();
  if (!soul.empty()) {
    const ArtifactSoul* slot = artifact.getSoulSlotById(soul);
    if (!slot || slot->lockState != ArtifactSoulLockState::kUnLock) return Answer::refuse(kBadRequest);
  }
  if (const int code = pay(request.player, ArtifactGrowth(request.player.world()).soulResetStep(artifact)))
    return Answer::refuse(code);
  request.player.remove(pathOf(artifact, soul.empty() ? "artiSouls" : "artiSouls." + soul));
  return {};
}

/// Everything asked for has to be earned and untaken, or nothing is given.
Answer claim(PlayerData& player, const Artifact& artifact, const std::vector<ArtifactReward>& rewards) {
  if (rewards.empty()) return Answer::refuse(kConditionMissing);
  for (const ArtifactReward& reward : rewards)
    if (reward.state != ArtifactRewardState::kCanGet)
      return Answer::refuse(reward.state == ArtifactRewardState::kHasGet ? kAlreadyDone : kConditionMissing);
  return Value::map({{"rewards", writeFields(takeEarned(player, artifact, rewards))}});
}

template <class Wanted>
std::vector<ArtifactReward> pick(const std::vector<ArtifactReward>& from, Wanted wanted) {
  std::vector<ArtifactReward> picked;
  std::copy_if(from.begin(), from.end(), std::back_inserter(picked), wanted);
  return picked;
}

Answer claimByIds(Request request, const Artifact& artifact) {
  const Value& ids = request.params["rewardIds"];
  std::vector<ArtifactReward> all = artifact.getOneGetRewards();
  for (ArtifactReward& reward : artifact.getRewardListByStage()) all.push_back(std::move(reward));
  return claim(request.player, artifact, pick(all, [&](const ArtifactReward& reward) {
                 return std::any_of(ids.items().begin(), ids.items().end(),
                                    [&](const Value& id) { return id.view() == reward.id; });
               }));
}

}  // namespace

namespace features {

void artifact(Server& server) {
  const auto handle = [&](int opcode, std::function<Answer(Request, const Artifact&)> work) {
    server.handle(opcode, [work = std::move(work)](Request request) {
      World& world = request.player.world();
      const Artifact* artifact = world.get<ArtifactList>().getArtifactById(request.params["id"].text());
      if (!artifact) return Answer::refuse(kBadRequest);
      if (!SystemKeeper(world).isUnlock("Artifact_System")) return Answer::refuse(kLocked);
      Answer answer = work(request, *artifact);
      if (answer.resCode == GS_SUCCESS) writeLogs(request.player, *artifact);
      return answer;
    });
  };
  handle(kUpArtifactPoint, raisePoint);
  handle(kUpArtifact, nextStage);
  handle(kRsetArtifact, reset);
  handle(kUpArtifactIlvana, act);
  handle(kUnlockSoul, activateSoul);
  handle(kRsetSoul, resetSouls);
  handle(kArtiRewards, claimByIds);
  handle(kHistoryRewards, [](Request request, const Artifact& artifact) {
    return claim(request.player, artifact, artifact.getOneGetRewards());
  });
}

}  // namespace features
}  // namespace qel
