/*
 * Checks the combat shown for a team, the choice of a team for a fight and the rules about free
 * places, conditions and the bench. Each test writes a small JSON state into its own DevelopWorld
 * and then asks CombatSystem or TeamRules about it. Two tests change the player after the rules
 * object is made, so its answers must follow the world at the time of the call.
 */
#include <gtest/gtest.h>

#include "DevelopWorld.h"
#include "common/Json.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/effect/SkillEffect.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"

namespace qel {
namespace {

TEST(CombatSystem, CountsTheHeroesOfAllWavesWithoutTheBench) {
  DevelopWorld player;
  // H999 stands in the wave, but the player does not own it, so it adds nothing to the sum. H007
  // is only on the bench and does not count for the team either.
  player.change(R"({"teams": {"MAIN": {"waves": [{"1": "H014", "5": "H002", "6": "H999"}], "sub": {"1": "H007"}}},
                    "develop": {"heroes": {"H002": {"level": 30}, "H007": {"level": 50}, "H014": {"level": 10}}}})");
  const CombatSystem combat(player.world);
  const double inWaves = player.hero("H002").getCombat() + player.hero("H014").getCombat();
  EXPECT_EQ(combat.getSimpleTeamCombat(TeamType::kMain), inWaves);
  EXPECT_EQ(combat.getSimpleTeamCombat(TeamType::kArena), inWaves) << "the main team stands in";
  EXPECT_EQ(combat.topHeroesCombat(), inWaves + player.hero("H007").getCombat());

  EXPECT_EQ(player.hero("H002").getBattlePos(), 5);
  EXPECT_EQ(player.hero("H007").getBattlePos(), 0) << "on the bench";
  // The preview place holds only while the callback runs. Inside it the hero stands at 2, and
  // afterwards the place 5 from the team is back.
  player.hero("H002").setPreviewBattlePos(2, [&] { EXPECT_EQ(player.hero("H002").getBattlePos(), 2); });
  EXPECT_EQ(player.hero("H002").getBattlePos(), 5);

  EXPECT_EQ(combat.getExtraTeamCombat(GameEnvType::kInfiniteTower), 0);
  const Value tower = Value::map({{"effectEvn", GameEnvType::kInfiniteTower}});
  SkillEffect effect(player.world, AttrSystemName::kArtifactPoint, "test");
  effect.createEffect({}, {{std::string(SpecialEffectType::kEnergy), 1000, tower, std::string()}});
  EXPECT_GT(combat.getExtraTeamCombat(GameEnvType::kInfiniteTower), 0);
  EXPECT_EQ(combat.getExtraTeamCombat(GameEnvType::kNormal), 0);
}

/// Elite stages must not warn a team that is strong enough with its bench.
TEST(CombatSystem, CountsTheBenchAsAFightDoes) {
  DevelopWorld player;
  player.change(R"({"develop": {"heroes": {"H002": {"level": 30}, "H007": {"level": 50}}}})");
  Team team;
  team.setWaves({{{1, "H002"}}});
  team.setSupport({{1, "H007"}});
  const double shown = CombatSystem(player.world).combatWithBench(team, GameEnvType::kElite);
  // EXPECT_EQ on doubles has no tolerance, so the shown number and the one of the fight have to be
  // added up from the same heroes.
  EXPECT_EQ(shown, battlePlayerData(player.world, team, GameEnvType::kElite)["combat"].number());
}

TEST(TeamRules, OtherFightsReplaceAWeakMainTeamByTheStrongestHeroes) {
  // The player owns five heroes of level 30. A main team with one hero is replaced by all five for
  // the gold fight, while a team with three is kept, so the count stays 3.
  for (const auto& [waves, elsewhere] :
       {std::pair(R"([{"1": "H014"}])", 5), {R"([{"1": "H014", "2": "H002", "3": "H007"}])", 3}}) {
    DevelopWorld player;
    player.change(R"({"teams": {"MAIN": {"waves": )" + std::string(waves) + R"(}}, "develop": {"heroes": {
        "H002": {"level": 30}, "H007": {"level": 30}, "H008": {"level": 30}, "H009": {"level": 30}, "H014": {"level": 30}}}})");
    const TeamRules rules(player.world);
    EXPECT_EQ(rules.inUse(TeamType::kGold).getOccupiedMemberCount(1), elsewhere) << waves;
    EXPECT_LE(rules.inUse(TeamType::kMain).getOccupiedMemberCount(1), 3) << "what the player chose for the play stays";
  }
}

