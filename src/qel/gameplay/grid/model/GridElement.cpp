/*
 * Gives the elements of a map their data, which comes from two places: a fixed table row, found by
 * id, and a changing record that sync() merges in. Getters choose between the two, and for
 * interactive elements they also pick the part for the current state. makeGridElement() chooses
 * the class by type; enemies with a choice and rewards extend sync() and call the base version
 * within it.
 */
#include "qel/gameplay/grid/model/GridElement.h"

#include <array>

#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/reward/model/RewardRow.h"

namespace qel {
namespace {

// What tables call each ElementType, in the order of the enum, from 1.
constexpr std::array<std::string_view, 18> kWords{
    "KEY",  "DOOR", "ENEMY",       "BOXS",     "ONEBOX",      "NPCSEL",       "REWARD", "HPRECOVERY", "HPRECOVERY1",
    "BUFF", "TEXT", "INTERACTIVE", "ENEMYSEL", "NPCGROUPSEL", "NPCCOWNEDSEL", "ITEM",   "ITEMSEL",    "LETTER"};

EnemyLook enemyLook(const Value& stateModel) {
  const std::string_view holo = stateModel["holo"].view();
  if (holo == "S") return {"boss3_fengshen", 1, 0.85};
  if (holo == "B") return {"boss1_fengshen", 1.3, 1};
  return {"boss2_fengshen", 1, 1};
}

/// The type of a reward {type, code, amount}.
RewardType typeOf(const Value& reward) { return static_cast<RewardType>(reward["type"].integer()); }

}  // namespace

// The first word stands for the enum's value 1, hence the added 1: "KEY" at index 0 gives 1,
// "ENEMY" at index 2 gives 3. An unknown word gives kNoElement.
ElementType elementTypeOf(std::string_view word) {
  for (std::size_t i = 0; i < kWords.size(); ++i)
    if (kWords[i] == word) return static_cast<ElementType>(i + 1);
  return ElementType::kNoElement;
}

GridElement::GridElement(const GridTables& tables, std::string id, ElementType type)
    : _tables(tables), _id(std::move(id)), _type(type), _row(tables.config->row<"MythMapElement">(_id)) {}

// Merges the record into the known one. A field that is missing or null keeps its old value, so a
// record can't remove a field.
void GridElement::sync(const Value& record) {
  for (const auto& [key, value] : record.members())
    if (!value.isNull()) _record.set(key, value);
}

std::string GridElement::getElementState() const {
  const Value& state = _record["state"];
  return state.isText() ? state.text() : _row["InitialState"].text();
}

// Interactive elements have their values listed by state, so the current state chooses one. For
// other types the value itself is returned.
const Value& GridElement::ofState(const Value& states) const {
  return _type == ElementType::kElementInteractive ? states[getElementState()] : states;
}

std::string GridElement::getModelType() const {
  const std::string type = getStateModel()["modelType"].text();
  return type.empty() ? "HERO" : type;
}

std::string GridElement::getModelId() const {
  return _type == ElementType::kElementInteractive && getModelType() == "IMG" ? "Model_H001" : getModel();
}

std::string GridElement::getImg() const { return "asset/ui/myth/" + getModel() + ".png"; }

// A box of type kElementBoxs is a gift only when the amount of its cost is 0.
bool GridElement::isGift() const {
  return _type == ElementType::kElementOneBox || _type == ElementType::kElementReward ||
         _type == ElementType::kElementBuff ||
         (_type == ElementType::kElementBoxs && getStateEffect()["cost"]["amount"].integer() == 0);
}

// A "boss" in the record wins over the table, also when it is false.
bool GridElement::getIsBoss() const {
  return _record.contains("boss") ? _record["boss"].boolean() : _row["IsBoss"].integer() != 0;
}

EnemyLook GridEnemy::getShowEnemyAnim() const { return enemyLook(getStateModel()); }

std::string GridEnemy::getModelHeadId() const {
  return tables()
      .config->getDataByNameIdAndKey(tables().stages, getRobotPlayer()["stageId"].text(), "PointHead")
      .text();
}

GridStageEnemy::GridStageEnemy(const GridTables& tables, std::string id)
    : _id(std::move(id)), _row(tables.config->getRecordById(tables.stages, _id)) {}

void GridStageEnemy::sync(const Value& record) {
  if (const Value& given = record["difficulty"]; !given.isNull()) _difficulty = given.asInt();
  if (const Value& given = record["combat"]; !given.isNull()) _combat = given.number();
  if (const Value& given = record["coin"]; !given.isNull()) _coin = given;
  if (const Value& given = record["stageId"]; !given.isNull()) _stageId = given;
  if (const Value& given = record["statusMap"]; !given.isNull()) _statusMap = given;
}

Value GridStageEnemy::getPlayerData() const {
  return Value::map({{"statusMap", _statusMap},
                     {"combat", _combat},
                     {"coin", _coin},
                     {"stageId", _stageId},
                     {"enemyStatus", _statusMap}});
}

// Once true, sweepDone survives a record that says false: it is read before the merge, which could
// overwrite it, and set again afterwards.
void GridEnemyChoice::sync(const Value& record) {
  const bool swept = getSweepDone();
  GridElement::sync(record);
  if (swept) set("sweepDone", true);
  for (const auto& [key, enemy] : record["robotPlayers"].members()) {
    const int index = Value(key).asInt();
    // try_emplace() creates an enemy only for a new index. A known one keeps its object and merges
    // the record, and enemies that the record leaves out stay.
    _enemies.try_emplace(index, tables(), enemy["stageId"].text()).first->second.sync(enemy);
  }
  if (const Value& given = record["selectedDifficult"]; !given.isNull()) _selected = given.asInt();
}

Value GridEnemyChoice::getEnemyDataByIndex(int index) const {
  const auto found = _enemies.find(index);
  return found == _enemies.end() ? Value() : found->second.getPlayerData();
}

EnemyLook GridEnemyChoice::getShowEnemyAnim() const { return enemyLook(getStateModel()); }

void GridReward::sync(const Value& record) {
  if (!record.isMap()) return;
  // Unlike other fields, "rewards" is set after the merge even if the record has none, so old
  // rewards don't stay.
  GridElement::sync(record);
  set("rewards", record["rewards"]);
}

int GridReward::getRewardType() const {
  const std::string code = getReward()["code"].text();
  if (code == "0" && typeOf(getReward()) == RewardType::kMythGrow) return MythRewardType::kTypeGrow;
  if (code == "IR_Gold") return MythRewardType::kTypeGold;
  if (code == "IR_Myth") return MythRewardType::kTypeMythGold;
  if (code == "IR_Diamond" || code == "IR_DiamondVIP") return MythRewardType::kTypeDiamond;
  return MythRewardType::kNoReward;
}

int GridReward::getRewardQuality() const {
  if (typeOf(getReward()) != RewardType::kItem) return 0;
  return tables().config->row<"Item">(getReward()["code"].text())["Quality"].asInt();
}

// Reads the reward from the table and not from the record. The row needs at least one entry, of
// which the first is taken.
std::string GridReward::getRewardInfo() const {
  const RewardRow& row = tables().config->row<RewardRow>(getStateEffect()["reward"].view());
  return row.content.written().at(0)["code"].text();
}

// Units with more health weigh more: 50 of 100 and 300 of 300 make 350 / 400 = 0.875. Without
// units, or with a total maximum of 0, the health counts as full, which also avoids a division by
// zero.
double healthOf(const Value& units) {
  double left = 0, all = 0;
  for (const Value& unit : units.items()) {
    left += unit["hp"].number();
    all += unit["hpMax"].number();
  }
  return all > 0 ? left / all : 1;
}

// Types without a class of their own become a plain GridElement, so an unknown type doesn't give
// null.
std::unique_ptr<GridElement> makeGridElement(const GridTables& tables, const std::string& id, ElementType type) {
  switch (type) {
    case ElementType::kElementEnemy:
      return std::make_unique<GridEnemy>(tables, id, type);
    case ElementType::kElementEnemySel:
      return std::make_unique<GridEnemyChoice>(tables, id, type);
    case ElementType::kElementReward:
      return std::make_unique<GridReward>(tables, id, type);
    case ElementType::kElementHPRecovery:
    case ElementType::kElementHPRecovery1:
      return std::make_unique<GridRecovery>(tables, id, type);
    default:
      return std::make_unique<GridElement>(tables, id, type);
  }
}

}  // namespace qel
