/*
 * Checks when a poster is offered, what it shows, how sharing runs through the Sdk and that the
 * reward comes once a day. A share begins at the ShareSystem, goes to the channel set in the Sdk
 * and ends when the Sdk reports the result back.
 */
#include <gtest/gtest.h>

#include "qel/gameplay/share/api.h"

#include "protocol/share.h"
#include "support/TestClient.h"

namespace qel {
namespace {

TEST(Poster, IsOfferedForWhatIsWorthShowing) {
  TestClient client;
  const auto& shares = client.client().get<ShareSystem>();
  const struct {
    const char *kind, *hero;
    bool offered;
  } cases[] = {{ShareId::kNewHero, "H049", true}, {ShareId::kNewHero, "H002", false}, {ShareId::kHero, "H002", true},
               {ShareId::kHomeTeam, "", false},   {ShareId::kCombatRank, "", true},   {"Share7", "", false},
               {ShareId::kMonthSignIn, "", true}};
  // The kind alone doesn't decide: H049 is worth a poster as a new hero, while H002 is not.
  for (const auto& c : cases) EXPECT_EQ(shares.isOffered(c.kind, c.hero), c.offered) << c.kind << c.hero;
  // The same home team poster was refused above. Filling all six places of the team is what makes
  // the difference.
  Value six = Value::map();
  for (int place = 1; place <= 6; ++place) six.set(std::to_string(place), "H00" + std::to_string(place));
  client.player().set("player.teams.MAIN", Value::map({{"waves", Value::list({six})}, {"sub", Value::map()}}));
  client.run(1);
  EXPECT_TRUE(shares.isOffered(ShareId::kHomeTeam)) << "the whole team";
}

/// Without a name beside it, the number would be read as the whole team's.
TEST(Poster, SaysWhoseStrengthItShows) {
  TestClient client;
  client.open(kShareHeroView, {.shareId = ShareId::kHero, .heroId = "H002"}).run(1);
  EXPECT_EQ(client.text("combat.whose"), testStrings().get("H002_Name"));
  client.open(kShareHomeTeamView, {.shareId = ShareId::kHomeTeam}).run(1);
  EXPECT_TRUE(client.shows("combat.number"));
  EXPECT_FALSE(client.shows("combat.whose"));
}

// The channel only records a post and hands back its number as the id. A share is over when
// onShare reports it, so until then the system treats it as running.
TEST(Poster, IsSharedOneAtATime) {
  TestClient client;
  std::vector<SdkShare> posts;
  auto& sdk = client.client().get<Sdk>();
  sdk.setChannel({.share = [&](const SdkShare& post) {
    posts.push_back(post);
    post.getShareIdFunc(std::to_string(posts.size()));
  }});
  std::vector<std::string> ended;
  const auto share = [&] {
    client.client().get<ShareSystem>().share(
        "PictureFolder", {.title = "Ann", .msg = "Look!", .screenShotFilepath = "ann.png"}, [](const std::string&) {},
        [&](const ShareSystem::Shared& shared) { ended.push_back(shared.shareId + shared.screenShotPath); });
  };
  share();
  share();
  ASSERT_EQ(posts.size(), 1u);
  EXPECT_EQ(posts[0].roleId, client.client().roleId());
  // The first share was never reported as ended. After 11 seconds it no longer holds up the next
  // one.
  client.clock().advance(11);
  share();
  EXPECT_EQ(posts.size(), 2u) << "one that never ends is not waited for";
  sdk.onShare({.errorCode = "shareSuccess", .shareId = "2", .message = {}});
  EXPECT_EQ(ended, std::vector<std::string>{"2ann.png"});
  // The second share has ended properly, so this one starts without any waiting.
  share();
  EXPECT_EQ(posts.size(), 3u);
}

TEST(Poster, EarnsItsRewardOnceADay) {
  TestClient client;
  const auto reward = [&] {
    return client.server().request(client.client().roleId(), protocol::share::kShareReward,
                                   Value::map({{"shareId", ShareId::kCombatRank}}));
  };
  EXPECT_FALSE(reward()["data"]["rewards"].empty());
  EXPECT_NE(reward()["resCode"].integer(), 0);
}

}  // namespace
}  // namespace qel
