/*
 * Checks how PlayerSync hands a server's data to the models: in which order, to models that don't
 * exist yet, and when the data is wrong. Changes and removals are trees in which only the named
 * parts are touched. The models take their parts from PlayerSync, and the tests then read the
 * models or record the calls. Bad values must neither throw nor replace good ones, because later
 * messages build on what is already known.
 */
#include <gtest/gtest.h>

#include "DevelopWorld.h"
#include "common/Log.h"
#include "common/Steps.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/artifact/model/ArtifactList.h"
#include "qel/gameplay/autochess/model/AutoChess.h"
#include "qel/gameplay/autochess/model/AutoChessFight.h"
#include "qel/gameplay/chat/model/Chat.h"
#include "qel/gameplay/club/model/PlayerClub.h"
#include "qel/gameplay/condition/model/Conditionkeeper.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/bag/Purchases.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/heritage/HeritageHallList.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/sect/SectList.h"
#include "qel/gameplay/develop/model/signet/SignetList.h"
#include "qel/gameplay/develop/model/soul/HeroSoulBag.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"
#include "qel/gameplay/eventpoints/model/ComboEvent.h"
#include "qel/gameplay/eventpoints/model/EventPointManager.h"
#include "qel/gameplay/luckybag/model/LuckBagModel.h"
#include "qel/gameplay/minigame/model/ClubMiniGameList.h"
#include "qel/gameplay/minigame/model/rfCard/RfCard.h"
#include "qel/gameplay/myth/model/MythDpSkills.h"
#include "qel/gameplay/myth/model/MythGame.h"
#include "qel/gameplay/practice/model/StagePractices.h"
#include "qel/gameplay/recharge/model/RechargeAndVipModel.h"
#include "qel/gameplay/stage/model/StageBadges.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "qel/gameplay/task/model/TaskListModel.h"
#include "qel/gameplay/tower/model/InfiniteTower.h"
#include "support/Hostile.h"

namespace qel {
namespace {

// Makes the models in the order of the template arguments, because a fold over the comma operator
// runs from left to right.
template <class... Models>
void makeAll(World& world) {
  (world.get<Models>(), ...);
}

TEST(PlayerSync, HandsOutPartsInAFixedOrder) {
  DevelopWorld player;
  auto& sync = player.world.get<PlayerSync>();
  // This order differs from the one expected below: InfiniteTower is made first, yet "tower" comes
  // near the end. So the order in which models are made can't be what decides.
  makeAll<InfiniteTower, AutoChessFight, RfCard, StageBadges, ComboEvent, AutoChess, Chat, MythGame, TaskListModel,
          ActivityList, EventPointManager, RechargeAndVipModel, StagePractices, Stages, TeamBook, MythDpSkills,
          HeritageHallList, SignetList, Conditionkeeper, SectList, ArtifactList, HeroList, HeroSoulBag,
          ClubMiniGameList, PlayerClub, Bag, Player, LuckBagModel>(player.world);
  std::vector<std::string> order;
  // Holds the connections for the whole test. It is declared after order and therefore destroyed
  // before it, which matters because the handlers write to order by reference.
  std::vector<Connection> takers;
  for (const char* part : {"arena", "tower", "stages", "teams", "develop.heroes", "develop.souls", "bag", "mythData",
                           "mythData.dpSkills", "playerClub", "recoverInfo", ""}) {
    // Each handler keeps its own copy of the name, since this string ends with the pass of the
    // loop. The part with an empty name stands for the player's data as a whole, and a removal is
    // recorded with a minus in front.
    const std::string name(part);
    takers.push_back(sync.onChange(part, [&order, name](const Value&) { order.push_back(name); }));
    takers.push_back(sync.onDelete(part, [&order, name](const Value&) { order.push_back("-" + name); }));
  }
  const auto listen = [&](const Event<>& event, const char* name) {
    takers.push_back(player.world.events().on<None>(event, [&order, name](const None&) { order.emplace_back(name); }));
  };
  listen(EVT_PLAYER_LEVEL_CHANGES, "before level");
  listen(EVT_PLAYER_LEVELUP, "level-up");
  listen(EVT_REFRESH_BUYGOLD_TIMES, "VIP level");
  using Order = std::vector<std::string>;

  // The order in the text doesn't count: "arena" is written first and comes last.
  // "mythData.dpSkills" is handed out before "mythData", with the teams between them, so an inner
  // part has a place of its own and doesn't simply follow its parent.
  player.change(
      R"({"arena": {}, "tower": {"floor": 1}, "mythData": {"dpSkills": {"SK_MythDPReward_MM01_1": 1}}, "teams": {}, "level": 0,
          "stages": false, "bag": {}, "develop": {"heroes": {}, "souls": {}}})");
  EXPECT_EQ(order, (Order{"before level", "", "bag", "develop.souls", "develop.heroes", "mythData.dpSkills", "teams",
                          "mythData", "tower", "level-up", "arena"}))
      << "an empty part and a 0 are there, a false is not";
  // Each case builds on the ones before. The VIP level goes from 0 to 2 in the second and is
  // reported; the third repeats it as the text "2", which is the same level, so it isn't reported
  // again. An empty map still reaches the handler for the whole player, but a false reaches
  // nobody.
  const struct {
    const char* change;
    Order order;
  } cases[] = {
      {R"({"vipLevel": 0})", {""}},
      {R"({"vipLevel": 2, "arena": {}})", {"", "level-up", "VIP level", "arena"}},
      {R"({"vipLevel": "2", "chargeGuideInfo": {"chargeGuides": {}}})", {"", "level-up"}},
      {"{}", {""}},
      {"false", {}},
  };
  for (const auto& c : cases) {
    order.clear();
    player.change(c.change);
    EXPECT_EQ(order, c.order) << c.change;
  }
  order.clear();
  // Removals have an order of their own: the whole player comes first in a change, but here only
  // after most of its parts. H999 needn't be a known hero for the handler of the heroes to be
  // called.
  player.remove(R"({"recoverInfo": {"a": 1}, "tower": {"floor": 1}, "playerClub": {"a": 1}, "bag": {"a": 1},
                    "develop": {"heroes": {"H999": {"a": 1}}, "souls": {"1": 1}}})");
  EXPECT_EQ(order, (Order{"-bag", "-develop.souls", "-develop.heroes", "-playerClub", "-recoverInfo", "-", "-tower"}));

