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

/// Where a mode's elements look things up: everybody who can stand on a patch is a row of its table of stages.
struct GridTables {
  ConfigReader* config = nullptr;
  // "MythStage"
  std::string stages;
};

/// What lies or stands on a patch: a row of "MythMapElement", and what the server says of this one.
///
/// The server keeps the same objects; whatever it must remember stands in the record.
class GridElement {
 public:
  GridElement(const GridTables& tables, std::string id, ElementType type);
  virtual ~GridElement() = default;
  GridElement(const GridElement&) = delete;
  GridElement& operator=(const GridElement&) = delete;

  /// Takes what the record names and keeps the rest.
  virtual void sync(const Value& record);
  const Value& record() const { return _record; }
  /// For the server, which writes what happened here.
  void set(std::string_view key, Value value) { _record.set(key, std::move(value)); }

  const std::string& getId() const { return _id; }
  ElementType getType() const { return _type; }
  RowOf<"MythMapElement"> getConfig() const { return _row; }

  // --- how it behaves
  /// Nobody gets past it.
  bool obstructs() const { return _row["Obstruct"].integer() != 0; }
  /// It is seen from afar.
  bool removesFog() const { return _row["RemoveFog"].integer() != 0; }
  /// It shows itself to whoever comes near, instead of lying under its cover.
  bool removesShelter() const { return _row["RemoveShelter"].integer() != 0; }
  bool isEnemy() const { return _row["IsEnemy"].integer() != 0; }
  /// Keys and heaps: whoever walks over them takes them along. Tea and irons wait for their moment.
  bool isLoose() const {
    return _type == ElementType::kElementKey || _type == ElementType::kElementItem ||
           _type == ElementType::kElementReward;
  }

  /// Whoever takes it pays nothing and is better off.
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
  /// The figure; some standard one for whatever is a picture.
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

/// What is left of a party's health, by {hp, hpMax} of each; all of it when there is nobody.
double healthOf(const Value& units);

/// The ring of light around whoever blocks the way.
struct EnemyLook {
  std::string animation;
  double heroScale = 1, animationScale = 1;
};

/// A party that blocks the way, or waits under its cover when it is `auto`.
class GridEnemy : public GridElement {
 public:
  using GridElement::GridElement;
  /// {stageId, combat, enemyStatus: [{heroId, pos, hp, hpMax}]}
  const Value& getRobotPlayer() const { return record()["robotPlayer"]; }
  bool getSweepDone() const { return record()["sweepDone"].boolean(); }
  bool getIsAutoEnemy() const { return getStateEffect()["auto"].integer() == 1; }
  std::string getShowAutoText() const { return getStateEffect()["autoDesc"].text(); }
  EnemyLook getShowEnemyAnim() const;
  /// The head of its leader; "" for an unknown stage.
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
  Value _coin = 0;
  Value _statusMap = Value::map();
};

/// A choice between parties of different strength. Who was once offered stays on offer.
class GridEnemyChoice : public GridElement {
 public:
  using GridElement::GridElement;
  void sync(const Value& record) override;
  const std::map<int, GridStageEnemy>& getEnemysList() const { return _enemies; }
  /// What a fight against one of them starts from; null for a place that has none.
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

namespace MythRewardType {
enum : int { kNoReward = 0, kTypeGrow = 1, kTypeGold = 2, kTypeDiamond = 3, kTypeMythGold = 4 };
}

/// Something to take along.
class GridReward : public GridElement {
 public:
  using GridElement::GridElement;
  void sync(const Value& record) override;
  /// {type, code, amount}; empty when the server said none.
  const Value& getReward() const { return record()["rewards"].at(0); }
  int getRewardType() const;
  int getRewardQuality() const;
  double getRewardCount() const { return getReward()["amount"].number(); }
  /// The item or currency whose picture stands for it.
  std::string getRewardInfo() const;
};

/// A cup of something warm.
class GridRecovery : public GridElement {
 public:
  using GridElement::GridElement;
  /// The share of full health; 0 without one.
  double getRecoveryRate() const { return getStateEffect()["hp"].at(0).number(); }
};

std::unique_ptr<GridElement> makeGridElement(const GridTables& tables, const std::string& id, ElementType type);

}  // namespace qel
