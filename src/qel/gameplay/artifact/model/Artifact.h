#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "config/RowOf.h"
#include "qel/gameplay/artifact/model/ArtifactConfig.h"
#include "qel/gameplay/artifact/model/ArtifactPoint.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/effect/SkillEffect.h"

namespace qel {

class World;

/// The three ways in which artifacts grow.
enum class ArtifactGrowsBy {
  // The player raises a point.
  Points,
  // The server offers three points, and the player raises one of them (ArtifactType::kPemiroa).
  Choices,
  // The player chooses an action, and luck decides which points rise (ArtifactType::kIlvana).
  Actions,
};

/// A reward for the progress in one stage.
struct ArtifactReward {
  int stage = 1;
  // The progress that earns it.
  int rate = 0;
  // A row of "Reward"
  std::string id;
  ArtifactRewardState state = ArtifactRewardState::kNotGet;
};

struct ArtifactSoul {
  std::string id;
  // The row of "ArtifactSoul"
  const Value& config;
  int index = 1;
  ArtifactSoulLockState lockState = ArtifactSoulLockState::kLock;
};

struct ArtifactLogEntry {
  std::string id;
  // The row of "ArtifactLog"
  Value config;
  // When the player found the entry, in server seconds.
  std::int64_t time = 0;
};

/// What an artifact gives to one group of heroes, all in all.
struct ArtifactRange {
  // Which heroes get it: a key of the constant "Arti_Range_Text", such as "ALL"
  std::string target;
  std::vector<AttrEffectFormula::AttrOfEffect> list;
};

/// An artifact, which players know as a Prop, owned or not. It has up to three stages, which players know as coats.
/// Each stage brings all points anew, and what earlier stages gave stays.
///
/// The player's data says what was done; this class works out what may be done. Prices are in ArtifactGrowth.
class Artifact {
 public:
  Artifact(World& world, std::string id);

  const std::string& getId() const { return _id; }
  /// The row of "ArtifactMain".
  RowOf<"ArtifactMain"> getConfig() const { return _config; }
  /// The artifact's name; with `index` 2 its second name, or "" when it has none.
  std::string getName(int index = 1) const;
  std::string getDesc() const;
  std::string getLongDesc() const;
  int getIndex() const { return _config["Index"].asInt(); }
  ArtifactUIType getUIType() const { return static_cast<ArtifactUIType>(_config["UIType"].integer()); }
  std::string getShowType() const { return _config["ShowType"].text(); }
  ArtifactGrowsBy growsBy() const;

  /// The present stage, from 1; 0 while the artifact is locked.
  int getStage() const { return _stage; }
  int stages() const { return static_cast<int>(_config["StageTotal"].size()); }
  bool canUpStage() const { return stages() > 1; }
  ArtifactLockState getLockState() const;
  bool getLock() const { return getLockState() == ArtifactLockState::kLock; }
  bool canUnLock() const { return _stage == 0 && getLockState() == ArtifactLockState::kCanUp; }
  bool canUp() const { return _stage > 0 && getLockState() == ArtifactLockState::kCanUp; }
  bool isUnLock() const { return _stage > 0; }
  bool isMaxStage() const { return _stage == stages() && getAllPointLvMax(); }
  bool getAllPointLvMax() const;
  /// Whether all points of that stage are full, which they are in all stages before the present one.
  bool isStageDone(int stage) const { return _stage > stage || (_stage == stage && getAllPointLvMax()); }
  /// Whether there is something in the present stage that a reset takes back.
  bool canRset() const;
  /// The conditions for the next stage, or for unlocking the artifact: see ArtifactCondition.
  const Value& getUnLockCond() const;

  const std::vector<std::unique_ptr<ArtifactPoint>>& getPointArray() const { return _points; }
  ArtifactPoint* getPointById(std::string_view id) const;
  /// The sum of all levels, with those of earlier stages.
  int getSubShowLevel() const;
  /// The progress in the present stage, in percent.
  int getProgress() const;

  // --- growth by choice
  /// The points of which the player can raise one now.
  const std::vector<std::string>& getRamondIds() const { return _offeredPoints; }
  bool isOffered(std::string_view pointId) const;
  /// The point that was the first, second, third... to be raised, by `place` from 1; null for none yet.
  const ArtifactPoint* getUnLockPoint(int place) const;

  // --- growth by action
  /// Actions done so far.
  int getTime() const { return _actionsDone; }
  /// Actions done before the present stage.
  int getTimeBefore() const { return _actionsBeforeStage; }
  /// Rows of "ArtifactAction" in the order of their buttons.
  const std::vector<std::string>& getBehaviorArray() const { return _actions; }

  // --- rewards
  /// The rewards of a stage; 0 is the present one. A stage without any has those of the first.
  std::vector<ArtifactReward> getRewardListByStage(int stage = 0) const;
  /// Earned rewards of earlier stages that the player hasn't taken.
  std::vector<ArtifactReward> getOneGetRewards() const;
  bool hasStageRewardToGet() const;

  // --- souls
  const std::vector<ArtifactSoul>& getSoulSlotArray() const { return _souls; }
  const ArtifactSoul* getSoulSlotById(std::string_view id) const;
  int getActiveSoulCount() const;
  /// How many souls may be active: one for each stage.
  int getSoulCanActiveCount() const { return _stage; }
  /// Whether a soul can be activated now.
  bool hasActiveSoul() const;

  /// The artifact's research log, the oldest entry first.
  const std::vector<ArtifactLogEntry>& getArtifactLog() const { return _log; }
  /// Rows of "ArtifactLog" that the progress has reached and that are not in the log yet.
  std::vector<std::string> dueLogs() const;

  /// What was paid since the present stage began.
  const Amounts& getPaid() const { return _paid; }

  // --- what the artifact gives
  /// Skills with their levels: from points, from active souls, and from what makes a hero rarer.
  std::vector<EffectLevel> getSkills() const;
  /// The sums of all attributes by the heroes that get them, as they count in battle.
  std::vector<ArtifactRange> getRanges() const;
  /// The sums of all attributes, whichever heroes get them.
  AttrNumbers getAttrConfig() const;
  /// Skills that make a hero rarer, one for each stage. Each counts from the moment in which its stage is done.
  std::vector<std::string> getRarityChange() const;
  /// The last of these skills that counts; "" for none.
  std::string hasRareityEffect() const;
  /// The hero that the present stage will make rarer once it is done, or "".
  std::string hasUpRareityHero() const;

  /// Takes over what the player's data says of this artifact.
  void synchronize(const Value& data);

 private:
  World& _world;
  std::string _id;
  RowOf<"ArtifactMain"> _config;
  std::vector<std::unique_ptr<ArtifactPoint>> _points;
  std::vector<ArtifactSoul> _souls;
  // Rows of "ArtifactAction", the points of which the player can raise one now, and the points in the order in which
  // they were first raised.
  std::vector<std::string> _actions, _offeredPoints, _raisedPoints;
  std::vector<ArtifactLogEntry> _log;
  // Rewards that were taken: {stage: {progress in percent: 2}}.
  Value _takenRewards;
  Amounts _paid;
  // The present stage, the actions done in all, and those done before this stage.
  int _stage = 0, _actionsDone = 0, _actionsBeforeStage = 0;
  SkillEffect _effect;
};

}  // namespace qel
