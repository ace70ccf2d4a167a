#pragma once

#include <string>

#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "protocol/stage.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "server/core/LocalServer.h"

namespace qel {

/// Plays the campaign on a server of its own, as somebody new to the game would: the automatic fights, and what the
/// fights give goes into the team. Whoever loses plays the last point won once more, and tries again.
class Newcomer {
 public:
  /// When they spend what they have.
  enum class Habit { Always, Beaten, Never };

  Newcomer(ManualClock& clock, ConfigReader& config, const Strings& strings, int seed, Habit habit)
      : _clock(clock),
        _server(clock, config, strings, {.passwordCost = 4, .seed = static_cast<std::uint64_t>(seed)}),
        _habit(habit) {
    ask(kRequestPlayerInfo, Value::map());
  }

  struct Way {
    bool through = false;
    int fights = 0, stars = 0;
    double seconds = 0, combat = 0;  // of all fights; at the winning one
  };
  /// Until the point is won, or patience ends.
  Way win(const std::string& pointId) {
    constexpr int kPatience = 40;
    Way way;
    if (_habit == Habit::Always) grow();
    for (int tries = 0; tries < kPatience; ++tries) {
      if (world().get<Stages>().getPointById(pointId)->isUnlock()) {
        way.combat = CombatSystem(world()).getSimpleTeamCombat(TeamType::kMain);
        const Fight fight = this->fight(pointId);
        ++way.fights;
        way.seconds += fight.seconds;
        way.stars = fight.stars;
        way.through = fight.stars > 0;
        if (way.through) return _last = pointId, way;
      }
      if (_last.empty()) break;
      fight(_last);  // for its rewards, and for the level that opens the next one
      if (_habit != Habit::Never) grow();
    }
    return way;
  }
  int level() { return world().get<Player>().getLevel(); }
  int spentStamina() const { return _spent; }

 private:
  static constexpr const char* kRole = "1_1";
  struct Fight {
    int stars = 0;
    double seconds = 0;
  };

  World& world() { return _server.game().player(kRole)->world(); }
  Value ask(int opcode, const Value& params) { return _server.game().request(kRole, opcode, params); }
  bool does(int opcode, const Value& params) { return ask(opcode, params)["resCode"].integer() == GS_SUCCESS; }

  Fight fight(const std::string& pointId) {
    using namespace protocol::stage;
    constexpr int kCost = 6, kSecondsForOne = 180;
    if (world().get<Bag>().count(CurrencyIdKind::kPower) < kCost) _clock.advance(kCost * kSecondsForOne);
    const Value battle = ask(kEnterStage, Value::map({{"pointId", pointId}}))["data"];
    if (battle.isNull()) return {};
    _spent += kCost;
    const Value& point = world().config().getRecordById("StagePoint", pointId);
    BattleSession session(stageBattle(world(), point, battle["playerData"]),
                          {battle["logicSeed"].integer(), battle["dataSeed"].integer()}, BattleSession::Sends::Inputs);
    BattleInput automatic;
    automatic.player = kRole;
    automatic.op = "Auto";
    automatic.on = true;
    session.simulator().input(automatic);
    session.simulator().run();
    const Value result = Value::map(
        {{"pointId", pointId}, {"battle", battle["logicSeed"]}, {"resultData", session.resultSummary()}});
    return {static_cast<int>(ask(kFinishStage, result)["data"]["stars"].integer()), session.simulator().frame() / 30.0};
  }

  /// Spends what there is: on heroes, levels, quality, skills, equipment.
  void grow() {
    using namespace protocol::develop;
    const auto open = [this](const char* function) { return SystemKeeper(world()).isUnlock(function).unlocked; };
    for (const char* pool : {"HeroDiamondOnce", "HeroGoldOnce"}) {
      const bool invited = world().get<Bag>().count("IM_GoldDraw") > 0 || pool == std::string_view("HeroDiamondOnce");
      while (invited && open("Draw_Hero") && does(kRecruit, Value::map({{"poolId", pool}}))) {
        if (pool == std::string_view("HeroGoldOnce") && world().get<Bag>().count("IM_GoldDraw") == 0) break;
      }
    }
    const Team team = TeamRules(world()).strongest(TeamType::kMain);
    ask(kEmbattle, Value::map({{"teamId", std::string(TeamType::kMain)}, {"team", team.toValue()}}));
    for (bool more = true; more;) {
      more = false;
      for (const std::string& hero : world().get<HeroList>().getOwnHeroIds()) {
        if (!team.isInTeam(hero)) continue;
        Value step = Value::map({{"heroId", hero}, {"upTimes", 1}});
        more |= open("Hero_Quality") && does(kHeroEvolutionUp, step);
        more |= open("Hero_Skill") && does(kHeroSkillQuickLvUp, step);
        for (const auto& piece : world().get<HeroList>().getHeroById(hero)->getEquips()) {
          const Value equipment = Value::map({{"heroId", hero}, {"equipId", piece->getId()}});
          more |= open("Hero_Equip") && (does(kOnceUpEquipLevel, equipment) || does(kUpEquipQuality, equipment));
        }
        for (const char* cocoa : {"IM_CocoaExp", "IM_Cocoa2"}) {
          step.set("items", Value::list({Value::map({{"itemId", cocoa}, {"amount", 1}})}));
          more |= open("Hero_LevelUp") && does(kUseCommonExpItems, step);
        }
      }
    }
  }

  ManualClock& _clock;
  LocalServer _server;
  Habit _habit;
  std::string _last;  // the last point won
  int _spent = 0;
};

}  // namespace qel
