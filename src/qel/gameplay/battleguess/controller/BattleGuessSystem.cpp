/*
 * Gives the screens of the battle guessing two actions on a fight: betting on one side and
 * watching the replay. A replay is requested from the server, and its report goes to the fight
 * system of the mode it belongs to, together with a route back to the main screen. It also turns
 * the reset of activities into this feature's own event.
 */
#include "qel/gameplay/battleguess/controller/BattleGuessSystem.h"

#include "protocol/battleguess.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/arena/api.h"
#include "qel/gameplay/battleguess/api.h"
#include "qel/gameplay/battleguess/view/BattleGuessBetMediator.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/ruxfight/api.h"

namespace qel {

BattleGuessSystem::BattleGuessSystem(Client& client) : Actor(client) {
  mapEvent(EVT_ACTIVITY_RESET, [this](const None&) { dispatch(EVT_BATTLE_GUESS_RESET); });
}

void BattleGuessSystem::choose(const BattleGuessActivity& activity, const BattleGuessRecord& battle,
                               const BattleGuessPlayer& side) {
  if (activity.getHisBattleTimesById(battle.betNumId)) return showTip(text("Battle_Bet_Tips1"));
  popup(kBattleGuessBetView, {activity.getId(), battle.betNumId, side.rid});
}

void BattleGuessSystem::watch(const std::string& activityId, const BattleGuessRecord& battle) {
  if (!mayFight(client())) return;
  const int operation = protocol::battleguess::kWatch;
  // The answer comes later, so the callback holds copies of the id and the mode. `battle` is only
  // a reference, which may not last that long.
  get<ActivitySystem>().requestDoActivity(activityId,
                                          Value::map({{"doActivityType", operation}, {"betNumId", battle.betNumId}}),
                                          bind([this, activityId, scene = battle.sceneType](const Value& answer) {
                                            enterBattle(activityId, scene, answer["data"]["report"]);
                                          }));
}

/// Plays the fight with the system of the mode that it comes from.
void BattleGuessSystem::enterBattle(const std::string& activityId, const std::string& sceneType, const Value& report) {
  const auto fight = readFields<ArenaFight>(report);
  const Route back = Route::to(kBattleGuessMainView, {activityId});
  // Set before the fight starts, so that the main screen finds it when the route leads back there.
  // A report without records leaves it false, and the list does not open.
  _enterReport = !fight.records.isNull();
  if (sceneType == GameEnvType::kRux) {
    get<RuxFightSystem>().enterBattle(fight, {.mainPlayerId = fight.report.attacker.rid, .back = back});
    return;
  }
  // Every mode other than kRux and kClubArena is played as a fight of the ordinary arena.
  const ArenaSystemType type =
      sceneType == GameEnvType::kClubArena ? ArenaSystemType::kClubArena : ArenaSystemType::kArena;
  arenaOf(client(), type).enterBattle(fight, ArenaBattleFrom::kBattleGuess, back);
}

}  // namespace qel
