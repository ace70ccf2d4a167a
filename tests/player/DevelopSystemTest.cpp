/*
 * Runs a client and its server inside the test, sends requests through the client's systems and
 * checks what the client knows afterwards, in places against the server's own data. Answers and
 * pushed changes arrive while the client runs, so the tests call run between a request and its
 * checks. Values to compare with are read before the request, and listeners for events are set up
 * before it too. The last test puts two clients on one server and opens its database file again to
 * see what was kept.
 */
#include <gtest/gtest.h>

#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/EquipSystem.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/RebornSystem.h"
#include "qel/gameplay/develop/SkillSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/effect/AttrEffect.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/hero/Reborn.h"

#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/develop/DevelopService.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/stage/controller/StageSystem.h"
#include "server/core/Goods.h"
#include "support/DatabaseFile.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

// Collects the events of one kind that the client's world sends. Data is deduced from the event,
// so tests write just Heard. The callback holds the address of this object, which therefore has to
// stay where it was made.
template <class Data>
struct Heard {
  std::vector<Data> all;
  // Declared after the vector, so the vector exists before the callback can run and outlives the
  // connection.
  Connection listening;
  Heard(TestClient& client, const Event<Data>& event)
      : listening(client.client().world().events().on<Data>(event, [this](const Data& data) { all.push_back(data); })) {
  }
};

class DevelopSystemTest : public testing::Test {
 protected:
  // The server gets one more request, kWin, which gives 200 IR_Exp, so a test can bring experience
  // without playing a stage.
  DevelopSystemTest()
      : client(newPlayer().with(start), {.server = [](Server& server) {
                 server.handle(kWin, [](Request request) -> Answer {
                   return give(request.player, Amounts{{"IR_Exp", 200}});
                 });
               }}) {}

