/*
 * Carries out a player's batch of actions on a floor of cells and answers with what changed. act()
 * passes each action to perform(), which deals with a pending sweep or open fight first and
 * otherwise picks a handler; the handlers change _floor and ask the mode for goods, heroes and
 * battles. The constructor loads _floor, _fight and _status from one secret, and store() writes
 * them back together. Handlers return 0 or a refusal code, put their results into _result and add
 * screen effects through show(). Fights pass through begin(), which prepares them, and finish(),
 * which makes their result final.
 */
#include "server/features/grid/GridPlay.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "common/OneOf.h"
#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/battle/controller/BattleSession.h"
#include "server/core/Goods.h"
#include "server/core/OpenFight.h"
#include "server/features/eventpoints/DailyCombo.h"

namespace qel {
namespace {

namespace codes = protocol::develop;

// The most actions in a batch. A floor has some thirty cells, so nobody taps so many before an answer comes.
constexpr std::size_t kMostActions = 100;

// Options, boxes and parties are counted from 1, which is also the fallback passed to asInt(). The
// range isn't checked here: choose() and takeBox() check both ends themselves, while the index of
// a party goes on to the mode.
int indexOf(const Value& params, std::string_view name) { return params[name].asInt(1); }

}  // namespace

// For example, mapGoods("0", 50) makes [{type: kMapGoods, code: "0", amount: 50}], 50 of the
// mode's currency. The same form serves as a price for pay() and as a gift for give().
Value mapGoods(std::string_view code, double amount) {
  return Value::list({Value::map({{"type", kMapGoods}, {"code", code}, {"amount", amount}})});
}

// Shows the share that changeHp() returned, not the one in the table, so the screen agrees with
// what the heroes got. It returns true even for a share of 0, and pick() then removes the element.
bool GridMode::recover(GridPlay& play, const GridElement& element) {
  const double share = changeHp(element.getStateEffect()["hp"].at(0).number(), false);
  play.show(MythEffectType::kChangeHp, Value::map({{"a", share}}));
  return true;
}
// Modes without heroes to join or elements of their own keep these defaults. The refusal also
// leaves the element on its cell, because the callers delete it only after a 0.
int GridMode::join(GridPlay&, GridElement&, int) { return codes::kBadRequest; }
int GridMode::pick(GridPlay&, GridElement&) { return codes::kBadRequest; }

GridPlay::GridPlay(PlayerData& player, std::string name, GridMode& mode)
    : _player(player), _name(std::move(name)), _mode(mode), _floor(mode.tables()) {
  // The members are working copies. What a later action changes in them reaches this secret only
  // through store().
  const Value& kept = std::as_const(player).secret(_name + ".floor");
  _floor.sync(kept["cells"]);
  _fight = kept["fight"];
  _status = kept["status"];
}

void GridPlay::store() {
  _player.secret(_name + ".floor") =
      Value::map({{"cells", _floor.record(false)}, {"fight", _fight}, {"status", _status}});
}

// Drops the open fight and the waiting sweep, since their positions belong to the floor that is
// being replaced. Cells that are open from the start never pass through reveal(), so the mode
// decides their content here, before store() saves it.
void GridPlay::enter(GridFloor floor) {
  _floor = std::move(floor);
  _fight = _status = {};
  _entered = true;
  for (const auto& cell : _floor.getGrids())
    if (!cell->isCovered() && cell->getElement()) _mode.decideContent(*cell->getElement());
  store();
}

// Clears the floor's secret but not "<name>.batch", so the numbers of the batches go on counting
// in the next run.
void GridPlay::leave() {
  _floor = GridFloor(_mode.tables());
  _fight = _status = {};
  _player.secret(_name + ".floor") = {};
}

void GridPlay::show(const char* effect, Value content) {
  content.set("type", effect);
  _display.push(std::move(content));
}

// A client that starts again reads the last number here and has to send number + 1 next. The open
// fight appears without its battle data and seeds; fightBegin() hands those out.
Value GridPlay::state() const {
  Value state = Value::map({{"cells", _floor.record(true)},
                            {"status", _status["shown"]},
                            {"number", std::as_const(_player).secret(_name + ".batch")["number"].integer()}});
  if (_fight.isMap())
    state.set("fight", Value::map({{"pos", _fight["pos"]}, {"index", _fight["index"]}, {"team", _fight["team"]}}));
  return state;
}

Answer GridPlay::act(const Value& params) {
  const Value last = std::as_const(_player).secret(_name + ".batch");
  const std::int64_t number = params["number"].integer();
  // Has to come before the other checks, because a repeated batch would fail them. If the last
  // number is 7, then 7 gets the kept answer, 8 is carried out, and 6 or 9 is refused. Without the
  // test for > 0, a request without a number could match a player who has no batch yet.
  if (number > 0 && number == last["number"].integer()) return last["answer"];
  const Value& actions = params["actions"];
  if (number != last["number"].integer() + 1 || !actions.isList() || actions.size() > kMostActions ||
      _floor.getGrids().empty())
    return Answer::refuse(codes::kBadRequest);

  // Taken before the first action, because the changes are found by comparing each cell with this
  // record.
  const Value before = _floor.record(true);
  for (const Value& action : actions.items()) {
    _refusal.resCode = perform(action);
    // Returns before the number of the batch is kept, so the client's next batch has to use the
    // same number again.
    if (_refusal.resCode) return _refusal;
  }

  Value changes = Value::map();
  // After enter(), `before` describes another floor and can't be compared, so all cells are sent.
  if (_entered) {
    changes.set("floor", _floor.record(true));
  } else {
    Value cells = Value::map();
    for (const auto& cell : _floor.getGrids()) {
      const GridPos pos = cell->getLogicPos();
      Value now = cell->record(true);
      // Positions count from 1 and the record from 0: the cell at x 3, y 2 is compared with
      // before[2][1].
      const auto x = static_cast<std::size_t>(pos.x) - 1, y = static_cast<std::size_t>(pos.y) - 1;
      if (!(now == before.at(x).at(y))) cells.set(std::to_string(pos.code()), std::move(now));
    }
    changes.set("cells", std::move(cells));
  }
  _mode.addChanges(changes);
  // After leave() there are no cells. Storing then would write a record into the secret that
  // leave() has just cleared.
  if (!_floor.getGrids().empty()) store();
  Value answer = Value::map({{"res", _result}, {"d", std::move(changes)}, {"display", _display}});
  _player.secret(_name + ".batch") = Value::map({{"number", number}, {"answer", answer}});
  return answer;
}

int GridPlay::perform(const Value& action) {
  // Nothing may follow a fight in its batch: if it were refused, the fight would be undone and could be fought again.
  if (_isFightOver) return codes::kBadRequest;
  const std::string type = action["type"].text();
  const Value& params = action["params"];
  // What is pending comes first: a sweep that waits for the player's answer, or a battle that was never ended.
  if (_status.isMap())
    return type == ActionType::kSweepConfirmType ? sweepConfirm(params["accept"].integer() == 1)
                                                 : static_cast<int>(codes::kConditionMissing);
  // Handled before the cell is looked up, because a report names its battle by the seed and not by
  // a position.
  if (type == ActionType::kFightFinishType) return fightFinish(params);
  GridCell* cell = _floor.getGrid(GridPos::of(action["pos"].asInt()));
  if (!cell) return codes::kBadRequest;
  // While a fight is open, only its own cell accepts actions: beginning it again resumes it, and
  // kFightAutoType ends it by an automatic battle. Everything else, on this cell or another, gets
  // GS_KickOut.
  if (_fight.isMap()) {
    const bool here = _fight["pos"].integer() == cell->getLogicPos().code();
    if (here && type == ActionType::kFightBeginType) return fightBegin(*cell, params);
    if (!here || type != ActionType::kFightAutoType) return GS_KickOut;
    endFight();
    return 0;
  }
  // Asked only after pending sweeps and fights, so a mode that forbids new actions doesn't keep
  // the player from completing those.
  if (!_mode.mayAct(type)) return codes::kConditionMissing;
  // Opening has its own test, canOpen(), and counts itself, so it leaves before canTouch() and the
  // count below.
  if (type == ActionType::kOpenType) return open(*cell);

  if (!_floor.canTouch(cell->getLogicPos())) return codes::kBadRequest;
  // The type is copied now because the action may delete the element or replace the whole floor.
  // From here on the handlers use the cell's element without a null check and rely on canTouch()
  // for that.
  const ElementType with = cell->getElement()->getType();
  _hadNoEffect = false;
  const int code = act(*cell, type, params);
  // An action can succeed and still do nothing, such as an option that the player can't pay. It
  // returns 0, so the batch goes on, but it doesn't count for tasks.
  if (code == 0 && !_hadNoEffect) _mode.countAction(type, with);
  return code;
}

int GridPlay::act(GridCell& cell, const std::string& type, const Value& params) {
  struct Kind {
    const char* type;
    std::function<int()> act;
  };
  // The lambdas capture by reference, which works because the chosen one runs before this function
  // returns. Both kinds of selection end in choose() and differ only in the name of their
  // parameter.
  const Kind kinds[] = {
      {ActionType::kPickType, [&] { return pick(cell); }},
      {ActionType::kActiveType, [&] { return activate(cell); }},
      {ActionType::kClearElmType, [&] { return clear(cell); }},
      {ActionType::kOptionSelectType, [&] { return choose(cell, indexOf(params, "option")); }},
      {ActionType::kSelectType, [&] { return choose(cell, indexOf(params, "index")); }},
      {ActionType::kTakeRewardType, [&] { return takeReward(cell); }},
      {ActionType::kTakeBoxType, [&] { return takeBox(cell, indexOf(params, "index")); }},
      {ActionType::kNpcJoinType,
       [&] {
         const int code = _mode.join(*this, *cell.getElement(), indexOf(params, "index"));
         if (code == 0) cell.deleteElement();
         return code;
       }},
      {ActionType::kFightInfoType, [&] { return fightInfo(cell); }},
      {ActionType::kFightBeginType, [&] { return fightBegin(cell, params); }},
      {ActionType::kFightAutoType, [&] { return fightAuto(cell); }},
      {ActionType::kSweepType, [&] { return sweep(cell, params); }},
      {ActionType::kFloorUpType,
       [&]() -> int {
         const GridElement& door = *cell.getElement();
         if (door.getType() != ElementType::kElementDoor) return codes::kBadRequest;
         if (_mode.keys() < door.record()["needKeys"].integer()) return codes::kConditionMissing;
         // The mode may call enter() or leave() here, and both replace _floor together with its
         // cells. Neither `cell` nor `door` may be used after this call.
         return _mode.floorUp(*this);
       }},
  };
  for (const Kind& kind : kinds)
    if (type == kind.type) return kind.act();
  return codes::kBadRequest;
}

int GridPlay::open(GridCell& cell) {
  if (!_floor.canOpen(cell.getLogicPos())) return codes::kBadRequest;
  reveal([&] { _floor.open(cell.getLogicPos()); });
  _mode.countAction(ActionType::kOpenType, ElementType::kNoElement);
  return 0;
}

// Remembers which cells were covered, because one change can uncover several. Cells that were open
// before are left out, so what they offer isn't decided a second time. `change` must not replace
// the floor, since the list holds plain pointers to its cells.
void GridPlay::reveal(const std::function<void()>& change) {
  std::vector<GridCell*> covered;
  for (const auto& one : _floor.getGrids())
    if (one->isCovered()) covered.push_back(one.get());
  change();
  for (const GridCell* one : covered)
    if (!one->isCovered() && one->getElement()) _mode.decideContent(*one->getElement());
}

int GridPlay::pick(GridCell& cell) {
  GridElement& element = *cell.getElement();
  const Value& effect = element.getStateEffect();
  switch (element.getType()) {
    case ElementType::kElementKey:
    case ElementType::kElementItem:
    case ElementType::kElementReward: {
      // A text in "item" means one piece of that map item; otherwise "reward" says what to give.
      // Entries are appended to "picked", so a batch that picks up two keys reports both, each
      // with its position.
      const Value goods = effect["item"].isText() ? mapGoods(effect["item"].view(), 1) : effect["reward"];
      Value picked = _result["picked"];
      picked.push(Value::map({{"pos", cell.getLogicPos().code()}, {"rewards", _mode.give(goods)}}));
      _result.set("picked", std::move(picked));
      break;
    }
    case ElementType::kElementOneBox:
      show(MythEffectType::kReward, Value::map({{"reward", _mode.give(effect["reward"])}}));
      break;
    case ElementType::kElementHPRecovery:
    case ElementType::kElementHPRecovery1:
      // The comma expression sets the flag and returns 0: the element stays, the batch goes on,
      // and the action isn't counted.
      if (!_mode.recover(*this, element)) return _hadNoEffect = true, 0;
      break;
    case ElementType::kElementBuff:
      _mode.addBuff(*this);
      break;
    default:
      if (const int code = _mode.pick(*this, element)) return code;
  }
  cell.deleteElement();
  return 0;
}

int GridPlay::activate(GridCell& cell) {
  GridElement& element = *cell.getElement();
  if (element.getType() == ElementType::kElementInteractive) return showPanel(cell);
  if (element.getType() != ElementType::kElementText) return codes::kBadRequest;
  // clear() reads this flag: a disposable text can be removed only after it was shown.
  element.set("said", true);
  show(MythEffectType::kBubble,
       Value::map({{"pos", cell.getLogicPos().code()}, {"text", element.getStateEffect()["text"]}}));
  return 0;
}

// Only two kinds of elements can be cleared: a disposable text that was shown, and a set of boxes
// that are all open. With three boxes, the record must hold three entries. The test boxes > 0
// keeps an element without boxes from passing as 0 of 0.
int GridPlay::clear(GridCell& cell) {
  const GridElement& element = *cell.getElement();
  const bool read = element.record()["said"].boolean() && element.getStateEffect()["disposable"].integer() == 1;
  const std::int64_t boxes = element.getStateEffect()["boxes"].integer();
  const bool emptied = boxes > 0 && static_cast<std::int64_t>(element.record()["boxes"].size()) == boxes;
  if (!read && !emptied) return codes::kConditionMissing;
  cell.deleteElement();
  return 0;
}

int GridPlay::takeBox(GridCell& cell, int index) {
  GridElement& element = *cell.getElement();
  const Value& effect = element.getStateEffect();
  if (element.getType() != ElementType::kElementBoxs || index < 1 || index > effect["boxes"].integer())
    return codes::kBadRequest;
  Value boxes = element.record()["boxes"];
  const std::string place = std::to_string(index);
  if (boxes.has(place)) return codes::kAlreadyDone;
  const Value& cost = effect["cost"];
  // Paid only after the index and the box were checked, so a wrong or repeated request costs
  // nothing. The price is of the type kItem, not of the map's own goods, and an amount of 0 means
  // that the box is free.
  if (cost["amount"].number() > 0 &&
      !_mode.pay(Value::list({Value::map(
          {{"type", static_cast<int>(RewardType::kItem)}, {"code", cost["id"]}, {"amount", cost["amount"]}})})))
    return codes::kNotEnough;
  const Value& rewards = effect["rewards"];
  std::vector<std::int64_t> all(rewards.size());
  std::iota(all.begin(), all.end(), 1);
  // Each box holds another reward, until every reward of the list was drawn.
  std::vector<std::int64_t> left = all;
  for (const auto& [other, box] : boxes.members()) std::erase(left, box["drawn"].integer());
  // With three rewards, of which 2 and 3 were drawn, only 1 is left. Once all three are drawn the
  // list stays empty, so each further box draws from all of them again.
  if (left.empty()) left = all;
  const std::int64_t drawn = oneOf(_player.world().random(), left);
  const Value got = _mode.give(rewards.at(static_cast<std::size_t>(drawn) - 1));
  // The number drawn is kept beside the goods, because the goods alone don't tell the next box
  // which row of the list is used up.
  boxes.set(place, Value::map({{"state", 1}, {"rewards", got}, {"drawn", drawn}}));
  element.set("boxes", std::move(boxes));
  _result.set("rewards", got);
  return 0;
}

// --- events

RowOf<"MythBuyBuff"> GridPlay::buyBuff(const Value& row) const {
  // showPanel() takes the displayed price from this row and runStep() the price to pay, so the two
  // agree.
  return _mode.tables().config->requireRow<"MythBuyBuff">(row["Factor"]["buff"].text());
}

/// Shows that the player can't pay. That is no fault of the client, so nothing is refused.
int GridPlay::costFailed(const Value& costs) {
  _hadNoEffect = true;
  show(MythEffectType::kCostFail, Value::map({{"cost", costs}}));
  return 0;
}

int GridPlay::showPanel(GridCell& cell) {
  GridElement& element = *cell.getElement();
  // An event that was started resumes at its stored step; otherwise the element's own panel begins
  // it. Storing the id below is what lets choose() and takeReward() know which panel is open.
  std::string id = element.record()["event"].text();
  if (id.empty()) id = element.getStateEffect()["panel"].text();
  ConfigReader& config = *_mode.tables().config;
  const auto row = config.row<"MythMapEvent">(id);
  if (!row.isMap()) return codes::kBadRequest;
  element.set("event", id);
  const bool reward = row["Type"].view() == EventStep::kPanelReward;
  Value panel = row["Factor"];
  panel.set("id", id);
  panel.set("type", reward ? "REWARD" : "OPTION");
  panel.set("pos", cell.getLogicPos().code());
  // The panel also names prices that only the next step of an option takes.
  for (std::size_t i = 0; i < panel["option"].size(); ++i) {
    // If option 2 leads to a purchase with a Cost of 30, cost[1] of the panel becomes 30 of the
    // currency. Only this copy changes: choose() charges the price in the table, and runStep()
    // charges the 30, so the purchase isn't paid twice.
    const auto next = config.row<"MythMapEvent">(row["Next"].at(i).at(0).view());
    if (next["Type"].view() == EventStep::kBuyBuff)
      panel.edit("cost").editAt(i) = mapGoods("0", buyBuff(next)["Cost"].number());
  }
  if (reward) panel.set("rewards", rewardContent(_player.world(), panel["reward"].view()));
  show(MythEffectType::kPopUp, Value::map({{"panel", std::move(panel)}}));
  return 0;
}

int GridPlay::choose(GridCell& cell, int option) {
  const GridElement& element = *cell.getElement();
  ConfigReader& config = *_mode.tables().config;
  std::string id = element.record()["event"].text();
  // An element of this type can be answered without showPanel() having stored an event, so its
  // panel comes from the table. Any other element needs an open event.
  if (id.empty() && element.getType() == ElementType::kElementItemSel) id = element.getStateEffect()["panel"].text();
  const auto row = config.row<"MythMapEvent">(id);
  const Value& options = row["Factor"]["option"];
  if (row["Type"].view() != EventStep::kPanelOption || option < 1 || option > static_cast<int>(options.size()))
    return codes::kBadRequest;
  if (const Value& cost = row["Factor"]["cost"].at(static_cast<std::size_t>(option) - 1);
      cost.size() > 0 && !_mode.pay(cost))
    return costFailed(cost);
  const Value& ways = row["Next"].at(static_cast<std::size_t>(option) - 1);
  if (ways.empty()) return codes::kBadRequest;
  // The number drawn counts from 1, hence the - 1 below. With three possible ways, 1 to 3 become
  // the places 0 to 2.
  const int way = _player.world().random().random(static_cast<int>(ways.size()));
  runEvent(cell, ways.at(static_cast<std::size_t>(way) - 1).text());
  return 0;
}

int GridPlay::takeReward(GridCell& cell) {
  const std::string id = cell.getElement()->record()["event"].text();
  const auto row = _mode.tables().config->row<"MythMapEvent">(id);
  if (row["Type"].view() != EventStep::kPanelReward) return codes::kBadRequest;
  // The goods come from the table's row, not from the panel that was shown. runEvent() then moves
  // the stored event on, so the same panel can't be taken again unless the event leads back to it.
  _result.set("rewards", _mode.give(row["Factor"]["reward"]));
  runEvent(cell, row["Next"].text());
  return 0;
}

/// Runs an event from step `id` on, until a panel waits for the player's answer or the event ends. If the element is
/// still there then, its event can start anew.
void GridPlay::runEvent(GridCell& cell, std::string id) {
  for (;;) {
    const auto row = _mode.tables().config->row<"MythMapEvent">(id);
    // Stored before the step runs, so that a panel which stops the loop is the one that the
    // player's next answer refers to. The loop ends at a panel, a removal, a purchase that isn't
    // needed or can't be paid, or an id without a row; the table's Next has to lead to one of
    // these.
    if (cell.getElement()) cell.getElement()->set("event", id);
    if (!row.isMap() || !runStep(cell, row)) return;
    id = row["Next"].text();
  }
}

// Returns true when the event should go on with the row's Next, and false when it stops here.
bool GridPlay::runStep(GridCell& cell, RowOf<"MythMapEvent"> row) {
  const std::string type = row["Type"].text();
  const Value& factor = row["Factor"];
  if (type == EventStep::kRemoveSelf) return cell.deleteElement(), false;
  if (type == EventStep::kPanelReward || type == EventStep::kPanelOption) return showPanel(cell), false;
  if (type == EventStep::kBuyBuff) {
    // Asked before paying, so that healthy heroes cost the player nothing. Resetting the event
    // makes the element begin with its first panel the next time, instead of returning to the
    // middle of the purchase.
    if (!_mode.needsHealing(*this)) {
      cell.getElement()->set("event", "");
      _hadNoEffect = true;
      return false;
    }
    const auto buff = buyBuff(row);
    if (const Value cost = mapGoods("0", buff["Cost"].number()); !_mode.pay(cost)) {
      cell.getElement()->set("event", "");
      costFailed(cost);
      return false;
    }
    const double share =
        _mode.changeHp(_mode.withHealingBonus(buff["Factor"].number()), buff["Type"].view() == "HP_RECOVER_ONE");
    show(MythEffectType::kChangeHp, Value::map({{"a", share}}));
    return true;
  }
  if (type == MythEffectType::kAddBuff) return _mode.addBuff(*this), true;
  // A copy of the table's values, in which the health and rewards really given replace the planned
  // ones. Types without a line of their own below change nothing on the server and are only shown.
  Value shown = factor;
  if (type == MythEffectType::kChangeHp) shown.set("a", _mode.changeHp(factor["a"].number(), false));
  if (type == MythEffectType::kChangeAnger) _mode.changeAnger(factor["b"].number());
  if (type == MythEffectType::kReward) shown.set("reward", _mode.give(factor["reward"]));
  if (type == MythEffectType::kGetItem)
    for (std::size_t i = 0; i < factor["item"].size(); ++i)
      _mode.give(mapGoods(factor["item"].at(i).view(), factor["amount"].at(i).number()));
  show(type.c_str(), std::move(shown));
  return true;
}

// --- fights

int GridPlay::fightInfo(GridCell& cell) {
  const GridElement& enemy = *cell.getElement();
  if (!enemy.isEnemy()) return codes::kBadRequest;
  show(MythEffectType::kBattle, Value::map({{"pos", cell.getLogicPos().code()},
                                            {"robotInfo", _mode.robotInfo(enemy)},
                                            {"robotPlayer", enemy.record()["robotPlayer"]}}));
  return 0;
}

// Only prepares a fight and doesn't open it, so sweep() can use it without touching _fight. Both
// seeds are kept with the battle data, so the same battle can be fought again later. logicSeed
// also identifies the battle when the client reports its result.
Answer GridPlay::begin(GridCell& cell, int index, const Value& team) {
  if (!cell.getElement()->isEnemy()) return Answer::refuse(codes::kBadRequest);
  Answer prepared = _mode.prepareFight(*cell.getElement(), index, team);
  if (prepared.resCode) return prepared;
  GeneralRandom& random = _player.world().random();
  Value fight = Value::map(
      {{"pos", cell.getLogicPos().code()}, {"index", index}, {"team", team}, {"battle", std::move(prepared.data)}});
  fight.set("logicSeed", random.random(1, 1 << 30));
  fight.set("dataSeed", random.random(1, 1 << 30));
  return fight;
}

int GridPlay::fightBegin(GridCell& cell, const Value& params) {
  // There are three cases: no fight is open, so a new one starts; the client returns for the first
  // time and gets the same battle; or it returns again and the fight is ended automatically.
  if (!_fight.isMap()) {
    Answer fight = begin(cell, indexOf(params, "index"), params["team"]);
    if (fight.resCode) return fight.resCode;
    _fight = std::move(fight.data);
    if (_mode.hasDailyCombo()) _fight.set("comboArt", beginDailyCombo(_player));
  } else if (_fight["resumed"].boolean()) {
    endFight();
    return 0;
  } else {
    // A client that comes back gets the same battle once more, and only once.
    _fight.set("resumed", true);
  }
  // The answer carries the seeds and the battle data that the client needs. The team is erased
  // only from this copy, since state() still reads it from _fight.
  _result = _fight;
  _result.erase("team");
  return 0;
}

// The battle must have ended, since its result is read here. Each wave has six places, so a member
// at place 3 of the second wave gets 6 + 3 = 9.
GridFight GridPlay::outcome(const BattleSimulator& battle) const {
  const BattleSummary summary = battle.summary(true);
  const auto unitsOf = [&summary](const PlayerSetup& side) {
    constexpr int kPlaces = 6;
    std::vector<GridFight::Unit> units;
    int before = 0;
    for (const WaveData& wave : side.waves) {
      for (const WaveMember& member : wave.formation)
        units.push_back({summary.units.at(member.fighter.id), before + member.pos.at(0)});
      before += kPlaces;
    }
    std::ranges::stable_sort(units, [](const auto& a, const auto& b) { return a.pos < b.pos; });
    return units;
  };
  return {battle.result()->result == kBattleSideA, unitsOf(battle.setup().playerA), unitsOf(battle.setup().playerB)};
}

int GridPlay::fightFinish(const Value& params) {
  // Kept apart from the floor's secret, which leave() clears, so the answer can be repeated even
  // when the floor is gone.
  const std::string kept = _name + ".lastFight";
  const std::int64_t reported = params["battle"].integer();
  // A client that missed the answer gets it again here. After a restart it reports the fight in a new batch, so the
  // number of the batch can't tell that this is a repetition.
  if (const Value& last = std::as_const(_player).secret(kept); last.isMap() && last["battle"].integer() == reported) {
    _result = last["result"];
    return 0;
  }
  if (!_fight.isMap() || _fight["logicSeed"].integer() != reported) return GS_BATTLE_VERIFY_ERROR1;
  const auto [battle, refusal] = verifyReport(
      _player, {.setup = _mode.battle(_fight["battle"])}, _fight, params["resultData"],
      [floor = _name + ".floor"](PlayerData& player) -> Value& { return player.secret(floor).edit("fight"); });
  // act() overwrites only resCode in _refusal, so the rest of this refusal still reaches the
  // client.
  if (!battle) return _refusal = refusal, refusal.resCode;
  if (_mode.hasDailyCombo()) endDailyCombo(_player, battle->records());
  // The fight is closed before finish() runs, so nothing called from there finds it still open.
  const Value fight = std::exchange(_fight, {});
  _result = finish(fight, fight["granted"].boolean() ? grantedVictory(fight) : outcome(*battle), {});
  _player.secret(kept) = Value::map({{"battle", reported}, {"result", _result}});
  return 0;
}

// Uses the fight's own seeds and lets the AI play the player's side. It changes neither _fight nor
// the floor, so sweep() can show a result before it counts.
GridFight GridPlay::fightAutomatically(const Value& fight) {
  BattleSetup setup = _mode.battle(fight["battle"]);
  setup.playerA.ai.enabled = true;
  BattleSimulator battle(std::move(setup), {fight["logicSeed"].integer(), fight["dataSeed"].integer()});
  battle.run();
  return outcome(battle);
}

void GridPlay::grantVictory() {
  if (!_fight.isMap()) return;
  _fight.set("granted", true);
  store();
}

// The battle is fought only to get the list of units with their places. Its outcome is then
// overwritten: the player's units get hp0 back, and the enemies are dead with 0.
GridFight GridPlay::grantedVictory(const Value& fight) {
  GridFight result = fightAutomatically(fight);
  result.win = true;
  for (GridFight::Unit& unit : result.playerUnitStatus) unit.hp = unit.hp0, unit.dead = false;
  for (GridFight::Unit& unit : result.enemyUnitStatus) unit.hp = 0, unit.dead = true;
  return result;
}

/// Makes the result of a fight final, and returns {result, reward, star}. A beaten enemy is removed, and may leave
/// another element. `known` is the reward, if it was worked out before; null otherwise.
Value GridPlay::finish(const Value& fight, const GridFight& result, const Value& known) {
  _isFightOver = true;
  GridCell& cell = *_floor.getGrid(GridPos::of(fight["pos"].asInt()));
  const int index = fight["index"].asInt();
  // An accepted sweep passes the reward that the player has already seen, so it isn't worked out
  // anew.
  const Value reward = known.isNull() ? _mode.reward(*cell.getElement(), index, result) : known;
  const int stars = _mode.stars(*cell.getElement(), index, result);
  // Read now because the element is deleted after a victory. The mode still needs the enemy in
  // applyFight(), so the deletion has to follow that call.
  const std::string left = cell.getElement()->getConfig()["DeadEffect"]["id"].text();
  _mode.applyFight(*this, *cell.getElement(), index, result, reward);
  if (result.win) {
    cell.deleteElement();
    if (!left.empty()) {
      _floor.put(cell.getLogicPos(), Value::map({{"id", left}}));
      cell.setState(GridState::kOpen);
    }
    reveal([this] { _floor.liftFog(); });
  } else {
    // A hidden enemy attacks only once. From now on the player has to begin the fight.
    cell.getElement()->set("fought", true);
  }
  return Value::map({{"result", writeFields(result)}, {"reward", reward}, {"star", stars}});
}

bool GridPlay::awaitResultOnce() {
  if (!_fight.isMap() || _fight["awaited"].boolean()) return false;
  // The mark is part of the fight and stored at once, so it outlasts this object and goes away
  // with the fight.
  _fight.set("awaited", true);
  store();
  return true;
}

// Doesn't store anything itself. Within a batch act() does that afterwards; a caller outside a
// batch has to call store(). The result goes to the display, not to "res".
void GridPlay::endFight() {
  if (!_fight.isMap()) return;
  const Value fight = std::exchange(_fight, {});
  Value shown = finish(fight, fightAutomatically(fight), {});
  show(MythEffectType::kAutoBattle, std::move(shown));
}

int GridPlay::fightAuto(GridCell& cell) {
  const auto* enemy = dynamic_cast<const GridEnemy*>(cell.getElement());
  if (!enemy || !enemy->getIsAutoEnemy()) return codes::kBadRequest;
  // The request names neither party nor team, so the first party and the mode's own team are used.
  // The fight is opened only for endFight() to close it at once.
  Answer fight = begin(cell, 1, _mode.team());
  if (fight.resCode) return fight.resCode;
  _fight = std::move(fight.data);
  endFight();
  return 0;
}

int GridPlay::sweep(GridCell& cell, const Value& params) {
  GridElement& enemy = *cell.getElement();
  if (enemy.record()["sweepDone"].boolean()) return codes::kAlreadyDone;
  const int index = indexOf(params, "index");
  const Value& team = params["team"].isMap() ? params["team"] : _mode.team();
  Answer fight = begin(cell, index, team);
  if (fight.resCode) return fight.resCode;
  // Fought and shown, but not final: no goods are given and the enemy stays. Until the player
  // answers, _status makes perform() refuse everything but the confirmation.
  const GridFight result = fightAutomatically(fight.data);
  const Value reward = _mode.reward(enemy, index, result);
  _result = Value::map({{"result", writeFields(result)}, {"reward", reward}});
  _status = Value::map({{"fight", std::move(fight.data)}});
  _status.set("shown", Value::map({{"pos", Value::map({{"xy", cell.getLogicPos().code()}})},
                                   {"index", index},
                                   {"fightInfo", Value::map({{"robotInfo", _mode.robotInfo(enemy)}})},
                                   {"result", _result["result"]},
                                   {"reward", reward}}));
  return 0;
}

int GridPlay::sweepConfirm(bool accept) {
  if (!accept && !_mode.mayRefuseSweep()) return codes::kBadRequest;
  const Value status = std::exchange(_status, {});
  // An enemy whose sweep was refused can't be swept again, because a player who could repeat sweeps until he wins would
  // never lose.
  if (!accept) {
    _floor.getGrid(GridPos::of(status["fight"]["pos"].asInt()))->getElement()->set("sweepDone", true);
    return 0;
  }
  const Value& shown = status["shown"];
  // Reads back the stored result instead of fighting again, so the player gets exactly the outcome
  // and the reward that he accepted.
  _result = finish(status["fight"], readFields<GridFight>(shown["result"]), shown["reward"]);
  return 0;
}

}  // namespace qel