  takers.push_back(sync.onChange("guestbook", [&order](const Value&) { order.emplace_back("guestbook"); }));
  order.clear();
  player.change(R"({"guestbook": {"a": 1}, "arena": {}})");
  EXPECT_EQ(order, (Order{"", "arena", "guestbook"})) << "what the order doesn't name comes last";
}

TEST(PlayerSync, AModelThatIsMadeLateGetsTheKnownData) {
  // The models are asked for only after all three messages, so they depend on what PlayerSync has
  // put together: 3 replaced by 4 for IM_Cocoa2, and IM_Cocoa3 gone again.
  DevelopWorld player;
  player.change(
      R"({"bag": {"IM_Cocoa2": {"count": 3}, "IM_Cocoa3": {"count": "7"}}, "teams": {"MAIN": {"waves": [{"1": "H002"}], "sub": {"2": "H014"}}}})");
  player.change(R"({"bag": {"IM_Cocoa2": {"count": 4}}})");
  // In a removal the keys say what goes. Something that was never there, such as IM_Nothing, must
  // not disturb the rest.
  player.remove(R"({"bag": {"IM_Cocoa3": "1", "IM_Nothing": "1"}, "teams": {"MAIN": {"sub": {"2": "1"}}}})");
  EXPECT_EQ(player.world.get<Bag>().count("IM_Cocoa2"), 4);
  EXPECT_EQ(player.world.get<Bag>().count("IM_Cocoa3"), 0);
  // No elite team was sent, so this also covers the way from one type of team to another.
  const Team& team = player.world.get<TeamBook>().activeTeam(TeamType::kElite);
  EXPECT_EQ(team.getMemberHeroId(1), "H002") << "the main team stands in";
  EXPECT_EQ(team.getOccupiedSupportCount(), 0);
}

TEST(PlayerSync, BadDataChangesNothing) {
  DevelopWorld player;
  // A level sent as the text "12" is good data. An unknown hero and a number in place of a hero
  // are not, and they mustn't keep H002 from being taken.
  player.change(R"({"develop": {"heroes": {"H002": {"level": "12", "star": 2}, "H999": {"level": 5}, "H014": 7}}})");
  EXPECT_EQ(player.world.get<HeroList>().getOwnHeroIds(), std::vector<std::string>{"H002"});
  EXPECT_EQ(player.hero("H002").getLevel(), 12);
  // A null level says nothing, the slot is unknown, and the equipment belongs to another hero. The
  // removal after it names a hero that the player doesn't own.
  player.change(
      R"({"develop": {"heroes": {"H002": {"level": null, "skills": {"Nowhere": {"level": 3}}, "equips": {"H014_E1": {"level": 3}}}}}})");
  player.remove(R"({"develop": {"heroes": {"H007": {"skills": "1"}}}})");
  EXPECT_EQ(player.hero("H002").getLevel(), 12);
  EXPECT_EQ(player.hero("H002").getStar(), 2);
}