  static constexpr int kWin = 59001;
  static void start(PlayerData& player) {
    // The first point opens hero levels, the second one equipment.
    player.set("player.stages.M01.points.M01P01.isPass", true);
    player.set("player.stages.M02.points.M02P03.isPass", true);
    // Tests count from these amounts: of 5 IM_Cocoa3, using one leaves 4, and a gift of 3 makes 8.
    give(player,
         Amounts{{"IR_Exp", 200}, {"IR_Gold", 500'000}, {"IM_Cocoa3", 5}, {"IM_QualityUp", 50}, {"IM_RichStone", 10}});
  }

  template <class System>
  System& get() {
    return client.client().get<System>();
  }
  // onClient and onServer find the same hero in two separate worlds, so comparing them shows
  // whether both sides applied a change alike. The id must be one that the lookup finds.
  Hero& onClient(std::string_view id) { return *get<HeroSystem>().getHeroById(id); }
  Hero& onServer(std::string_view id) { return *client.player().world().get<HeroList>().getHeroById(id); }

  TestClient client;
};

TEST_F(DevelopSystemTest, RequestsChangeClientAndServerAlikeAndSendAnEvent) {
  Heard levels(client, EVT_HEROLEVELUP_SUCC);
  Heard stars(client, EVT_EQUIP_UPSTAR_SUCC);
  const double before = onClient("H002").getCombat();
  EXPECT_TRUE(get<HeroSystem>().hasRedPointByLevel("H002"));
  get<HeroSystem>().useExpItems("H002", {{"IM_Cocoa3", 1}}, StrengCostExpItemType::kNormal);
  client.run(1);
  get<EquipSystem>().requestOnceUpEquipLevel("H002", "H002_E1");
  client.run(1);
  get<EquipSystem>().requestUpEquipStar("H002", "H002_E1");
  client.run(1);
  // Fatal, because the next check reads the first element, which an empty list does not have.
  ASSERT_EQ(levels.all.size(), 1u);
  EXPECT_EQ(levels.all[0].heroId, "H002");
  EXPECT_EQ(stars.all.size(), 1u);
  EXPECT_EQ(get<BagSystem>().getItemCount("IM_Cocoa3"), 4);
  EXPECT_GT(onClient("H002").getCombat(), before);
  // Compares the full attributes after all three requests, so a difference left by any of them
  // shows up here.
  EXPECT_EQ(onClient("H002").getAttributes(), onServer("H002").getAttributes());
}

TEST_F(DevelopSystemTest, AResetTellsWhatCameBack) {
  // This level opens the function.
  client.player().set("player.level", 16);
  client.run(1);
  Heard done(client, EVT_HEROREBORN_RESET_DONE);
  const Reborn rules(client.client().world());
  const std::string_view kind = HeroRebornType::kEquipQuality;
  // The rules answer with a text that says why a reset is refused, and an empty text means that it
  // is allowed. Here it must be filled, and after the equipment has gained levels it must be
  // empty.
  EXPECT_NE(rules.getCheckRebornLimit(onClient("H002"), kind), "") << "nothing has grown";
  // Read before the levels are paid for. Finding the same amount after the reset proves that it
  // gives back the full price.
  const std::int64_t gold = get<BagSystem>().getItemCount("IR_Gold");
  get<EquipSystem>().requestOnceUpEquipLevel("H002", "H002_E1");
  client.run(1);
  EXPECT_EQ(rules.getCheckRebornLimit(onClient("H002"), kind), "");
  const int times = rules.getTimes(kind);
  get<RebornSystem>().requestReborn("H002", kind);
  client.run(1);
  ASSERT_EQ(done.all.size(), 1u);
  EXPECT_EQ(done.all[0].reward.size(), 1u);
  EXPECT_EQ(get<BagSystem>().getItemCount("IR_Gold"), gold);
  EXPECT_EQ(onClient("H002").getEquipByPos(1)->getLevel(), 1);
  EXPECT_EQ(rules.getTimes(kind), times - 1);
}

TEST_F(DevelopSystemTest, ALevelUpIsKeptUntilItIsShown) {
  EXPECT_FALSE(get<DevelopSystem>().getLevelupData()) << "logging in is no level-up";
  const int level = get<DevelopSystem>().getPlayerLevel();
  // Nothing takes the level-up data between the two rounds, so a rise in the second must not
  // replace what the first one left. The level kept is the one from before both.
  for (int i = 0; i < 2; ++i) {
    get<DevelopService>().ask(kWin, {});
    client.run(1);
  }
  ASSERT_TRUE(get<DevelopSystem>().getLevelupData());
  EXPECT_EQ(get<DevelopSystem>().getLevelupData()->level, level) << "the oldest one counts";
  EXPECT_GT(get<DevelopSystem>().getPlayerLevel(), level);
}

TEST_F(DevelopSystemTest, ALevelUpFromASweepTellsOfTheStaminaItBrought) {
  client.player().set("player.stages.M01.points.M01P01.stars", 3);
  // One point short of the next level, so even the smallest gain from the sweep brings the
  // level-up.
  client.player().set("player.exp", get<DevelopSystem>().getPlayer().getNeedExp() - 1);
  client.run(1);
  const std::int64_t before = get<BagSystem>().getPower();
  get<StageSystem>().requestWipe("M01P01", 1, {});
  // Bound as a reference, so the loop below sees the data as soon as the client fills it in. The
  // loop runs in short steps, at most 20 times 0.05, which is 1 second in all.
  const auto& levelup = get<DevelopSystem>().getLevelupData();
  // The data is there only until the sweep's popup has shown it.
  for (int i = 0; i < 20 && !levelup; ++i) client.run(0.05);
  ASSERT_TRUE(levelup);
  EXPECT_LT(levelup->power, before) << "the run has cost some";
  // The data holds the stamina after the run was paid and before the gift was added. Had the run
  // taken 6 from 100, it would hold 94 and the bag would end at 106.
  EXPECT_EQ(get<BagSystem>().getPower() - levelup->power, 12);
}

TEST_F(DevelopSystemTest, ARiseInCombatIsShownOnceOnTheScreenThatAsks) {
  auto& develop = get<DevelopSystem>();
  client.open("homeView");
  ScreenPart& screen = client.client().scene();
  // Sets the value that later checks compare with. As nothing has changed since, the first check
  // must report no rise.
  develop.savePlayerCombat();
  const double before = develop.getPlayerCombat();
  EXPECT_FALSE(develop.checkCombatChange(screen));
  get<HeroSystem>().useExpItems("H002", {{"IM_Cocoa3", 2}}, StrengCostExpItemType::kNormal);
  client.run(1);
  ASSERT_TRUE(develop.checkCombatChange(screen));
  EXPECT_GT(develop.getPlayerCombat(), before);
  // Searches the view anew at each call, so the same question can be asked after the rise and
  // again after the second check, which must have removed what was shown.
  const auto shown = [&] { return screen.view().findByTag(9872) != nullptr; };
  EXPECT_TRUE(shown());
  EXPECT_FALSE(develop.checkCombatChange(screen)) << "told already";
  EXPECT_FALSE(shown());
}

TEST_F(DevelopSystemTest, PushedChangesReachTheBag) {
  // Changes the server's data directly and sends no request, so the client can learn of it only
  // through a push.
  give(client.player(), Amounts{{"IM_Cocoa3", 3}});
  client.run(1);
  EXPECT_EQ(get<BagSystem>().getItemCount("IM_Cocoa3"), 8);
}

TEST_F(DevelopSystemTest, EverySkillHasANameAndADescription) {
  // Without heroes in the list this loop would check nothing, but the count for H049 below would
  // still be tested.
  for (const auto& [id, hero] : get<HeroSystem>().getHeros())
    for (const SkillShowData& skill : get<SkillSystem>().getShowSkillDatas(id)) {
      EXPECT_FALSE(skill.name.empty()) << skill.skillId;
      EXPECT_FALSE(skill.desc.empty()) << skill.skillId;
      EXPECT_EQ(skill.desc.find('$'), std::string::npos) << skill.desc;
    }
  EXPECT_EQ(get<SkillSystem>().getShowSkillDatas("H049").size(), 6u) << "also of heroes nobody has";
}

/// Two players raise their heroes on one server at the same time. After a restart of the server both must find
/// everything as it was.
TEST(TwoPlayers, FindEverythingAsTheyLeftIt) {
  const std::string file = testing::TempDir() + "qel-two-players.db";
  // A file left by an aborted run would otherwise bring its old players into this one.
  removeDatabase(file);
  const auto ready = [](PlayerData& player) {
    wonAll()(player);
    give(player, Amounts{{"IR_Exp", 5000},
                         {"IR_Gold", 500'000},
                         {"IM_Cocoa3", 20},
                         {"IM_FH002", 100},
                         {"IM_FH014", 100},
                         {"IM_RichStone", 50}});
  };
  // The default comparison takes the doubles exactly, with no tolerance: the same stored data must
  // lead to the same numbers after the restart.
  struct Growth {
    AttrNumbers attributes;
    double combat = 0, teamCombat = 0;
    std::int64_t gold = 0;
    bool operator==(const Growth&) const = default;
  };
  const auto look = [](TestClient& client, const std::string& id) {
    World& world = client.client().world();
    const Hero& hero = *world.get<HeroList>().getHeroById(id);
    return Growth{hero.getAttributes(), hero.getCombat(), CombatSystem(world).getSimpleTeamCombat(TeamType::kMain),
                  world.get<Bag>().count("IR_Gold")};
  };

  const std::string heroes[] = {"H002", "H014"};
  // Holds the state before each step while the steps run, and the final state once they are done.
  Growth left[2];
  {
    // Ann's client opens the server with the file and Bob's joins it. Bob is declared second and
    // so goes first when the block ends, before the server he shares. Both must be gone before the
    // file is opened again.
    TestClient ann{newPlayer().with(ready), {.serverFile = file, .account = "ann"}};
    TestClient bob{newPlayer().with(ready), {.account = "bob", .sharesServerOf = &ann}};
    TestClient* const clients[] = {&ann, &bob};
    using Step = std::function<void(Client&, const std::string& hero)>;
    const std::pair<const char*, Step> steps[] = {
        {"level",
         [](Client& client, const std::string& hero) {
           client.get<HeroSystem>().useExpItems(hero, {{"IM_Cocoa3", 5}}, StrengCostExpItemType::kNormal);
         }},
        {"star", [](Client& client, const std::string& hero) { client.get<HeroSystem>().requestHeroStarUp(hero); }},
        {"costume",
         [](Client& client, const std::string& hero) {
           client.get<EquipSystem>().requestOnceUpEquipLevel(hero, hero + "_E1");
         }},
        {"skills",
         [](Client& client, const std::string& hero) { client.get<HeroSystem>().heroSkillQuickLvUp(hero, 10); }},
    };
    for (const auto& [name, step] : steps) {
      for (int i = 0; i < 2; ++i) left[i] = look(*clients[i], heroes[i]);
      // Both requests go out before either client runs, so the server has two players' changes in
      // hand together and must not mix them up.
      for (int i = 0; i < 2; ++i) step(clients[i]->client(), heroes[i]);
      for (TestClient* client : clients) client->run(1);
      for (int i = 0; i < 2; ++i) {
        const Growth now = look(*clients[i], heroes[i]);
        EXPECT_GT(now.combat, left[i].combat) << heroes[i] << " " << name;
        // The hero's own gain has to reach the team in full. If the hero gains 50, the team must
        // gain 50 or more.
        EXPECT_GE(now.teamCombat - left[i].teamCombat, now.combat - left[i].combat) << "the album may give to all";
      }
    }
    // Needed once more, since the array still holds the state from before the last step.
    for (int i = 0; i < 2; ++i) left[i] = look(*clients[i], heroes[i]);
  }
  // No starting goods are given this time, so what the checks find has to come from the file,
  // looked up by account.
  TestClient ann{{}, {.serverFile = file, .account = "ann"}};
  TestClient bob{{}, {.account = "bob", .sharesServerOf = &ann}};
  EXPECT_EQ(look(ann, "H002"), left[0]);
  EXPECT_EQ(look(bob, "H014"), left[1]);
  removeDatabase(file);
}

}  // namespace
}  // namespace qel