TEST(TeamRules, ATeamHasRoomWhileAPlaceAndAHeroAreFree) {
  // The main team has six places and no bench. With five places taken and 18 heroes owned there is
  // room; with all six taken, only the bench that comes with BM_EliteStage still has some.
  const struct {
    const char* waves;
    int heroes;
    bool room, roomWithBench;
  } cases[] = {
      {R"([{"1": "H002"}])", 2, true, true},
      // There is a free place, but no free hero.
      {R"([{"1": "H002", "2": "H007"}])", 2, false, false},
      {R"([{"1": "H002", "2": "H007", "3": "H008", "4": "H009", "5": "H011"}])", 18, true, true},
      {R"([{"1": "H002", "2": "H007", "3": "H008", "4": "H009", "5": "H011", "6": "H012"}])", 18, false, true},
  };
  for (const auto& c : cases) {
    DevelopWorld player;
    Value heroes = Value::map();
    for (const std::string& id : testConfig().getKeysOfTable("HeroBase"))
      if (static_cast<int>(heroes.size()) < c.heroes) heroes.set(id, Value::map({{"level", 1}}));
    player.change(R"({"teams": {"MAIN": {"waves": )" + std::string(c.waves) + R"(}}, "develop": {"heroes": )" +
                  writeJson(heroes) + "}}");
    const TeamRules rules(player.world);
    EXPECT_EQ(rules.isCanEmbattle(TeamType::kMain), c.room) << c.waves;
    EXPECT_EQ(rules.isCanEmbattle(TeamType::kMain, "BM_EliteStage"), c.roomWithBench) << c.waves;
  }
}

TEST(TeamRules, TwoTeamsForTwoFightsAreEquallyStrong) {
  DevelopWorld player;
  Value heroes = Value::map();
  // The size is read before the hero is added, so the eight levels run 20, 28, 36 and on up to 76.
  for (const std::string& id : testConfig().getKeysOfTable("HeroBase"))
    if (heroes.size() < 8) heroes.set(id, Value::map({{"level", 20 + 8 * static_cast<int>(heroes.size())}}));
  player.change(R"({"develop": {"heroes": )" + writeJson(heroes) + "}}");
  const Team team = TeamRules(player.world).strongest(TeamType::kHard);
  double combat[2] = {}, most = 0;
  for (std::size_t wave = 0; wave < 2; ++wave) {
    EXPECT_EQ(team.getWaves().at(wave).size(), 4u);
    for (const auto& [place, id] : team.getWaves()[wave]) {
      combat[wave] += player.hero(id).getCombat();
      most = std::max(most, player.hero(id).getCombat());
    }
  }
  // Eight heroes need not split evenly, so the two sums may differ by less than half the combat of
  // the strongest single hero.
  EXPECT_LT(std::abs(combat[0] - combat[1]), most / 2);
}

TEST(TeamRules, AFightMayAskForCertainHeroes) {
  DevelopWorld player;
  player.change(R"({"teams": {"MAIN": {"waves": [{"1": "H002"}]}},
                    "develop": {"heroes": {"H002": {"level": 1}, "H007": {"level": 1}}}})");
  // H002 already stands in the team, so H007 is the only free hero. Whether there is room then
  // depends on the condition alone, and isCanUse and isCanEmbattle must agree.
  const Hero& free = *player.world.get<HeroList>().getHeroById("H007");
  const Value& row = free.getConfig();
  const auto list = [](const Value& value) { return Value::list({value}); };
  // A list is met when one of its values fits: NOBODY together with the hero's own first flag lets
  // H007 in, NOBODY alone does not.
  const struct {
    Value condition;
    bool comes;
  } cases[] = {
      {{}, true},
      // An empty condition asks for nothing.
      {Value::map({{"sex", Value::list()}}), true},
      {Value::map({{"rarity", list(free.getRareity())}}), true},
      {Value::map({{"sex", list(row["Sex"])}}), true},
      {Value::map({{"sect", list(row["SectType"])}}), true},
      {Value::map({{"type", list(row["Type"])}}), true},
      {Value::map({{"flag", Value::list({"NOBODY", row["Flags"].at(0)})}}), true},
      {Value::map({{"flag", list("NOBODY")}}), false},
      {Value::map({{"rarity", list(99)}}), false},
      // One fulfilled condition is enough.
      {Value::map({{"rarity", list(99)}, {"type", list(row["Type"])}}), true},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(isCanUse(free, c.condition), c.comes) << writeJson(c.condition);
    EXPECT_EQ(TeamRules(player.world).isCanEmbattle(TeamType::kMain, {}, c.condition), c.comes)
        << writeJson(c.condition);
  }
}

