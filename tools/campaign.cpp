// Plays the campaign on a server of its own, as newcomers would: the automatic fights, and what the fights give goes
// into the team. Shows where they get stuck, and what it takes to go on.
//
//   tool-campaign [--players 10] [--until M01P08] [--grow always]
//
// Others spend what they have only when they were "beaten", or "never". Someone who loses plays the last point won once
// more, and tries again.
#include <algorithm>
#include <cstdio>
#include <cstring>
#include <map>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "protocol/develop.h"
#include "protocol/stage.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "server/core/LocalServer.h"

using namespace qel;

namespace {

using namespace protocol::stage;
using namespace protocol::develop;

struct Newcomer {
  GameServer& server;
  std::string role;
  World& world() { return server.player(role)->world(); }
  std::int64_t held(std::string_view id) { return world().get<Bag>().count(id); }
  Value ask(int opcode, const Value& params) { return server.request(role, opcode, params); }
  bool does(int opcode, const Value& params) { return ask(opcode, params)["resCode"].integer() == 0; }

  struct Fight {
    bool won = false;
    int stars = 0;
    double seconds = 0, left = 0;
  };
  Fight fight(const std::string& point) {
    const Value battle = ask(kEnterStage, Value::map({{"pointId", point}}))["data"];
    if (battle.isNull()) return {};
    BattleSession session(
        stageBattle(world(), world().config().getRecordById("StagePoint", point), battle["playerData"]),
        {battle["logicSeed"].integer(), battle["dataSeed"].integer()}, BattleSession::Sends::Inputs);
    BattleInput automatic;
    automatic.player = role;
    automatic.op = "Auto";
    automatic.on = true;
    session.simulator().input(automatic);
    session.simulator().run();
    const Value answer =
        ask(kFinishStage, Value::map({{"pointId", point}, {"resultData", session.resultSummary()}}))["data"];
    const double total = answer["hpTotal"].number();
    return {answer["stars"].integer() > 0, static_cast<int>(answer["stars"].integer()),
            session.simulator().frame() / 30.0, total > 0 ? answer["hp"].number() / total : 0};
  }

  /// Spends what there is: heroes, levels, quality, skills.
  void grow() {
    const auto open = [this](const char* function) { return SystemKeeper(world()).isUnlock(function).unlocked; };
    while (open("Draw_Hero") && does(kRecruit, Value::map({{"poolId", "HeroDiamondOnce"}}))) {
    }
    while (open("Draw_Hero") && held("IM_GoldDraw") > 0 && does(kRecruit, Value::map({{"poolId", "HeroGoldOnce"}}))) {
    }
    const Team team = TeamRules(world()).strongest(TeamType::kMain);
    ask(kEmbattle, Value::map({{"teamId", std::string(TeamType::kMain)}, {"team", team.toValue()}}));
    for (bool more = true; more;) {
      more = false;
      for (const std::string& hero : world().get<HeroList>().getOwnHeroIds()) {
        if (!team.isInTeam(hero)) continue;
        const Value one = Value::map({{"heroId", hero}});
        for (const char* cocoa : {"IM_CocoaExp", "IM_Cocoa2"}) {
          Value food = one;
          food.set("items", Value::list({Value::map({{"itemId", cocoa}, {"amount", 1}})}));
          more |= open("Hero_LevelUp") && does(kUseCommonExpItems, food);
        }
        more |= open("Hero_Quality") && does(kHeroEvolutionUp, one);
        Value once = one;
        once.set("upTimes", 1);
        more |= open("Hero_Skill") && does(kHeroSkillQuickLvUp, once);
      }
    }
  }
};

struct Tally {
  int tries = 0, firstWins = 0, players = 0, stars = 0;
  double seconds = 0, combat = 0, level = 0, stamina = 0;
};

}  // namespace

int main(int argc, char** argv) {
  int players = 10;
  std::string until = "M01P08";
  std::string grows = "always";
  for (int i = 1; i + 1 < argc; i += 2) {
    if (!std::strcmp(argv[i], "--players")) players = std::atoi(argv[i + 1]);
    if (!std::strcmp(argv[i], "--until")) until = argv[i + 1];
    if (!std::strcmp(argv[i], "--grow")) grows = argv[i + 1];
  }
  constexpr int kPatience = 40;  // fights for one point

  ManualClock clock;
  ConfigReader config;
  const Strings strings;
  std::map<std::string, Tally> points;
  for (int player = 1; player <= players; ++player) {
    LocalServer server(clock, config, strings, {.passwordCost = 4, .seed = static_cast<std::uint64_t>(player)});
    Newcomer newcomer{server.game(), "1_1"};
    newcomer.ask(kRequestPlayerInfo, Value::map());
    std::string last;
    std::int64_t spent = 0;
    bool stuck = false;
    for (int chapter = 1; chapter <= 2 && !stuck; ++chapter)
      for (int place = 1; place <= 8 && !stuck; ++place) {
        const std::string id = "M0" + std::to_string(chapter) + "P0" + std::to_string(place);
        if (id > until) break;
        Tally& tally = points[id];
        const auto play = [&](const std::string& point) {
          if (newcomer.held("IR_Power") < 6) clock.advance(6 * 180);
          spent += 6;
          return newcomer.fight(point);
        };
        if (grows == "always") newcomer.grow();
        for (int tries = 1;; ++tries) {
          const BaseStagePoint& point = *newcomer.world().get<Stages>().getPointById(id);
          if (!point.isUnlock()) {  // not yet of the level
            if (last.empty() || tries > kPatience) stuck = true;
            if (stuck) break;
            play(last);
            if (grows != "never") newcomer.grow();
            continue;
          }
          const double combat = TeamRules(newcomer.world()).getSimpleTeamCombat(TeamType::kMain);
          const Newcomer::Fight fight = play(id);
          ++tally.tries;
          tally.seconds += fight.seconds;
          if (fight.won) {
            tally.firstWins += tries == 1;
            tally.stars += fight.stars;
            tally.combat += combat;
            tally.level += newcomer.world().get<Player>().getLevel();
            tally.stamina += static_cast<double>(spent);
            ++tally.players;
            last = id;
            break;
          }
          if (tries >= kPatience) stuck = true;
          if (stuck) break;
          if (!last.empty()) play(last);
          if (grows != "never") newcomer.grow();
        }
      }
  }
  std::printf("%-8s %7s %7s %7s %7s %7s %8s %7s %8s\n", "point", "through", "at once", "fights", "seconds", "stars",
              "combat", "level", "stamina");
  for (const auto& [id, tally] : points) {
    const double n = std::max(1, tally.players);
    std::printf("%-8s %6.0f%% %6.0f%% %7.1f %7.0f %7.1f %4.0f/%-4.0f %6.1f %8.0f\n", id.c_str(),
                100.0 * tally.players / players, 100.0 * tally.firstWins / players, tally.tries / n,
                tally.seconds / std::max(1, tally.tries), tally.stars / n, tally.combat / n,
                config.getRecordById("StagePoint", id)["CombatValue"].number(), tally.level / n, tally.stamina / n);
  }
}