/// Prices and screens go through levels and stars one by one, so a huge number would take for ever.
TEST(PlayerSync, HugeLevelsAreCutToAPossibleNumber) {
  DevelopWorld player;
  // The largest int, so even one step further would overflow. Every kind of level that is read
  // below must be cut, since a single one left out would be enough for an endless loop.
  player.world.get<PlayerSync>().apply(DevelopWorld::json(R"({"player": {"level": 2147483647, "develop": {
      "heroes": {"H002": {"level": 2147483647, "star": 2147483647, "equips": {"H002_E1": {"level": 2147483647, "evolve": 2147483647}}}},
      "souls": {"1001": {"level": 2147483647}}}}})"));
  const Hero& hero = *player.world.get<HeroList>().getHeroById("H002");
  for (const int steps : {player.world.get<Player>().getLevel(), hero.getLevel(), hero.getStar(),
                          hero.getEquipById("H002_E1")->getLevel(), hero.getEquipById("H002_E1")->getEvolve(),
                          player.world.get<HeroSoulBag>().getSoulById("1001")->getLevel()})
    EXPECT_EQ(steps, kMostSteps);
}

/// Whatever a server sends, the client must go on and keep the data that it had.
TEST(PlayerSync, SurvivesEveryMistakeOfAServer) {
  // The parts refer to each other: H002 wears soul 1001, the board holds signet 7, and the team
  // names two of the heroes. A change that breaks one part therefore also tests those that point
  // to it.
  const Value whole = DevelopWorld::json(R"({"level": 60, "exp": 5, "vipLevel": 2, "nickname": "Ann",
      "bag": {"IM_Cocoa2": {"count": 3, "time": 0}, "IR_Power": {"count": 60, "time": 1000}},
      "timeRecord": {"BuyGold": {"time": 1}},
      "teams": {"MAIN": {"waves": [{"1": "H002"}], "sub": {"1": "H014"}}},
      "drawInfo": {"pools": {"HeroGoldOnce": {"freeCount": 2}}, "boxTimes": 5, "last": {"serial": 1, "rewards": []}},
      "develop": {"heroes": {"H014": {"level": 1}, "H002": {"level": 50, "quality": 40, "star": 4, "exp": 3,
          "skills": {"Unique": {"level": 9}, "Soul1": {"skillId": "Soul_1001", "level": 2}},
          "equips": {"H002_E1": {"level": 9, "star": 3, "quality": 20, "qualityId": "R_1_20", "evolve": 1,
              "equipRefineInfo": {"HER_E1_R_1": {"equipRefineAttr": {"num": 5, "limit": 2}}}}},
          "souls": {"H002_SS2": {"soulId": "1001"}}, "innerAttr": {"page": 1, "list": {"0": 2}, "sum": {"ATK": 9}},
          "potentials": {"1": {"open": 1, "lv": 8, "broken": 1}}}},
        "souls": {"1001": {"level": 3}},
        "sectInfo": {"sects": {"Sect_1": {"catalog": {"level": 2}, "postures": {"Sect_1_P1": {"level": 5}}}}},
        "signetInfo": {"signets": {"7": {"id": "Signet1_1", "level": 2, "lock": 0}},
            "signetForms": {"SectSignet_1": {"pieces": {"1": "7"}}}},
        "inheritanceMuseumData": {"Hall001": {"status": 2, "skill": {"level": 1},
            "slots": {"Hall001_S1": {"heroId": "Heritage_H002"}}, "heroes": {"Heritage_H002": {"status": 2}}}}}})");
  Log::setSink([](auto, auto, auto) {});
  // Adds up numbers from many models just to make them calculate, since a bad value may be taken
  // quietly and do harm only when it is read. The sum itself doesn't matter.
  const auto look = [](DevelopWorld& player) {
    const CombatSystem combat(player.world);
    const Team& team = player.world.get<TeamBook>().activeTeam(TeamType::kMain);
    return combat.combatOf(team) + combat.topHeroesCombat() + battlePlayerData(player.world, team, "ALL").size() +
           static_cast<double>(player.world.get<Bag>().count("IR_Power") + Purchases(player.world).gold().amount);
  };
  const auto tree = [](const Value& below) { return Value::map({{"player", below}}); };
  // One client gets all changes, one after another.
  DevelopWorld player;
  auto& sync = player.world.get<PlayerSync>();
  // Reads everything after the change and again after its removal, then sends the whole data so
  // that the next change meets a full player. An exception counts as a failure of this one change,
  // and the others still get their turn.
  eachChange(whole, [&](const Value& data) {
    try {
      sync.apply(tree(data));
      look(player);
      sync.remove(tree(data));
      look(player);
      sync.apply(tree(whole));
    } catch (const std::exception& error) {
      // Cut, because the data of one change can be very long.
      ADD_FAILURE() << error.what() << ": " << writeJson(data).substr(0, 2000);
    }
  });
  Log::setSink({});
}

}  // namespace
}  // namespace qel