TEST(TeamRules, AFreePlaceInAnyWaveIsRoom) {
  // The first wave is full in both cases. The second has five free places or none, so the answer
  // true shows that later waves are searched too.
  const std::string six = R"({"1": "H002", "2": "H007", "3": "H008", "4": "H009", "5": "H011", "6": "H012"})";
  const struct {
    std::string second;
    bool room;
  } cases[] = {{R"({"1": "H014"})", true},
               {R"({"1": "H014", "2": "H015", "3": "H016", "4": "H019", "5": "H023", "6": "H024"})", false}};
  for (const auto& c : cases) {
    DevelopWorld player;
    Value heroes = Value::map();
    for (const std::string& id : testConfig().getKeysOfTable("HeroBase")) heroes.set(id, Value::map({{"level", 1}}));
    player.change(R"({"arena": {"matrix": "BM_ArenaSeason_3"}, "teams": {"ARENA": {"waves": [)" + six + ", " +
                  c.second + R"(]}}, "develop": {"heroes": )" + writeJson(heroes) + "}}");
    EXPECT_EQ(TeamRules(player.world).isCanEmbattle(TeamType::kArena), c.room) << c.second;
  }
}

/// This team was saved in a season without substitutes, and the next season has three.
TEST(TeamRules, ASeasonsBenchIsNeverLeftEmpty) {
  DevelopWorld player;
  player.change(R"({"arena": {"matrix": "BM_ArenaSeason_2"},
                    "teams": {"ARENA": {"waves": [{"1": "H014", "5": "H002"}], "sub": {}}},
                    "develop": {"heroes": {"H002": {"level": 30}, "H014": {"level": 10}, "H007": {"level": 5},
                                           "H008": {"level": 20}, "H009": {"level": 40}, "H011": {"level": 50}}}})");
  const TeamRules rules(player.world);
  // The bench gets the strongest heroes who are not in a wave: H011 with level 50, H009 with 40
  // and H008 with 20. H007 with level 5 is left over, as there are three places.
  EXPECT_EQ(writeJson(rules.forFight(TeamType::kArena).toValue()),
            R"({"waves":[{"1":"H014","5":"H002"}],"sub":{"1":"H011","2":"H009","3":"H008"}})");
  // One chosen substitute is enough to keep the bench as it was saved; places 1 and 3 are not
  // filled up.
  player.change(R"({"teams": {"ARENA": {"sub": {"2": "H007"}, "waves": [{"1": "H014", "5": "H002"}]}}})");
  EXPECT_EQ(rules.forFight(TeamType::kArena).getSupport(), (Team::Places{{2, "H007"}}))
      << "a chosen bench stays as it is";
  player.change(R"({"arena": {"matrix": "BM_ArenaSeason_3"}})");
  EXPECT_TRUE(rules.forFight(TeamType::kArena).getSupport().empty());
}

TEST(TeamRules, TheStrongestStandBehindTheirGuards) {
  DevelopWorld player;
  player.change(R"({"develop": {"heroes": {"H002": {"level": 30}, "H009": {"level": 20}, "H014": {"level": 10}}}})");
  ASSERT_EQ(player.hero("H014").getType(), HeroType::kTank);
  const Team team = TeamRules(player.world).strongest(TeamType::kMain);
  // The tank goes to cell 1. The others start at cell 4, the strongest first, so H002 with level
  // 30 stands at 4 and H009 with level 20 at 5.
  EXPECT_EQ(writeJson(team.toValue()["waves"]), R"([{"1":"H014","4":"H002","5":"H009"}])");

  Team::Places field;
  // With false as the last argument, cells 4, 5 and 6 are given out first and then 1. Each cell
  // has to be filled before the next call, since freeCell is told about taken cells only through
  // the field.
  for (const int cell : {4, 5, 6, 1}) {
    EXPECT_EQ(TeamRules::freeCell(field, 6, false), cell);
    field[cell] = "somebody";
  }
  field[2] = field[3] = "somebody";
  // 0 means that all six cells are taken.
  EXPECT_EQ(TeamRules::freeCell(field, 6, true), 0);
}

TEST(TeamRules, EliteStagesHaveABenchOnceItIsUnlocked) {
  DevelopWorld player;
  player.change(R"({"level": 15, "develop": {"heroes": {"H002": {"level": 1}, "H014": {"level": 1}}}})");
  Team team;
  team.setWaves({{{1, "H014"}}});
  team.setSupport({{1, "H002"}});
  const TeamRules rules(player.world);
  EXPECT_FALSE(rules.allows(team, TeamType::kElite));
  // Level 16 is enough where level 15 was not, and the same rules object must notice the change.
  player.change(R"({"level": 16})");
  EXPECT_TRUE(rules.allows(team, TeamType::kElite));
  EXPECT_FALSE(rules.allows(team, TeamType::kMain)) << "the main team never has one";
}

}  // namespace
}  // namespace qel
