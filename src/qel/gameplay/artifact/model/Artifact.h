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

/// The three ways in which Props grow.
enum class ArtifactGrowsBy {
  // The player raises a point.
  Points,
  // The server offers three points, and the player raises one of them (ArtifactPemiroa).
  Choices,
  // The player does something with it, and luck decides which points rise (ArtifactIlvana).
  Actions,
};

/// A prize for research in one coat.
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
  // Server seconds
  std::int64_t time = 0;
};

/// What a Prop gives to one group of heroes, all in all.
struct ArtifactRange {
  // A key of "Arti_Range_Text"
  std::string target;
  std::vector<AttrEffectFormula::AttrOfEffect> list;
};

/// A famous thing of the theatre that the player owns, or not yet. It gets up to three coats; each brings its points
/// anew, and what earlier coats gave stays.
///
/// The player's data says what was done; what may be done follows here. Prices are ArtifactGrowth's.
class Artifact {
 public:
  Artifact(World& world, std::string id);

  const std::string& getId() const { return _id; }
  /// The row of "ArtifactMain".
  RowOf<"ArtifactMain"> getConfig() const { return _config; }
  /// "" for a second name that it hasn't.
  std::string getName(int index = 1) const;
  std::string getDesc() const;
  std::string getLongDesc() const;
  int getIndex() const { return _config["Index"].asInt(); }
  ArtifactUIType getUIType() const { return static_cast<ArtifactUIType>(_config["UIType"].integer()); }
  std::string getShowType() const { return _config["ShowType"].text(); }
  ArtifactGrowsBy growsBy() const;

  /// The coat that it wears; 0 in its crate.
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
  /// All points of that coat are full, whether it still wears it or a later one.
  bool isStageDone(int stage) const { return _stage > stage || (_stage == stage && getAllPointLvMax()); }
  /// There is something in this coat to start afresh.
  bool canRset() const;
  /// For the coat after this one, or for unpacking: see ArtifactCondition.
  const Value& getUnLockCond() const;

  const std::vector<std::unique_ptr<ArtifactPoint>>& getPointArray() const { return _points; }
  ArtifactPoint* getPointById(std::string_view id) const;
  /// All levels ever gained.
  int getSubShowLevel() const;
  /// How far research is in this coat, in percent.
  int getProgress() const;

  // --- growth by choice
  const std::vector<std::string>& getRamondIds() const { return _choices; }
  bool isOffered(std::string_view pointId) const;
  /// The point at a place, or null as long as none has come there.
  const ArtifactPoint* getUnLockPoint(int place) const;

  // --- growth by action
  /// Actions done so far.
  int getTime() const { return _time; }
  int getTimeBefore() const { return _timeBefore; }
  /// Rows of "ArtifactAction" in the order of their buttons.
  const std::vector<std::string>& getBehaviorArray() const { return _actions; }

  // --- rewards
  /// The coat's own, or the first one's while it has none.
  std::vector<ArtifactReward> getRewardListByStage(int stage = 0) const;
  std::vector<ArtifactReward> getOneGetRewards() const;
  bool hasStageRewardToGet() const;

  // --- souls
  const std::vector<ArtifactSoul>& getSoulSlotArray() const { return _souls; }
  const ArtifactSoul* getSoulSlotById(std::string_view id) const;
  int getActiveSoulCount() const;
  /// How many may be at work: one for each coat.
  int getSoulCanActiveCount() const { return _stage; }
  bool hasActiveSoul() const;

  /// In the order of time.
  const std::vector<ArtifactLogEntry>& getArtifactLog() const { return _log; }
  /// Rows of "ArtifactLog" that research has reached and nobody has written yet.
  std::vector<std::string> dueLogs() const;

  /// Paid since this coat began.
  const Amounts& getPaid() const { return _paid; }

  // --- what it gives
  /// By skills at their levels: points, souls, and what makes a hero rarer.
  std::vector<EffectLevel> getSkills() const;
  /// The sums of all attributes by the heroes that get them, as they count in battle.
  std::vector<ArtifactRange> getRanges() const;
  /// The same, whoever gets them.
  AttrNumbers getAttrConfig() const;
  /// One a coat. Each counts from the moment in which its coat is done.
  std::vector<std::string> getRarityChange() const;
  std::string hasRareityEffect() const;
  /// The hero that this coat will make rarer once it is done, or "".
  std::string hasUpRareityHero() const;

  /// All that is known of it.
  void synchronize(const Value& data);

 private:
  World& _world;
  std::string _id;
  RowOf<"ArtifactMain"> _config;
  std::vector<std::unique_ptr<ArtifactPoint>> _points;
  std::vector<ArtifactSoul> _souls;
  std::vector<std::string> _actions, _choices, _places;
  std::vector<ArtifactLogEntry> _log;
  Value _taken;
  Amounts _paid;
  int _stage = 0, _time = 0, _timeBefore = 0;
  SkillEffect _effect;
};

}  // namespace qel
