/*
 * Answers questions about the player's artifacts, such as names and red points, and sends the
 * requests that change them. The questions are worked out anew from the artifacts, the bag and the
 * config at each call; only the log entries already seen are kept as notes. A request goes through
 * DevelopService, and its answer is passed on as events, as a callback, or both. What has to be
 * compared with the new state, such as the player's or a hero's combat value, is read before the
 * request is sent.
 */
#include "qel/gameplay/artifact/controller/ArtifactSystem.h"

#include <algorithm>
#include <tuple>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "engine/Scheduler.h"
#include "engine/Stage.h"
#include "protocol/artifact.h"
#include "qel/base/Then.h"
#include "qel/gameplay/develop/DevelopService.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/utils/LocalStorage.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"

namespace qel {

using namespace protocol::artifact;

// Stages count from 1 and the list of text keys from 0, so stage 3 takes the key at index 2. Stage
// 0 gets the same text as stage 1.
std::string ArtifactSystem::getStageName(int stage, std::string_view name) const {
  const Value& keys = world().config().constant("Arti_Qulaity_Text");
  return text(keys.at(static_cast<std::size_t>(std::max(stage, 1) - 1)).view(), Value::map({{"name", name}}));
}

// Joins the two parts of the name with a dot if there is a second one. Only an artifact that can
// go up in stage gets the stage's text around its name.
std::string ArtifactSystem::getName(const Artifact& artifact) const {
  const std::string second = artifact.getName(2);
  const std::string name = artifact.getName() + (second.empty() ? "" : "·" + second);
  return artifact.canUpStage() ? getStageName(artifact.getStage(), name) : name;
}

int ArtifactSystem::getAllAirtifactPointLevel() const {
  int sum = 0;
  for (const auto& artifact : getArtifactList()) sum += artifact->getSubShowLevel();
  return sum;
}

bool ArtifactSystem::hasRedPoint() const {
  const auto& all = getArtifactList();
  return std::ranges::any_of(
      all, [this](const auto& artifact) { return !artifact->getLock() && checkRedPointById(artifact->getId()); });
}

// The first two checks can rule out a red point whatever the artifact offers: the system must be
// unlocked and the player must have the level from ShowCondition. After that a single reason is
// enough, be it a reward, an unlock, a rise, a soul or an affordable level.
bool ArtifactSystem::checkRedPointById(std::string_view id) const {
  const Artifact* artifact = getArtifactById(id);
  if (!artifact || !SystemKeeper(world()).isUnlock("Artifact_System")) return false;
  if (get<DevelopSystem>().getPlayerLevel() < artifact->getConfig()["ShowCondition"]["PLAYER"].integer()) return false;
  return !artifact->getOneGetRewards().empty() || artifact->hasStageRewardToGet() || artifact->canUnLock() ||
         artifact->canUp() || artifact->hasActiveSoul() || checkLevelUpRedPointById(id);
}

bool ArtifactSystem::checkLevelUpRedPointById(std::string_view id) const {
  const Artifact* artifact = getArtifactById(id);
  if (!artifact || !artifact->isUnLock() || artifact->getAllPointLvMax()) return false;
  // The least number of artifact currency for which a red point is worth showing, set for each
  // artifact. If it is 100 and the bag holds 99, there is no red point, even if the next step
  // costs less. An artifact without an entry never gets this red point.
  const Value& from = world().config().constant("ArtifactTipsNum_01")[id];
  const Bag& bag = world().get<Bag>();
  if (from.isNull() || bag.count(CurrencyIdKind::kArtifact) < from.integer()) return false;
  const ArtifactGrowth growth(world());
  // An artifact that grows by actions has one next cost for the whole of it. For the others, the
  // point that getCanLevelupPointId() suggests decides.
  return artifact->growsBy() == ArtifactGrowsBy::Actions
             ? bag.covers(growth.nextCost(*artifact))
             : growth.pointStep(*artifact, getCanLevelupPointId(*artifact)).possible(bag);
}

// Picks the point with the smallest rank. The importance is negated so that the highest comes
// first, and 999 is meant to put points that can rise before the other states. Among equals the
// lower level wins, then the lower position: of two points that can rise, at levels 3 and 2, it is
// the one at level 2. Without points the id is empty.
std::string ArtifactSystem::getCanLevelupPointId(const Artifact& artifact) const {
  const ArtifactPoint* best = nullptr;
  const auto rank = [](const ArtifactPoint& point) {
    const ArtifactPointShowState state = point.getShowState();
    const int importance = state == ArtifactPointShowState::kCanUp ? 999 : static_cast<int>(state);
    return std::tuple(-importance, point.getLevel(), point.getPosition());
  };
  for (const auto& point : artifact.getPointArray())
    if (!best || rank(*point) < rank(*best)) best = point.get();
  return best ? best->getId() : std::string();
}

// The key under which an entry is noted as seen. With another prefix, the notes already stored
// would no longer be found.
std::string ArtifactSystem::logKey(std::string_view logId) const { return "artifactRedPointTag3" + std::string(logId); }
bool ArtifactSystem::hasRedPointByLogId(std::string_view logId) const {
  // The note says that the entry was seen, so the red point is its opposite.
  return !notesOf(client()).boolean(logKey(logId));
}
void ArtifactSystem::setArtifactLogRedPointState(std::string_view logId) { notesOf(client()).set(logKey(logId), true); }

bool ArtifactSystem::hasRedPointByArtifactLog(const Artifact& artifact) const {
  const auto& log = artifact.getArtifactLog();
  return std::ranges::any_of(log, [this](const auto& entry) { return hasRedPointByLogId(entry.id); });
}
bool ArtifactSystem::hasRedPointByLogList() const {
  const auto& all = getArtifactList();
  return std::ranges::any_of(all, [this](const auto& one) { return hasRedPointByArtifactLog(*one); });
}
bool ArtifactSystem::hasLog() const {
  const auto& all = getArtifactList();
  return std::ranges::any_of(all, [](const auto& one) { return !one->getArtifactLog().empty(); });
}

// Records the hero as he is now, so it must be called before the request that may change him.
// Without an artifact or a hero, heroId stays empty, and requestUpArtifactIlvana() relies on that
// to skip the popup.
ArtifactPointRaised ArtifactSystem::heroBefore(const std::string& id, const std::string& pointId) const {
  ArtifactPointRaised raised{.artifactId = id, .pointId = pointId};
  const Artifact* artifact = getArtifactById(id);
  // Despite its name, hasUpRareityHero() yields the id by which the hero is looked up.
  const Hero* hero = artifact ? world().get<HeroList>().getHeroById(artifact->hasUpRareityHero()) : nullptr;
  if (!hero) return raised;
  raised.heroId = hero->getId();
  raised.rare = hero->getRareity();
  raised.combat = hero->getCombat();
  return raised;
}

void ArtifactSystem::requestUpArtifactPoint(const std::string& id, const std::string& pointId,
                                            std::function<void()> done) {
  // A held button repeats this, and nothing covers the screen meanwhile, so each step waits for the answer to the last.
  if (std::exchange(_isRaising, true)) return;
  // Saved while the combat value is still the old one. The requests that raise or unlock something
  // do this, those that reset something don't.
  get<DevelopSystem>().savePlayerCombat();
  get<DevelopService>().ask(kUpArtifactPoint, {id, pointId},
                            bind([this, raised = heroBefore(id, pointId), done = std::move(done)](const Nothing&) {
                              // Comes first, so that a listener or `done` can already ask for the
                              // next step. The callback for a failure resets it too, or else no
                              // point could be raised again.
                              _isRaising = false;
                              GuideAgent& guide = get<StoryDirector>().getGuideAgent();
                              if (raised.pointId == "ArtiPoint_1_1") guide.saveGuideStep({"guide_artifact_1"});
                              if (raised.pointId == "ArtiPoint_1_2")
                                guide.saveGuideStep({"guide_artifact_2", "artifactGuide"});
                              const ArtifactPoint* point =
                                  getArtifactById(raised.artifactId)->getPointById(raised.pointId);
                              // A level of exactly 1 after the rise means that the point has just
                              // been opened. That sends both events, later levels only the second.
                              if (point && point->getSubShowLevel() == 1) dispatch(EVT_ARTIFACTPOINT_UNLOCK);
                              dispatch(EVT_ARTIFACTPOINT_LEVELUP, raised);
                              if (done) done();
                            }),
                            bind([this] { _isRaising = false; }), Service::Waiting::Late);
}

// Sends the same request as any other rise. requestUpArtifact() dispatches no events itself, so
// they are sent from the callback here.
void ArtifactSystem::requestLcokArtifact(const std::string& id) {
  requestUpArtifact(id, [this] {
    get<StoryDirector>().getGuideAgent().saveGuideStep({"guide_artifact_unlock"});
    dispatch(EVT_ARTIFACT_UNLOCK);
    dispatch(EVT_ARTIFACT_UP);
  });
}

void ArtifactSystem::requestUpArtifact(const std::string& id, std::function<void()> done) {
  get<DevelopSystem>().savePlayerCombat();
  get<DevelopService>().ask(kUpArtifact, {id}, bind(then(std::move(done))));
}

void ArtifactSystem::requestRsetArtifact(const std::string& id) {
  // The first event only tells that the points are reset; the second carries what was given back.
  get<DevelopService>().ask(kRsetArtifact, {id}, bind([this](const Given& given) {
                              dispatch(EVT_ARTIFACTPOINT_RSET);
                              dispatch(EVT_ARTIFACT_RSET, {given.rewards.read()});
                            }));
}

void ArtifactSystem::requestUnlockSoul(const std::string& id, const std::string& soulId) {
  get<DevelopSystem>().savePlayerCombat();
  get<DevelopService>().ask(kUnlockSoul, {id, soulId},
                            bind([this](const Nothing&) { dispatch(EVT_ARTIFACTSOUL_UNLOCK); }));
}

void ArtifactSystem::requestRsetSoul(const std::string& id, const std::string& soulId) {
  get<DevelopService>().ask(kRsetSoul, {id, soulId}, bind([this](const Nothing&) { dispatch(EVT_ARTIFACTSOUL_RSET); }));
}

// Makes the shared answer for both kinds of reward requests, so listeners get the same event and
// can't tell from it which one was sent.
std::function<void(const Given&)> ArtifactSystem::announceRewards() {
  return bind([this](const Given& given) { dispatch(EVT_GETARTIFACT_REWARD, {given.rewards.read()}); });
}
void ArtifactSystem::getHistoryRewards(const std::string& id) {
  get<DevelopService>().ask(kHistoryRewards, {id}, announceRewards());
}
void ArtifactSystem::requestArtiRewards(const std::string& id, const std::vector<std::string>& rewardIds) {
  get<DevelopService>().ask(kArtiRewards, {id, rewardIds}, announceRewards());
}

void ArtifactSystem::requestUpArtifactIlvana(const std::string& id, const std::string& actionId,
                                             std::function<void(const std::string& flag)> done) {
  get<DevelopSystem>().savePlayerCombat();
  get<DevelopService>().ask(
      kUpArtifactIlvana, {id, actionId},
      bind([this, id, raised = heroBefore(id, {}), done = std::move(done)](const ActionResult& acted) {
        dispatch(EVT_ARTIFACTILVANALEVELUP_SUCC, {id, acted.flag});
        if (done) done(acted.flag);
        const Artifact* artifact = getArtifactById(id);
        // The popup is only for the step that completes the artifact, and only if it has a hero.
        // The artifact is looked up again to judge it by its state after the answer.
        if (!artifact || !artifact->getAllPointLvMax() || raised.heroId.empty()) return;
        // Seconds in which the player sees the last step's result, before the hero's popup opens.
        constexpr float kBeforePopup = 0.6f;
        keep(client().stage().scheduler().after(
            kBeforePopup, [this, raised] { dispatch(EVT_ARTIFACTILVANACHECKPOPRATE_SUCC, raised); }));
      }));
}

}  // namespace qel
