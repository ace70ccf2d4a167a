/*
 * Builds an artifact from its config row, takes over the player's progress and derives from both
 * what is open, earned and in effect. The constructor sets up points, souls and actions once;
 * synchronize then replaces the changing state and ends by handing the current skills to the
 * effect. Nearly all other methods compute their answer from that state at each call, with the
 * stage as the pivot: stages before it count as full, and the points' levels belong to it alone.
 * getSkills feeds both the effect and the sums of attributes, so the two rest on the same list.
 */
#include "qel/gameplay/artifact/model/Artifact.h"

#include <algorithm>

#include "common/Steps.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/artifact/model/ArtifactCondition.h"
#include "qel/gameplay/develop/model/Paid.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"

namespace qel {
namespace {

// A type that isn't listed here grows by points, so a new type with another way to grow needs its
// own case.
ArtifactGrowsBy growthOf(RowOf<"ArtifactMain"> config) {
  switch (static_cast<ArtifactType>(config["ArtiType"].integer())) {
    case ArtifactType::kPemiroa:
      return ArtifactGrowsBy::Choices;
    case ArtifactType::kIlvana:
    case ArtifactType::kMirenda:
      return ArtifactGrowsBy::Actions;
    default:
      return ArtifactGrowsBy::Points;
  }
}

// A free function of the config row, because the constructor needs the answer while it is still
// initializing members.
std::string_view sourceOf(RowOf<"ArtifactMain"> config) {
  return growthOf(config) == ArtifactGrowsBy::Choices ? AttrSystemName::kArtifactPemiroaPoint
                                                      : AttrSystemName::kArtifactPoint;
}

/// {"0": "a", "1": "b"} as a list.
std::vector<std::string> byPlace(const Value& places) {
  // Reads the keys by number, so "2" comes before "10" whatever order the map has. The keys must
  // run from 0 without gaps: with only "0" and "2" the size is 2, and "2" would never be read.
  std::vector<std::string> ids;
  for (std::size_t place = 0; place < places.size(); ++place) ids.push_back(places[std::to_string(place)].text());
  return ids;
}

}  // namespace

// Members are initialized in the order of their declaration, and this relies on it: the row is
// looked up by _id, and _effect needs the row to choose its source. Keep _effect declared after
// _config.
Artifact::Artifact(World& world, std::string id)
    : _world(world),
      _id(std::move(id)),
      _config(world.config().requireRow<"ArtifactMain">(_id)),
      _effect(world, sourceOf(_config), _id) {
  const char* table = growsBy() == ArtifactGrowsBy::Choices ? "ArtifactPemiroa" : "ArtifactPoint";
  for (const Value& point : _config["ArtiContent"].items())
    _points.push_back(
        std::make_unique<ArtifactPoint>(*this, point.text(), world.config().requireRecordById(table, point.view())));
  // The size is read before the soul is added, so the first soul gets index 1.
  for (const Value& soul : _config["ArtiSoul"].items())
    _souls.push_back(
        {soul.text(), world.config().requireRow<"ArtifactSoul">(soul.view()), static_cast<int>(_souls.size()) + 1});
  for (const std::string& action : world.config().getKeysOfTable("ArtifactAction"))
    if (world.config().row<"ArtifactAction">(action)["Artifact"].view() == _id) _actions.push_back(action);
}

ArtifactGrowsBy Artifact::growsBy() const { return growthOf(_config); }

std::string Artifact::getName(int index) const {
  const Value& key = _config["Name"].at(static_cast<std::size_t>(index - 1));
  return key.isNull() ? std::string() : _world.strings().get(key.view());
}
std::string Artifact::getDesc() const { return _world.strings().get(_config["Desc"].view()); }
std::string Artifact::getLongDesc() const { return _world.strings().get(_config["LongDesc"].view()); }

// The entry at the present stage leads to the next one: entry 0 unlocks the artifact, entry 1
// leads from stage 1 to stage 2. A stage without its own entry uses entry 0.
const Value& Artifact::getUnLockCond() const {
  const Value& own = _config["Unlock"].at(static_cast<std::size_t>(_stage));
  return own.isNull() ? _config["Unlock"].at(0) : own;
}

// The cheap checks come first: at the last stage, or with a point that isn't full, the conditions
// don't matter. kLock is left for stage 0, so an unlocked artifact that can't rise gives
// kNotCanUp.
ArtifactLockState Artifact::getLockState() const {
  if (_stage > 0 && (_stage >= stages() || !getAllPointLvMax())) return ArtifactLockState::kNotCanUp;
  if (isReached(artifactConditions(_world, *this))) return ArtifactLockState::kCanUp;
  return _stage > 0 ? ArtifactLockState::kNotCanUp : ArtifactLockState::kLock;
}

// The stage is checked because a locked artifact must not count as full. Without any points, an
// unlocked artifact does.
bool Artifact::getAllPointLvMax() const {
  return _stage > 0 && std::ranges::all_of(_points, [](const auto& point) { return point->isMax(); });
}

bool Artifact::canRset() const {
  return _stage > 0 && !getAllPointLvMax() &&
         std::ranges::any_of(_points, [](const auto& point) { return point->getLevel() > 0; });
}

ArtifactPoint* Artifact::getPointById(std::string_view id) const {
  for (const auto& point : _points)
    if (point->getId() == id) return point.get();
  return nullptr;
}

int Artifact::getSubShowLevel() const {
  int sum = 0;
  for (const auto& point : _points) sum += point->getSubShowLevel();
  return sum;
}

// The division rounds down, so 299 of 300 levels give 99, and 100 means that no level is left. A
// locked artifact or one without levels gives 0 and avoids a division by zero.
int Artifact::getProgress() const {
  int level = 0, most = 0;
  for (const auto& point : _points) {
    level += point->getLevel();
    most += point->getMaxLevel();
  }
  return _stage && most ? level * 100 / most : 0;
}

bool Artifact::isOffered(std::string_view pointId) const {
  return std::ranges::find(_offeredPoints, pointId) != _offeredPoints.end();
}

const ArtifactPoint* Artifact::getUnLockPoint(int place) const {
  // Place 0 wraps around to the largest index and so fails the range check, which gives null.
  const auto index = static_cast<std::size_t>(place - 1);
  return index < _raisedPoints.size() ? getPointById(_raisedPoints[index]) : nullptr;
}

// The fallback to stage 1 changes `of` itself, so the rewards carry stage 1 and their state is
// judged by stage 1 too. At stage 2 with progress 45, an untaken reward of stage 2 with rate 40
// can be taken and one with rate 60 can't, while those of stage 1 can be taken whatever their
// rate.
std::vector<ArtifactReward> Artifact::getRewardListByStage(int stage) const {
  int of = stage ? stage : std::max(_stage, 1);
  if (!_config["Reward"].has(std::to_string(of))) of = 1;
  std::vector<ArtifactReward> rewards;
  for (const Value& entry : _config["Reward"][std::to_string(of)].items()) {
    ArtifactReward reward{of, entry["Rate"].asInt(), entry["Reward"].text()};
    if (_takenRewards[std::to_string(of)].has(std::to_string(reward.rate)))
      reward.state = ArtifactRewardState::kHasGet;
    else if (_stage > of || (_stage == of && getProgress() >= reward.rate))
      reward.state = ArtifactRewardState::kCanGet;
    rewards.push_back(std::move(reward));
  }
  return rewards;
}

std::vector<ArtifactReward> Artifact::getOneGetRewards() const {
  std::vector<ArtifactReward> open;
  // A stage without rewards of its own returns those of stage 1. Comparing the stages drops them,
  // or they would be listed twice.
  for (int stage = 1; stage < _stage; ++stage)
    for (ArtifactReward& reward : getRewardListByStage(stage))
      if (reward.stage == stage && reward.state == ArtifactRewardState::kCanGet) open.push_back(std::move(reward));
  return open;
}

bool Artifact::hasStageRewardToGet() const {
  const auto rewards = getRewardListByStage();
  return std::ranges::any_of(rewards, [](const auto& reward) { return reward.state == ArtifactRewardState::kCanGet; });
}

const ArtifactSoul* Artifact::getSoulSlotById(std::string_view id) const {
  for (const ArtifactSoul& soul : _souls)
    if (soul.id == id) return &soul;
  return nullptr;
}

int Artifact::getActiveSoulCount() const {
  return static_cast<int>(std::ranges::count_if(
      _souls, [](const ArtifactSoul& soul) { return soul.lockState == ArtifactSoulLockState::kUnLock; }));
}

bool Artifact::hasActiveSoul() const {
  return std::ranges::any_of(_souls,
                             [](const auto& soul) { return soul.lockState == ArtifactSoulLockState::kCanUnlock; });
}

std::vector<std::string> Artifact::dueLogs() const {
  std::vector<std::string> due;
  for (const Value& id : _config["ResearchLog"].items()) {
    const Value& factor = _world.config().row<"ArtifactLog">(id.view())["Factor"];
    // An entry for stage 1 and progress 50 is not reached at stage 1 with 49, but it is at stage 2
    // with 0. It stays due until synchronize brings it in the log.
    const bool reached = _stage > factor["stage"].integer() ||
                         (_stage == factor["stage"].integer() && getProgress() >= factor["progress"].integer());
    const auto isWritten = [&](const ArtifactLogEntry& entry) { return entry.id == id.view(); };
    if (reached && std::ranges::none_of(_log, isWritten)) due.push_back(id.text());
  }
  return due;
}

std::vector<std::string> Artifact::getRarityChange() const {
  std::vector<std::string> skills;
  for (const Value& skill : _config["RarityChange"].items()) skills.push_back(skill.text());
  return skills;
}

std::string Artifact::hasRareityEffect() const {
  std::string last;
  const auto skills = getRarityChange();
  for (std::size_t i = 0; i < skills.size(); ++i)
    if (isStageDone(static_cast<int>(i) + 1)) last = skills[i];
  return last;
}

// Once the stage is done, its skill already counts, so there is no hero left to announce. The hero
// is taken from the first special effect of the skill; further ones are ignored.
std::string Artifact::hasUpRareityHero() const {
  const auto skills = getRarityChange();
  const auto index = static_cast<std::size_t>(_stage - 1);
  if (_stage == 0 || index >= skills.size() || isStageDone(_stage)) return {};
  const auto effects = _world.get<PrototypeFactory>().getSkillPrototype(skills[index]).getSpecialEffectIds();
  return effects.empty() ? std::string()
                         : _world.config().row<"SkillSpecialEffect">(effects.front())["Parameter"]["heroId"].text();
}

std::vector<EffectLevel> Artifact::getSkills() const {
  std::vector<EffectLevel> skills;
  for (const auto& point : _points)
    for (int stage = 1; stage <= _stage; ++stage) {
      // Points keep the level of the present stage only, so earlier stages are taken as full. At
      // stage 2 with level 3, and 10 levels in stage 1, a point gives its first skill at level 10
      // and its second at level 3.
      const int level = stage == _stage ? point->getLevel() : point->getMaxLevel(stage);
      if (std::string skill = point->getSkill(stage); level > 0 && !skill.empty())
        skills.push_back({std::move(skill), level});
    }
  for (const ArtifactSoul& soul : _souls)
    if (soul.lockState == ArtifactSoulLockState::kUnLock) skills.push_back({soul.config["Skill"].text(), 1});
  const auto rarity = getRarityChange();
  for (std::size_t i = 0; i < rarity.size(); ++i)
    if (isStageDone(static_cast<int>(i) + 1)) skills.push_back({rarity[i], 1});
  return skills;
}

std::vector<ArtifactRange> Artifact::getRanges() const {
  std::map<std::string, AttrNumbers> sums;
  // Effects with the same target and type add up across all skills. Those without a formula result
  // are left out.
  for (const EffectLevel& skill : getSkills())
    for (const std::string& id : _world.get<PrototypeFactory>().getSkillPrototype(skill.id).getAttrEffectIds(0))
      if (const auto effect = AttrEffectFormula::getAttrMapByEffectId(_world.config(), id, skill.level))
        for (const auto& [type, number] : effect->attrMap) sums[effect->config["Target"].text()].edit(type) += number;
  std::vector<ArtifactRange> ranges;
  for (const auto& [target, numbers] : sums) {
    ArtifactRange& range = ranges.emplace_back(ArtifactRange{target, {}});
    for (const auto& [type, number] : numbers) range.list.push_back({type, number});
    std::ranges::stable_sort(range.list, [](const auto& a, const auto& b) {
      return HeroAttrTypeConfig::getAttributeOrderType(a.attrType) <
             HeroAttrTypeConfig::getAttributeOrderType(b.attrType);
    });
  }
  return ranges;
}

// Adds up across targets: 5 for one group and 3 for another give 8, which no single hero need
// receive.
AttrNumbers Artifact::getAttrConfig() const {
  AttrNumbers sums;
  for (const ArtifactRange& range : getRanges())
    for (const auto& attr : range.list) sums.edit(attr.attrType) += attr.attrNum;
  return sums;
}

// The order matters: the stage sets the number of places for souls, and the skills at the end need
// the stage, the levels and the states of the souls.
void Artifact::synchronize(const Value& data) {
  _stage = stepsOf(data["stage"]);
  _actionsDone = data["time"].asInt();
  _actionsBeforeStage = data["timeBefore"].asInt();
  _takenRewards = data["rewards"];
  _raisedPoints = byPlace(data["pos"]);
  _offeredPoints = byPlace(data["pointLvUpChoice"]);
  for (const auto& point : _points) point->setLevel(stepsOf(data["artiPoints"][point->getId()]["level"]));

  // At stage 3 with one active soul, 2 places are left, and all other souls become kCanUnlock.
  // With three active, the rest are kLock.
  const int places = getSoulCanActiveCount() - static_cast<int>(data["artiSouls"].size());
  for (ArtifactSoul& soul : _souls)
    soul.lockState = data["artiSouls"].has(soul.id) ? ArtifactSoulLockState::kUnLock
                     : places > 0                   ? ArtifactSoulLockState::kCanUnlock
                                                    : ArtifactSoulLockState::kLock;
  _paid = readPaid(data["paid"]);
  _log.clear();
  // Entries whose row is no longer in the config are skipped. Sorting by time afterwards makes the
  // order independent of the data's keys.
  for (const auto& [id, entry] : data["artiLogs"].members())
    if (const auto config = _world.config().row<"ArtifactLog">(id); !config.isNull())
      _log.push_back({std::string(id), config, entry["time"].integer()});
  std::ranges::stable_sort(_log, [](const auto& a, const auto& b) { return a.time < b.time; });
  _effect.refreshEffectBySkillIds(getSkills());
}

}  // namespace qel
