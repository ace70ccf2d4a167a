#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "config/RowOf.h"
#include "legs/World.h"

namespace qel {

/// One of the achievements of a map: something to do there, worth some points.
class MythDpTask {
 public:
  MythDpTask(World& world, std::string id, int index);
  void sync(const Value& data);

  const std::string& getId() const { return _id; }
  /// Its place in the map's list, from 1.
  int getIndex() const { return _index; }
  bool isComplete() const { return _taskStatus == 1; }
  /// Null before the server has sent the achievement.
  const Value& getCurValue() const { return _taskValues["0"]["currentValue"]; }
  const Value& getTargetValue() const { return _taskValues["0"]["targetValue"]; }
  const Value& getCondition() const { return _config["Condition"]; }
  std::string getTaskName() const;
  std::string getTaskIcon() const { return "asset/ui/myth/" + _config["Icon"].text(); }
  /// The description with its placeholders, which screens fill from the condition.
  std::string getTaskConDes() const;
  int getScore() const { return _config["Score"].asInt(); }

 private:
  World& _world;
  std::string _id;
  int _index;
  RowOf<"MythDPTask"> _config;
  int _taskStatus = 0;
  Value _taskValues = Value::map();
};

/// The points for the achievements of all maps together, the rewards that they unlock, and which rewards were claimed.
class MythGlobalDp {
 public:
  void sync(const Value& data);
  double getScore() const { return _score; }
  const Value& getRewardList() const { return _rewardList; }
  const Value& getTakenRewards() const { return _takenRewards; }

 private:
  double _score = 0;
  Value _rewardList = Value::list(), _takenRewards = Value::map();
};

/// The achievements of one map, with their points and rewards.
class MythMapDp : public MythGlobalDp {
 public:
  MythMapDp(World& world, std::string id);
  void sync(const Value& data);

  const std::string& getId() const { return _id; }
  std::string getName() const;
  const std::vector<std::unique_ptr<MythDpTask>>& getTasksList() const { return _tasks; }
  MythDpTask* getTask(std::string_view id) const;
  std::vector<const MythDpTask*> getCompleteDpTask() const;
  /// The points that all achievements of the map are worth.
  double getTotalScore() const;

 private:
  World& _world;
  std::string _id;
  std::vector<std::unique_ptr<MythDpTask>> _tasks;
};

/// All achievements. Maps are in the order in which the player first entered them.
class MythAchieveMent {
 public:
  explicit MythAchieveMent(World& world) : _world(world) {}
  void sync(const Value& data);

  const MythGlobalDp& getGlobalDp() const { return _globalDp; }
  const std::vector<std::unique_ptr<MythMapDp>>& getMapList() const { return _maps; }
  MythMapDp* getMapById(std::string_view mapId) const;
  MythDpTask* getTaskById(std::string_view id) const;
  /// The points that all achievements are worth, also on maps that the player has never entered.
  double getTotalScore() const;

 private:
  World& _world;
  MythGlobalDp _globalDp;
  std::vector<std::unique_ptr<MythMapDp>> _maps;
};

}  // namespace qel
