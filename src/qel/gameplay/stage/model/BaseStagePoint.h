#pragma once

#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "legs/World.h"
#include "qel/gameplay/stage/model/StagePointBox.h"

namespace qel {

class BaseStageMap;

/// Whether something is open to the player. If not, `tip` is the text that says what is missing.
struct Unlock {
  bool open = true;
  std::string tip;
  explicit operator bool() const { return open; }
};

/// One fight on a map of the campaign: its row in the tables, its stars, its boxes. Each kind of point has a class of
/// its own.
class BaseStagePoint {
 public:
  /// Throws for an id without a row in `table`.
  BaseStagePoint(World& world, std::string_view table, std::string id, int index, const BaseStageMap& owner);
  virtual ~BaseStagePoint() = default;

  const std::string& getId() const { return _id; }
  /// The point's number on the map, from 1.
  int getIndex() const { return _index; }
  const BaseStageMap& getOwner() const { return _owner; }
  int getStarCount() const { return _starCount; }
  int getTotalStarCount() const {
    return static_cast<int>((isGame() ? getPointGameConfig()["starCondition"] : _config["StarCondition"]).size());
  }
  bool isPass() const { return _pass; }
  virtual Unlock isUnlock() const;
  /// Whether the map shows the point at all.
  virtual Unlock canShow() const { return {}; }
  /// Whether the point was open when the map last showed it, or at login. Points that have opened since are animated.
  bool getOldUnlockStatus() const { return _oldUnlockStatus; }
  void setOldUnlockStatus(bool unlocked) { _oldUnlockStatus = unlocked; }

  /// The box or question beside the point; null when there is none.
  StagePointBox* getBox() const { return _box.get(); }
  /// Boxes that wander from point to point and have been here. Entries may be null.
  const std::vector<std::unique_ptr<RunPointBox>>& getRunBoxList() const { return _runBoxList; }

  /// The point's row, for screens that show a field unchanged.
  const Value& getConfig() const { return _config; }
  std::string getName() const { return text("Name"); }
  std::string getDesc() const { return text("StageDesc"); }
  /// What winning the point brings, such as "Selza joins". The map shows it until the point is won.
  std::string getTarget() const { return text("StagePrompt"); }
  std::string getBubbleString() const { return text("PointBubble"); }
  std::string getHeadId() const { return first("PointHead").text(); }
  std::string getBackground() const { return first("Background").text(); }
  std::string getType() const { return _config["Type"].text(); }
  std::string getMainItemId() const { return _config["MainShowItem"].text(); }
  bool isBoss() const { return _config["PointType"].view() == "BOSS"; }
  bool isGame() const { return _config["PointType"].view() == "GAME"; }
  /// Only for minigames: which one it is, and what its stars ask for.
  const Value& getPointGameConfig() const { return _config["PointGameConfig"]; }
  /// Whether the player has earned this star of a minigame, counted from 1. Each star has its own condition, and stays
  /// once it is earned.
  bool hasGameStar(int star) const { return _gameStars.contains(star); }
  bool isHide() const { return _config["PointType"].view() == "HIDE"; }
  int getOpenLevel() const { return _config["OpenLevel"].asInt(); }
  int getCostEnergy() const { return _config["StaminaCost"].asInt(); }
  double getRecommendCombat() const { return first("CombatValue").number(); }
  /// The enemy armies, one for each wave.
  virtual Value getStageArmy() const { return _config["StageArmy"]; }
  /// The reward entries that the point shows.
  const Value& getShowRewards() const;
  /// The entries of a row of "Reward"; null for an unknown id.
  const Value& rewardContent(std::string_view rewardId) const;

  /// Whether the player may sweep this point.
  virtual bool canWipeOnce() const { return false; }
  /// The name of the view with the details of the point.
  virtual std::string getPointDetailViewName() const = 0;

  /// Updates the point with the server's data; missing fields stay as they are. A passed point stays passed.
  virtual void sync(const Value& data);

 protected:
  std::string text(std::string_view field) const;
  /// A field of the point's row. If the field has a value for each of two teams, this is the first team's value.
  const Value& first(std::string_view field) const {
    const Value& value = _config[field];
    return value.isList() ? value.at(0) : value;
  }

  World& _world;
  const std::string _id;
  const int _index;
  const BaseStageMap& _owner;
  const Value& _config;

 private:
  int _starCount = 0;
  std::set<int> _gameStars;
  bool _pass = false;
  // Whether the player knows already that the point is open.
  bool _oldUnlockStatus = false;
  std::unique_ptr<StagePointBox> _box;
  std::vector<std::unique_ptr<RunPointBox>> _runBoxList;
};

}  // namespace qel
