#include <gtest/gtest.h>

#include "DevelopWorld.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"

namespace qel {
namespace {

TEST(PlayerSync, HandsPartsOutInOneOrder) {
  DevelopWorld player;
  auto& sync = player.world.get<PlayerSync>();
  std::vector<std::string> order;
  std::vector<Connection> takers;
  for (const char* part : {"tower", "stages", "teams", "develop.heroes", "bag", "mythData", "mythData.dpSkills", ""})
    takers.push_back(sync.onChange(part, [&order, part](const Value&) { order.emplace_back(part); }));
  const Connection levels =
      player.world.events().on<None>(EVT_PLAYER_LEVELUP, [&](const None&) { order.emplace_back("level-up"); });

  player.change(
      R"({"tower": {"floor": 1}, "mythData": {"dpSkills": {"a": 1}}, "teams": {}, "level": 0, "stages": false, "bag": {}, "develop": {"heroes": {}}})");
  EXPECT_EQ(order, (std::vector<std::string>{"", "bag", "develop.heroes", "mythData.dpSkills", "teams", "mythData",
                                             "tower", "level-up"}))
      << "an empty part and a 0 are there, a false is not";
  order.clear();
  sync.apply(DevelopWorld::json(R"({"shop": {}})"));
  EXPECT_TRUE(order.empty());
  EXPECT_THROW((void)sync.onChange("nobody.knows", {}), std::logic_error);
}

TEST(PlayerSync, LateModelsFindWhatIsKnown) {
  DevelopWorld player;
  player.change(
      R"({"bag": {"IM_Cocoa2": {"count": 3}, "IM_Cocoa3": {"count": "7"}}, "teams": {"MAIN": {"waves": [{"1": "H002"}], "sub": {"2": "H014"}}}})");
  player.change(R"({"bag": {"IM_Cocoa2": {"count": 4}}})");
  player.remove(R"({"bag": {"IM_Cocoa3": "1", "IM_Nothing": "1"}, "teams": {"MAIN": {"sub": {"2": "1"}}}})");
  EXPECT_EQ(player.world.get<Bag>().count("IM_Cocoa2"), 4);
  EXPECT_EQ(player.world.get<Bag>().count("IM_Cocoa3"), 0);
  const Team& team = player.world.get<TeamBook>().activeTeam(TeamType::kElite);
  EXPECT_EQ(team.getMemberHeroId(1), "H002") << "the main team stands in";
  EXPECT_EQ(team.getOccupiedSupportCount(), 0);
}

TEST(PlayerSync, BadDataChangesNothing) {
  DevelopWorld player;
  player.change(R"({"develop": {"heroes": {"H002": {"level": "12", "star": 2}, "H999": {"level": 5}, "H014": 7}}})");
  EXPECT_EQ(player.world.get<HeroList>().getOwnHeroIds(), std::vector<std::string>{"H002"});
  EXPECT_EQ(player.hero("H002").getLevel(), 12);
  player.change(
      R"({"develop": {"heroes": {"H002": {"level": null, "skills": {"Nowhere": {"level": 3}}, "equips": {"H014_E1": {"level": 3}}}}}})");
  player.remove(R"({"develop": {"heroes": {"H007": {"skills": "1"}}}})");
  EXPECT_EQ(player.hero("H002").getLevel(), 12);
  EXPECT_EQ(player.hero("H002").getStar(), 2);
}

}  // namespace
}  // namespace qel
