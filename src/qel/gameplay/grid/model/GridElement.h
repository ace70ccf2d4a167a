#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "common/Value.h"
#include "config/RowOf.h"
#include "qel/gameplay/grid/model/GridTypes.h"

namespace qel {

class ConfigReader;

/// The tables in which a mode's elements look things up.
struct GridTables {
  ConfigReader* config = nullptr;
  // The mode's table of enemy stages, for example "MythStage".
  std::string stages;
};

/// What lies or stands on a cell: a row of "MythMapElement", and the element's state from the server.
///
/// Client and server use the same class. The server saves the record, so it must hold everything that can change.
class GridElement {
 public:
  GridElement(const GridTables& tables, std::string id, ElementType type);
  virtual ~GridElement() = default;
  GridElement(const GridElement&) = delete;
  GridElement& operator=(const GridElement&) = delete;

  /// Takes the fields that `record` has, and keeps all others.
  virtual void sync(const Value& record);
  const Value& record() const { return _record; }
  /// Only for the server, which notes here what has happened to the element.
  void set(std::string_view key, Value value) { _record.set(key, std::move(value)); }

  const std::string& getId() const { return _id; }
  ElementType getType() const { return _type; }
  RowOf<"MythMapElement"> getConfig() const { return _row; }

  // --- how it behaves
  /// Whether the element blocks the way.
  bool obstructs() const { return _row["Obstruct"].integer() != 0; }
  /// Whether the element's cell is out of the fog, however far away it is.
  bool removesFog() const { return _row["RemoveFog"].integer() != 0; }
  /// Whether the element's cell opens by itself as soon as the player could open it.
  bool removesShelter() const { return _row["RemoveShelter"].integer() != 0; }
  bool isEnemy() const { return _row["IsEnemy"].integer() != 0; }
  /// Whether the player takes the element by walking over its cell. Other elements wait until he taps them.
  bool isTakenByWalking() const {
    return _type == ElementType::kElementKey || _type == ElementType::kElementItem ||
           _type == ElementType::kElementReward;
  }

  /// Whether taking the element costs nothing and always helps.
  bool isGift() const;

  // --- how it looks
  /// Interactive elements have states; all others are always the same.
  std::string getElementState() const;
  const Value& getStateEffect() const { return ofState(_row["StateEffect"]); }
  const Value& getStateModel() const { return ofState(_row["StateModel"]); }
  std::string getModel() const { return getStateModel()["model"].text(); }
  /// "IMG" is a picture, "HERO" a figure.
  std::string getModelType() const;
  std::string getHeroModelId() const { return getModel(); }
  /// The element's figure; a default one if the element has a picture instead.
  std::string getModelId() const;
  std::string getImg() const;
  virtual bool getIsBoss() const;

 protected:
  const GridTables& tables() const { return _tables; }

 private:
  const Value& ofState(const Value& states) const;

  GridTables _tables;
  std::string _id;
  ElementType _type;
  RowOf<"MythMapElement"> _row;
  Value _record = Value::map();
};

/// The share of health that a group of fighters has left, from 0 to 1, by {hp, hpMax} of each; 1 for an empty group.
double healthOf(const Value& units);

/// The animation around a figure that blocks the way, and the scale of both.
struct EnemyLook {
  std::string animation;
  double heroScale = 1, animationScale = 1;
};

/// A party of enemies that blocks the way. With `auto` in its row, it hides in a covered cell and attacks when the cell
/// is opened.
class GridEnemy : public GridElement {
 public:
  using GridElement::GridElement;
  /// {stageId, combat, enemyStatus: [{heroId, pos, hp, hpMax}]}
  const Value& getRobotPlayer() const { return record()["robotPlayer"]; }
  bool getSweepDone() const { return record()["sweepDone"].boolean(); }
  bool getIsAutoEnemy() const { return getStateEffect()["auto"].integer() == 1; }
  std::string getShowAutoText() const { return getStateEffect()["autoDesc"].text(); }
  EnemyLook getShowEnemyAnim() const;
  /// The head of the party's leader; "" for an unknown stage.
  std::string getModelHeadId() const;
};

/// One party of several that a player can choose from.
class GridStageEnemy {
 public:
  GridStageEnemy(const GridTables& tables, std::string id);
  void sync(const Value& record);
  /// {statusMap, combat, coin, stageId}
  Value getPlayerData() const;
  std::string getModelId() const { return _row["PointHead"].text(); }
  const Value& getConfig() const { return _row; }
  const std::string& getId() const { return _id; }
  int getDifficulty() const { return _difficulty; }
  const Value& getStageId() const { return _stageId; }
  double getCombat() const { return _combat; }

 private:
  std::string _id;
  const Value& _row;
  int _difficulty = 1;
  Value _stageId = 0;
  double _combat = 0;
  // The coins that the enemies bring.
  Value _coin = 0;
  Value _statusMap = Value::map();
};

/// An element that offers several parties of enemies, of which the player fights one. Parties that were once offered
/// stay.
class GridEnemyChoice : public GridElement {
 public:
  using GridElement::GridElement;
  void sync(const Value& record) override;
  const std::map<int, GridStageEnemy>& getEnemysList() const { return _enemies; }
  /// The data for a fight against a party; null for an index without one.
  Value getEnemyDataByIndex(int index) const;
  int getSelectedDifficult() const { return _selected; }
  void setSelectedDifficult(int index) { _selected = index; }
  bool getSweepDone() const { return record()["sweepDone"].boolean(); }
  std::string getTextDesStr() const { return getStateEffect()["text"].text(); }
  EnemyLook getShowEnemyAnim() const;

 private:
  std::map<int, GridStageEnemy> _enemies;
  int _selected = 0;
};

/// What a reward on the map is: none of these kinds, Moth Dust, gold, diamonds, or moths.
namespace MythRewardType {
enum : int { kNoReward = 0, kTypeGrow = 1, kTypeGold = 2, kTypeDiamond = 3, kTypeMythGold = 4 };
}

/// A reward that the player can take.
class GridReward : public GridElement {
 public:
  using GridElement::GridElement;
  void sync(const Value& record) override;
  /// {type, code, amount}; null when the server has named no reward.
  const Value& getReward() const { return record()["rewards"].at(0); }
  int getRewardType() const;
  int getRewardQuality() const;
  double getRewardCount() const { return getReward()["amount"].number(); }
  /// The id of the item or currency whose picture the reward shows.
  std::string getRewardInfo() const;
};

/// An element that heals the team.
class GridRecovery : public GridElement {
 public:
  using GridElement::GridElement;
  /// The share of full health that the team gets back; 0 if the table has none.
  double getRecoveryRate() const { return getStateEffect()["hp"].at(0).number(); }
};

std::unique_ptr<GridElement> makeGridElement(const GridTables& tables, const std::string& id, ElementType type);

}  // namespace qel
