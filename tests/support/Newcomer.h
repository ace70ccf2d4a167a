#pragma once

#include <optional>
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
#include "support/SimulatedPlayer.h"

namespace qel {

/// Plays the campaign on a server of its own, as a new player would: fights automatically or as a SimulatedPlayer, and
/// spends the rewards on the team. After a defeat it plays the last point won again, and then tries once more.
class Newcomer {
 public:
  /// When the player spends what he has on heroes: before each new point and after defeats, only after defeats, or
  /// never.
  enum class Spending { Always, AfterDefeats, Never };

  Newcomer(ManualClock& clock, ConfigReader& config, const Strings& strings, int seed, Spending spending,
           std::optional<PlayStyle> style = {})
      : _clock(clock),
        _server(clock, config, strings, {.passwordCost = 4, .seed = static_cast<std::uint64_t>(seed)}),
        _spending(spending),
        _style(std::move(style)),
        _seed(static_cast<unsigned>(seed)) {
    ask(kRequestPlayerInfo, Value::map());
  }

  // How all tries at a point went. The stars are those of the last fight.
  struct PointResult {
    bool isWon = false;
    int fights = 0, stars = 0;
    // `seconds` of all fights together; `combat` of the team at the last fight.
    double seconds = 0, combat = 0;
  };
  /// Tries a point until it is won, at most 40 times.
  PointResult win(const std::string& pointId) {
    constexpr int kMostTries = 40;
    PointResult result;
    if (_spending == Spending::Always) spendOnTeam();
    for (int tries = 0; tries < kMostTries; ++tries) {
      if (world().get<Stages>().getPointById(pointId)->isUnlock()) {
        result.combat = CombatSystem(world()).getSimpleTeamCombat(TeamType::kMain);
        const Fight fight = this->fight(pointId);
        ++result.fights;
        result.seconds += fight.seconds;
        result.stars = fight.stars;
        result.isWon = fight.stars > 0;
        if (result.isWon) return _lastWon = pointId, result;
      }
      if (_lastWon.empty()) break;
      // The last point won gives rewards, and experience for the level that opens the next point.
      fight(_lastWon);
      if (_spending != Spending::Never) spendOnTeam();
    }
    return result;
  }
  int level() { return world().get<Player>().getLevel(); }
  int spentStamina() const { return _spentStamina; }

 protected:
  static constexpr const char* kRole = "1_1";
  struct Fight {
    int stars = 0;
    double seconds = 0;
  };

  World& world() { return _server.game().player(kRole)->world(); }
  PlayerData& data() { return *_server.game().player(kRole); }
  Value ask(int opcode, const Value& params) { return _server.game().request(kRole, opcode, params); }
  bool succeeds(int opcode, const Value& params) { return ask(opcode, params)["resCode"].integer() == GS_SUCCESS; }

  /// Fights at a point for stamina; if there is too little, the clock goes on until there is enough.
  Fight fight(const std::string& pointId) {
    using namespace protocol::stage;
    constexpr int kCost = 6, kSecondsForOne = 180;
    if (world().get<Bag>().count(CurrencyIdKind::kPower) < kCost) _clock.advance(kCost * kSecondsForOne);
    const Value battle = ask(kEnterStage, Value::map({{"pointId", pointId}}))["data"];
    if (battle.isNull()) return {};
    _spentStamina += kCost;
    const Value& point = world().config().getRecordById("StagePoint", pointId);
    double seconds = 0;
    const Value answer = play(kFinishStage, stageBattle(world(), point, battle["playerData"]), battle, seconds);
    return {answer["stars"].asInt(), seconds};
  }

  /// Plays the battle that a request has begun, and sends its result with request `finish`. Returns the data of the
  /// answer.
  Value play(int finish, BattleSetup setup, const Value& begun, double& seconds) {
    BattleSession session(std::move(setup), {begun["logicSeed"].integer(), begun["dataSeed"].integer()},
                          BattleSession::Sends::Inputs);
    if (_style) {
      SimulatedPlayer(session.simulator(), kRole, *_style, ++_seed).playToTheEnd();
    } else {
      session.simulator().input({.player = kRole, .op = BattleOp::kAuto, .on = true});
      session.simulator().run();
    }
    seconds = session.simulator().frame() / 30.0;
    return ask(finish, Value::map({{"battle", begun["logicSeed"]}, {"resultData", session.resultSummary()}}))["data"];
  }

  /// Spends all that the player has: on recruiting, hero levels, quality, skills and equipment.
  void spendOnTeam() {
    using namespace protocol::develop;
    const auto open = [this](const char* function) { return SystemKeeper(world()).isUnlock(function).unlocked; };
    for (const char* pool : {"HeroDiamondOnce", "HeroGoldOnce"}) {
      const bool invited = world().get<Bag>().count("IM_GoldDraw") > 0 || pool == std::string_view("HeroDiamondOnce");
      while (invited && open("Draw_Hero") && succeeds(kRecruit, Value::map({{"poolId", pool}}))) {
        if (pool == std::string_view("HeroGoldOnce") && world().get<Bag>().count("IM_GoldDraw") == 0) break;
      }
    }
    const Team team = TeamRules(world()).strongest(TeamType::kMain);
    ask(kEmbattle, Value::map({{"teamId", std::string(TeamType::kMain)}, {"team", team.toValue()}}));
    std::vector<std::string> heroes;
    for (const std::string& hero : world().get<HeroList>().getOwnHeroIds())
      if (team.isInTeam(hero)) heroes.push_back(hero);
    raiseHeroes(heroes);
  }

  /// Raises the heroes in turn, one step each, until nothing more can be paid.
  void raiseHeroes(const std::vector<std::string>& heroes) {
    using namespace protocol::develop;
    const auto open = [this](const char* function) { return SystemKeeper(world()).isUnlock(function).unlocked; };
    for (bool more = true; more;) {
      more = false;
      for (const std::string& hero : heroes) {
        Value step = Value::map({{"heroId", hero}, {"upTimes", 1}});
        more |= open("Hero_Quality") && succeeds(kHeroEvolutionUp, step);
        more |= open("Hero_Skill") && succeeds(kHeroSkillQuickLvUp, step);
        for (const auto& piece : world().get<HeroList>().getHeroById(hero)->getEquips()) {
          const Value equipment = Value::map({{"heroId", hero}, {"equipId", piece->getId()}});
          more |= open("Hero_Equip") && (succeeds(kOnceUpEquipLevel, equipment) ||
                                         succeeds(kUpEquipQuality, equipment) || succeeds(kUpEquipStar, equipment));
        }
        for (const char* expItem : {"IM_CocoaExp", "IM_Cocoa2", "IM_Cocoa3"}) {
          step.set("items", Value::list({Value::map({{"itemId", expItem}, {"amount", 1}})}));
          more |= open("Hero_LevelUp") && succeeds(kUseCommonExpItems, step);
        }
      }
    }
  }

  ManualClock& _clock;

 private:
  LocalServer _server;
  Spending _spending;
  std::optional<PlayStyle> _style;
  unsigned _seed;
  // The last point won; "" before the first victory.
  std::string _lastWon;
  int _spentStamina = 0;
};

}  // namespace qel
