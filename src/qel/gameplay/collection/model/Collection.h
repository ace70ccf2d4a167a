#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "config/RowOf.h"
#include "legs/World.h"
#include "qel/gameplay/collection/model/HeroCollectionState.h"
#include "qel/gameplay/develop/model/effect/SkillEffect.h"

namespace qel {

/// Heroes who belong together: on a page of the album ("CollectTeam"), or with rewards for their stars
/// ("CollectGroup").
struct CollectionTeam {
  std::string id;
  const Value& config;

  /// A text key.
  std::string getName() const { return config["Name"].text(); }
  /// Two or three hero ids.
  const Value& getHero() const { return config["Hero"]; }
  /// The rewards for the team's stars: [{star, reward}]
  const Value& getReward() const { return config.has("StarReward") ? config["StarReward"] : config["Reward"]; }
};

/// A scene of the story that can be watched again.
struct CollectionMemory {
  std::string id;
  const Value& config;
};

/// The file of a sect. The player's heroes of the sect add to its experience as they grow, and its level makes all
/// heroes stronger.
struct CollectionFile {
  CollectionFile(World& world, std::string fileId);

  std::string id;
  RowOf<"CollectFile"> config;
  // The ids of the sect's heroes, without those that are not in the game yet.
  std::vector<std::string> heroes;
  int level = 0;
  // Experience since the present level was reached.
  std::int64_t curExp = 0;
  SkillEffect effect;

  /// A text key.
  std::string getName() const { return config["Name"].text(); }
  std::string getAttrId() const { return config["Attr"].text(); }
  /// Experience needed for the next level; 0 at the highest level.
  std::int64_t getUpExp() const { return config["Exp"].at(static_cast<std::size_t>(level)).integer(); }
};

/// The collection. Most of it follows from the player's heroes: who they are, their quality and their stars. Only
/// foods, watched story scenes and taken rewards are stored.
class Collection {
 public:
  explicit Collection(World& world);

  const std::vector<CollectionTeam>& getTeamList() const { return _teams; }
  const std::vector<CollectionTeam>& getGroupList() const { return _groups; }
  const std::vector<CollectionMemory>& getMemoryList() const { return _memories; }
  const std::vector<std::unique_ptr<CollectionFile>>& getFileList() const { return _files; }
  const CollectionTeam* getGroupById(std::string_view id) const;
  const CollectionMemory* getMemoryById(std::string_view id) const;
  /// Null for a hero who isn't in the collection.
  const HeroCollectionState* getHeroState(std::string_view heroId) const;
  const std::map<std::string, HeroCollectionState, std::less<>>& getHeroStates() const { return _heroes; }

  // --- teams
  bool isComplete(const CollectionTeam& team) const;
  /// The stars of all heroes of the team together.
  int getStars(const CollectionTeam& team) const;
  /// 0 until the team is complete; then 1, and one more for each reward that its stars have reached.
  int getTeamLevel(const CollectionTeam& team) const;
  CollectLockType getRewardStatus(const CollectionTeam& group, std::int64_t star) const;
  bool hasReward(const CollectionTeam& group) const;

  CollectLockType getMemoryStatus(const CollectionMemory& memory) const;

  /// The experience that a hero adds to its file.
  std::int64_t getFileExp(std::string_view heroId) const;

  /// Additional energy at the beginning of battles, thanks to complete teams.
  double getTotalEnergyEffect() const;
  /// The texts about what complete teams give besides attributes.
  std::vector<std::string> getTeamEffectDescs() const;
  /// The attributes that files, teams and memories give to all heroes.
  AttrNumbers getAttributes() const;

 private:
  void refresh();

  World& _world;
  std::vector<CollectionTeam> _teams, _groups;
  std::vector<CollectionMemory> _memories;
  std::vector<std::unique_ptr<CollectionFile>> _files;
  std::map<std::string, HeroCollectionState, std::less<>> _heroes;
  Value _data;
  SkillEffect _shared, _foods;
  // The active skills of files, teams and memories.
  std::vector<EffectLevel> _skills;
  std::vector<Connection> _connections;
};

}  // namespace qel
