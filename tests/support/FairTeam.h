#pragma once

#include <string>
#include <utility>

#include "protocol/develop.h"
#include "qel/battle/core/BattleSimulator.h"
#include "qel/battle/extensions/ResourceBattle.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/stage/model/HardStagePoint.h"
#include "qel/gameplay/stage/model/StageResult.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "server/core/LocalServer.h"
#include "support/SimulatedPlayer.h"

namespace qel {

/// Fights at any point of the campaign with the heroes that every player has by 2-6. The team is always exactly as
/// strong as the point recommends.
class FairTeam {
 public:
  explicit FairTeam(ConfigReader& config, const Strings& strings) : _server(_clock, config, strings, {}) {
    _server.game().request(kRole, kRequestPlayerInfo, Value::map());
  }
  /// The enemies of one of the two teams at a hard point; `side` says which.
  Value sideOf(const std::string& pointId, int side) {
    World& world = _server.game().player(kRole)->world();
    return dynamic_cast<const HardStagePoint&>(*world.get<Stages>().getPointById(pointId)).getSide(side);
  }
  struct Fight {
    bool won = false;
    int stars = 0;
    // `takenHealth`: the share of the rival's health that was taken, from 0 to 1.
    double seconds = 0, takenHealth = 0;
  };
  /// Fights as a person with this style would, or automatically when `style` is empty.
  Fight fight(const Value& point, int seed, const std::optional<PlayStyle>& style = {}) {
    BattleSetup setup = against(point);
    const std::string own = setup.playerA.id;
    BattleSimulator battle(std::move(setup), {seed, seed + 1000});
    if (!style) battle.input({.player = own, .op = BattleOp::kAuto, .on = true});
    style ? SimulatedPlayer(battle, own, *style, static_cast<unsigned>(seed)).playToTheEnd() : void(battle.run());
    Fight fight{battle.result()->result == kBattleSideA, 0, battle.frame() / 30.0,
                lostHealthShare(battle.summary(true), own)};
    if (fight.won) fight.stars = earnedStars(point["StarCondition"], battle.summary().players.at(own).unitsDeath);
    return fight;
  }

 private:
  BattleSetup against(const Value& point) {
    PlayerData& player = *_server.game().player(kRole);
    player.set("player.level", point["OpenLevel"]);
    for (const char* hero : {"H002", "H014", "H009", "H015", "H026", "H019"})
      player.set(protocol::develop::heroPath(hero),
                 Value::map({{"level", point["OpenLevel"]}, {"quality", 20}, {"star", 2}, {"exp", 0}, {"expPool", 0}}));
    const std::string environment = point["Type"].text();
    Team team = TeamRules(player.world())
                    .strongest(environment == StageType::kElite  ? TeamType::kElite
                               : environment == StageType::kHard ? TeamType::kHard
                                                                 : TeamType::kMain);
    team.setWaves({team.getWaves().front()});
    Value data = battlePlayerData(player.world(), team, environment);
    const double scale = point["CombatValue"].number() / data["combat"].number();
    data.set("combat", point["CombatValue"]);
    BattleSetup setup = resourceBattle(player.world(), point, data, 0);
    for (WaveData& wave : setup.playerA.waves)
      for (WaveMember& member : wave.formation) {
        UnitData& fighter = member.fighter;
        for (double* value : {&fighter.values.atk, &fighter.values.def, &fighter.hp, &fighter.hpMax}) *value *= scale;
      }
    return setup;
  }

  static constexpr const char* kRole = "1_1";
  ManualClock _clock;
  LocalServer _server;
};

}  // namespace qel
