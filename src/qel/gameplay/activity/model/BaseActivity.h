#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "qel/gameplay/activity/model/ActivityRow.h"
#include "qel/gameplay/activity/model/ActivityTypes.h"

namespace qel {

class BaseActivity;
/// Activities by their ids.
using ActivityMap = std::map<std::string, std::unique_ptr<BaseActivity>, std::less<>>;

/// One activity that runs for the player: its row of "Activity", its times, and what its kind adds. Each kind of
/// activity may have a subclass. CMake finds it by the name of its header, SomethingActivity.h in the model of any
/// feature.
class BaseActivity {
 public:
  /// The "Type" of the rows of "Activity" that a subclass is for. Each subclass has its own list:
  ///   static constexpr std::string_view kTypes[] = {"TASK"};
  static constexpr std::array<std::string_view, 0> kTypes{};
  /// The operation that a request names in "doActivityType". Most kinds have only this operation, which claims a
  /// reward, exchanges something or answers a question. Other kinds have constants of their own.
  static constexpr int kClaim = 101;

  BaseActivity(World& world, std::string id);
  virtual ~BaseActivity() = default;

  /// Takes new data from the server; a value whose key is absent stays as it is. Subclasses must call this first.
  virtual void synchronize(const Value& data);
  /// Removes the data that the server has deleted. Subclasses must call this first.
  virtual void syncDeleteData(const Value& deleted);
  /// Whether the player can take a reward, here or in one of the activity's parts.
  virtual bool hasRewardToGet() const;
  /// Whether the activity has a reward to take or something new. ActivitySystem hides the red point for news once the
  /// player has looked at the activity.
  virtual bool hasRedPoint() const { return hasRewardToGet(); }
  /// Whether the red point for news appears only once in a run of the activity. Otherwise it appears each day.
  virtual bool isNewOnce() const { return false; }
  /// The key under which the client notes that the player has seen the news. When the key changes, there is news again.
  virtual std::string getSeenKey() const { return _id + "enterTime"; }
  /// Whether the player has nothing left to do in the activity, though it still runs.
  virtual bool isFinished() const { return false; }
  /// The server switch that closes this kind, a key of GameConfigs; "" for none.
  virtual std::string getSwitch() const { return {}; }
  virtual std::string getEntranceNormalImg() const { return getActivityConfig()["buttonImg"].text(); }
  virtual std::string getEntrancePressImg() const { return getActivityConfig()["buttonPressImg"].text(); }

  const std::string& getId() const { return _id; }
  std::string getType() const { return _config.type; }
  std::string getUI() const { return _config.uI; }
  virtual std::string getTitle() const;
  std::string getDesc() const;
  std::string getIcon() const { return _config.icon; }
  std::string getTag() const { return _config.tag; }
  const Value& getActivityConfig() const { return _config.activityConfig; }
  const Value& getDuration() const { return _config.timeFactor; }
  ActivityShowTab getShowTab() const { return static_cast<ActivityShowTab>(_config.showTab); }
  int getShowIndex() const { return _config.showIndex; }
  bool getReset() const { return _config.reset == 1; }
  bool getEnable() const { return _config.enable == 1; }

  /// When the activity's present run begins and ends, in server ms; -1 until the server has told it.
  std::int64_t getStartTime() const { return _startTime; }
  std::int64_t getEndTime() const { return _endTime; }
  bool getIsTodayOpen() const { return _isTodayOpen; }
  bool getDailyReset() const { return _dailyReset; }
  /// Whether the activity runs, and no server switch has closed its kind.
  bool isOpen() const;
  /// The id of this run, for activities that come again and again.
  std::string getRunId() const { return _id + "." + std::to_string(_startTime / 1000); }

  /// The id of a part of this activity, which is an activity itself: "ActivityConfig.children" lists them. Parts open
  /// and close with the whole activity. `index` counts from 0; past the last part the id is "".
  std::string getActIdByIndex(std::size_t index) const { return getActivityConfig()["children"].at(index).text(); }
  /// Null for an activity that is no part of this one.
  const BaseActivity* getSubActivityById(std::string_view id) const;

  /// The ranking that the activity is about, a RankType; nullopt for none.
  virtual std::optional<int> getNeedRankType() const { return std::nullopt; }

 protected:
  World& _world;

 private:
  const std::string _id;
  const ActivityRow& _config;
  std::int64_t _startTime = -1, _endTime = -1;
  bool _isTodayOpen = false, _dailyReset = false;
  ActivityMap _children;
};

}  // namespace qel
