/*
 * Takes one player through raising a catalog, a posture and a signet, with one run of the client
 * after each request. The steps build on each other: the posture belongs to the sect whose catalog
 * was raised before, and the signet is placed, raised and removed in turn. Results are read from
 * the client's own models, and a shared counter records the callbacks.
 */
#include <gtest/gtest.h>

#include "common/Json.h"
#include "protocol/develop.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/SectSystem.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/sect/SectList.h"
#include "qel/gameplay/develop/model/signet/SignetBag.h"
#include "qel/gameplay/develop/model/signet/SignetList.h"
#include "server/core/Goods.h"
#include "support/TestClient.h"

namespace qel {
namespace {

TEST(SectSystem, RaisesCatalogsPosturesAndSignets) {
  TestClient client(newPlayer().with([](PlayerData& player) {
    player.set("player.level", 60);
    give(player, Amounts{{"IR_Stone", 1000}, {"IR_Gold", 100'000}});
    player.set(protocol::develop::kDevelop + "signetInfo.signets",
               parseJson(R"({"1": {"id": "Signet1_1", "level": 1, "lock": 1},
                             "2": {"id": "Signet1_3", "level": 3, "lock": 1}})")
                   .value);
  }));
  // These references are taken once and read again after later requests, so the checks rely on the
  // models being updated in place.
  const SignetBag& signets = client.client().world().get<SignetBag>();
  const Signet& board = *client.client().world().get<SignetList>().getSignetByIndex(1);
  SectSystem& system = client.client().get<SectSystem>();
  const SectList& sects = system.getSectListOj();
  int done = 0;
  const auto count = [&done] { ++done; };

  const double combat = client.client().get<HeroSystem>().getHeroById("H002")->getCombat();
  system.requestUpCatalog("Sect_3", count);
  client.run(1);
  system.requestUpPosture("Sect_3_P1", count);
  client.run(1);
  EXPECT_EQ(sects.getPostureById("Sect_3_P1")->getLevel(), 1);
  EXPECT_GT(client.client().get<HeroSystem>().getHeroById("H002")->getCombat(), combat);
  // Raising leaves a waiting time on the sect, which requestEndCd then has to bring down to 0.
  EXPECT_GT(sects.secondsToRaise("Sect_3"), 1700);
  system.requestEndCd("Sect_3", count);
  client.run(1);
  EXPECT_EQ(sects.secondsToRaise("Sect_3"), 0);

  system.requestPutSignet("SectSignet_1", 1, "1", count);
  client.run(1);
  EXPECT_EQ(board.getPieceId(1), "1");
  // Piece 2 is used up to raise piece 1 from level 1 to 2, so it must be gone from the bag.
  system.requestUpSignet("1", {"2"}, count);
  client.run(1);
  EXPECT_EQ(signets.getPieceById("1")->getLevel(), 2);
  EXPECT_EQ(signets.getPieceById("2"), nullptr);
  // An empty piece id clears the place, and the piece counts as unused again.
  system.requestPutSignet("SectSignet_1", 1, "", count);
  client.run(1);
  EXPECT_EQ(board.getPieceId(1), "");
  EXPECT_TRUE(signets.hasUnUsePieces());
  // Six requests were sent, so each callback must have run exactly once.
  EXPECT_EQ(done, 6);
}

}  // namespace
}  // namespace qel
