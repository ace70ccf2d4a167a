/*
 * Keeps a player's open fight of a mode as a secret, from the drawing of its seeds to the answer
 * for its result. The logicSeed that begin() stores also identifies the fight, and finishGame()
 * takes a report only under that number. finish() wraps it for battles, which verifyReport()
 * simulates again. The last answer is stored beside the fight, so that a repeated report isn't
 * rewarded twice. payBack() flags a fight whose price it returns, and finishGame() charges for a
 * flagged one again.
 */
#include "server/core/OpenFight.h"

#include <utility>

#include "legs/TimeUtil.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/battle/controller/PerformedCombos.h"
#include "qel/battle/core/ComboRecipes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "server/core/Goods.h"

namespace qel {

namespace {

// So many wrong reports end a fight as lost.
constexpr int kMostWrongReports = 4;

Value surrender(const PlayerData& player) {
  const std::vector<RecordedInput> inputs{{1, {player.roleId(), BattleOp::kLeave}}};
  return Value::map({{"opData", writeFields(inputs)}});
}

/// How a battle ended for the player who reported it.
OpenFight::Fought outcome(const PlayerData& player, const Value& fight, BattleSimulator& battle) {
  const int result = battle.result()->result;
  OpenFight::Fought fought{fight, battle, result == kBattleSideA, 0, {.result = result}};
  for (const auto& [id, side] : battle.summary(true).players) {
    if (id == player.roleId())
      fought.fallen = side.unitsDeath;
    else {
      fought.end.hp = side.hpTotal;
      fought.end.hpTotal = side.hpMaxTotal;
    }
  }
  return fought;
}

}  // namespace

OpenFight::OpenFight(const std::string& name, Price price)
    : _open(name + ".battle"), _last(name + ".lastAnswer"), _price(std::move(price)) {}

protocol::BegunFight OpenFight::begin(PlayerData& player, Value shown, const Value& kept) const {
  World& world = player.world();
  shown.set("logicSeed", world.random().random(1, 1 << 30));
  shown.set("dataSeed", world.random().random(1, 1 << 30));
  Value fight = kept;
  // Shown values go in after the kept ones and win where names are equal, so `kept` can't replace
  // the seeds. `begun` is added to the stored fight alone, not to what is returned.
  for (const auto& [name, value] : shown.members()) fight.set(name, value);
  fight.set("begun", world.get<TimeUtil>().now());
  player.secret(_open) = std::move(fight);
  return shown;
}

const Value& OpenFight::opened(const PlayerData& player) const { return player.secret(_open); }

Value OpenFight::leave(PlayerData& player) const {
  Value fight = opened(player);
  if (!fight.isNull()) player.secret(_open) = {};
  return fight["paidBack"].boolean() ? Value() : fight;
}

Answer OpenFight::finishGame(PlayerData& player, std::int64_t reported,
                             const std::function<Answer(const Value&)>& end) const {
  const Value fight = opened(player), last = std::as_const(player).secret(_last);
  const std::int64_t open = fight["logicSeed"].integer();
  // A repeated report gets its last answer again. If that answer began the next fight of a series, and the player has
  // left that fight since, the answer doesn't count any more.
  const bool stands = last.isMap() && (!last.has("next") || last["next"].integer() == open);
  // With {battle: 7, next: 9} stored, another report of 7 gets the old answer while fight 9 is
  // open. Once the player has left 9, the report falls through to the check below and is refused.
  if (stands && last["battle"].integer() == reported) return last["data"];
  if (fight.isNull() || open != reported) return Answer::refuse(GS_BATTLE_VERIFY_ERROR1, "no such battle");

  // Emptied before `end` runs, because `end` may begin the next fight under the same key. Whatever
  // is open afterwards is that one.
  player.secret(_open) = {};
  const Answer answer = end(fight);
  if (answer.resCode != GS_SUCCESS) return answer;
  const Value next = opened(player);
  if (fight["paidBack"].boolean()) {
    // The price was given back, so it is due again. Within a series it is due only after the last fight, because the
    // player may still stay away from the next one.
    if (!next.isNull())
      player.secret(_open).set("paidBack", true);
    else if (const int code = spend(player, _price(player, fight)))
      return Answer::refuse(code);
  }
  Value kept = Value::map({{"battle", reported}, {"data", answer.data}});
  if (!next.isNull()) kept.set("next", next["logicSeed"]);
  player.secret(_last) = std::move(kept);
  return answer;
}

Answer OpenFight::finish(PlayerData& player, const protocol::FightReport& report,
                         const std::function<Rules(const Value&)>& rules,
                         const std::function<Answer(const Fought&)>& end) const {
  return finishGame(player, report.battle, [&](const Value& fight) -> Answer {
    // The callback goes into the refusal and can run after finish() has returned, so this
    // OpenFight has to live until then.
    const auto [battle, refusal] = verifyReport(player, rules(fight), fight, report.resultData,
                                                [this](PlayerData& player) -> Value& { return player.secret(_open); });
    return battle ? end(outcome(player, fight, *battle)) : refusal;
  });
}

void OpenFight::payBack(PlayerData& player) const {
  const Value fight = opened(player);
  if (fight.isNull() || fight["paidBack"].boolean()) return;
  // The flag keeps the next login from paying again. It also tells finishGame() to take the price
  // back if a result comes.
  player.secret(_open).set("paidBack", true);
  qel::payBack(player, _price(player, fight), fight["begun"].integer());
}

VerifiedFight verifyReport(PlayerData& player, const OpenFight::Rules& rules, const Value& fight, const Value& reported,
                           std::function<Value&(PlayerData&)> stored) {
  const BattleSeeds seeds{fight["logicSeed"].integer(), fight["dataSeed"].integer()};
  auto battle = verifyBattle(rules.setup, seeds, reported, rules.guide);
  if (!battle || battle->result()->result != reported["result"].integer()) {
    Answer refusal = battle ? Answer::refuse(GS_BATTLE_VERIFY_ERROR2, "another result")
                            : Answer::refuse(GS_BATTLE_VERIFY_ERROR1, "no inputs");
    // The first three wrong reports are refused with counts 1, 2 and 3. The fourth makes it 4, so
    // the battle is simulated as a surrender and finish() has a battle to pass to `end`.
    const int wrongReports = fight["wrongReports"].asInt() + 1;
    if (wrongReports < kMostWrongReports) {
      // During finishGame() the open fight is already emptied, so the count can't be written here.
      // It is skipped if no fight is stored when this runs.
      refusal.afterRefusal = [stored = std::move(stored), wrongReports](PlayerData& player) {
        if (Value& open = stored(player); open.isMap()) open.set("wrongReports", wrongReports);
      };
      return {nullptr, std::move(refusal)};
    }
    battle = verifyBattle(rules.setup, seeds, surrender(player), rules.guide);
  }
  // Combos come from the records of the simulation, so after a surrender those of the refused
  // report don't count.
  for (const int recipe : completedRecipes(battle->records(), player.roleId())) {
    const std::string path = "player.combo." + comboEffectId(recipe);
    if (player.at(path).integer() != Player::kComboKnown) player.set(path, Player::kComboKnown);
  }
  return {std::move(battle), {}};
}

bool begunToday(PlayerData& player, const Value& fight) {
  const auto& time = player.world().get<TimeUtil>();
  return time.isSameDay(fight["begun"].integer(), time.now());
}

}  // namespace qel
