#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/artifact.h"
#include "qel/base/Actor.h"
#include "qel/gameplay/artifact/model/ArtifactGrowth.h"
#include "qel/gameplay/artifact/model/ArtifactList.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

inline constexpr Event<> EVT_ARTIFACT_UNLOCK{"EVT_ARTIFACT_UNLOCK"};
inline constexpr Event<> EVT_ARTIFACT_UP{"EVT_ARTIFACT_UP"};
struct ArtifactRewards {
  Rewards rewards;
};
// Tells what the reset has given back.
inline constexpr Event<ArtifactRewards> EVT_ARTIFACT_RSET{"EVT_ARTIFACT_RSET"};
inline constexpr Event<ArtifactRewards> EVT_GETARTIFACT_REWARD{"EVT_GETARTIFACT_REWARD"};
// A point has got its first level.
inline constexpr Event<> EVT_ARTIFACTPOINT_UNLOCK{"EVT_ARTIFACTPOINT_UNLOCK"};
// All points of an artifact were reset.
inline constexpr Event<> EVT_ARTIFACTPOINT_RSET{"EVT_ARTIFACTPOINT_RSET"};
/// A point was raised. If that can make a hero rarer, names the hero, with rarity and combat power from before.
struct ArtifactPointRaised {
  std::string artifactId, pointId, heroId;
  int rare = 0;
  double combat = 0;
};
inline constexpr Event<ArtifactPointRaised> EVT_ARTIFACTPOINT_LEVELUP{"EVT_ARTIFACTPOINT_LEVELUP"};
inline constexpr Event<> EVT_ARTIFACTSOUL_UNLOCK{"EVT_ARTIFACTSOUL_UNLOCK"};
inline constexpr Event<> EVT_ARTIFACTSOUL_RSET{"EVT_ARTIFACTSOUL_RSET"};

/// The result of an action with an artifact: `flag` is that of ArtifactOutcome.
struct ArtifactActed {
  std::string artifactId, flag;
};
inline constexpr Event<ArtifactActed> EVT_ARTIFACTILVANALEVELUP_SUCC{"EVT_ARTIFACTILVANALEVELUP_SUCC"};
/// A stage is done, and its hero has become rarer. Carries the hero as he was before.
inline constexpr Event<ArtifactPointRaised> EVT_ARTIFACTILVANACHECKPOPRATE_SUCC{"EVT_ARTIFACTILVANACHECKPOPRATE_SUCC"};

/// Artifacts for the screens: their red points, their names, and the requests for them.
class ArtifactSystem : public Actor {
 public:
  using Actor::Actor;

  const std::vector<std::unique_ptr<Artifact>>& getArtifactList() const {
    return world().get<ArtifactList>().getList();
  }
  Artifact* getArtifactById(std::string_view id) const { return world().get<ArtifactList>().getArtifactById(id); }
  /// The artifact's whole name: both parts of it, and the stage.
  std::string getName(const Artifact& artifact) const;
  /// Adds the stage to a name, in words.
  std::string getStageName(int stage, std::string_view name) const;
  /// The number of a soul, from 1. Of several souls that can be activated, the popup of souls shows this one first.
  int getCurSoulIndex() const { return _curSoulIndex; }
  void setCurSoulIndex(int index) { _curSoulIndex = index; }
  /// The sum of all levels of all artifacts.
  int getAllAirtifactPointLevel() const;

  // --- red points
  /// Whether any artifact has one.
  bool hasRedPoint() const;
  bool checkRedPointById(std::string_view id) const;
  bool checkLevelUpRedPointById(std::string_view id) const;
  /// The point to raise next: the lowest of those that can rise. "" without any.
  std::string getCanLevelupPointId(const Artifact& artifact) const;

  // --- the research log: which entries the player has read is stored on this device
  bool hasLog() const;
  bool hasRedPointByLogId(std::string_view logId) const;
  void setArtifactLogRedPointState(std::string_view logId);
  bool hasRedPointByArtifactLog(const Artifact& artifact) const;
  bool hasRedPointByLogList() const;

  // --- requests; the events above, or `done`, tell of their success
  void requestUpArtifactPoint(const std::string& id, const std::string& pointId, std::function<void()> done = {});
  void requestLcokArtifact(const std::string& id);
  void requestUpArtifact(const std::string& id, std::function<void()> done = {});
  void requestRsetArtifact(const std::string& id);
  void requestUnlockSoul(const std::string& id, const std::string& soulId);
  /// Without a soul's id, resets all souls of the artifact.
  void requestRsetSoul(const std::string& id, const std::string& soulId = {});
  void getHistoryRewards(const std::string& id);
  void requestArtiRewards(const std::string& id, const std::vector<std::string>& rewardIds);
  void requestUpArtifactIlvana(const std::string& id, const std::string& actionId,
                               std::function<void(const std::string& flag)> done);

 private:
  /// Returns a callback that dispatches EVT_GETARTIFACT_REWARD with the rewards.
  std::function<void(const protocol::artifact::Given&)> announceRewards();
  std::string logKey(std::string_view logId) const;
  /// The hero that the next step may make rarer, with the rarity and combat before it.
  ArtifactPointRaised heroBefore(const std::string& id, const std::string& pointId) const;

  // Whether a request to raise a point is on its way.
  bool _isRaising = false;
  int _curSoulIndex = 1;
};

}  // namespace qel
