/*
 * Checks the rules for sects and signets through requests to a test server. Raising a catalog
 * opens postures and starts a waiting time; postures can be raised once they are open. Signets are
 * put on boards or used up to raise one another, and a piece on a board can't be used up. The
 * tests read results from the model of the world, and since requests change the state step by
 * step, their order matters.
 */
#include <gtest/gtest.h>

#include "TestServer.h"
#include "protocol/develop.h"
#include "qel/gameplay/develop/model/sect/SectList.h"
#include "qel/gameplay/develop/model/signet/SignetBag.h"
#include "qel/gameplay/develop/model/signet/SignetList.h"

namespace qel {
namespace {

using namespace protocol::develop;

// Level 60 and plenty of stones and gold keep the tests clear of other limits. Diamonds are few,
// as they only pay for ending a waiting time.
struct SectServer : TestServer {
  SectServer() {
    change(kAnn, [](PlayerData& data) {
      data.set("player.level", 60);
      give(data, Amounts{{"IR_Stone", 1'000'000}, {"IR_Gold", 100'000'000}, {"IR_Diamond", 100}});
    });
  }
  // The id must be one from the tables, as the pointer is used unchecked. Tests call this anew
  // after a request to see the new state.
  const SectPosture& posture(const char* id) { return *world().get<SectList>().getPostureById(id); }
};

constexpr const char* kCatalog = R"({"sectId": "Sect_2"})";
constexpr const char* kPosture = R"({"postureId": "Sect_2_P1"})";

TEST_F(SectServer, CatalogsOpenPosturesAndCoolDown) {
  EXPECT_EQ(code(kUpSectPosture, kPosture), kLocked);
  EXPECT_EQ(code(kUpSectCatalog, kCatalog), 0);
  EXPECT_EQ(posture("Sect_2_P1").getLock(), SectLockType::kUnLock);
  EXPECT_FALSE(posture("Sect_2_P2").isOwned());
  EXPECT_EQ(code(kUpSectPosture, kPosture), 0);

  // The first raise started a wait of 1800 seconds. Ending it costs 3 diamonds, and doing so twice
  // is refused, so nobody pays for a wait that is already over.
  EXPECT_EQ(code(kUpSectCatalog, kCatalog), kCoolingDown);
  EXPECT_NEAR(world().get<SectList>().secondsToRaise("Sect_2"), 1800, 1);
  const std::int64_t diamonds = held("IR_Diamond");
  EXPECT_EQ(code(kEndSectCd, R"({"id": "Sect_2"})"), 0);
  EXPECT_EQ(held("IR_Diamond"), diamonds - 3);
  EXPECT_EQ(code(kEndSectCd, R"({"id": "Sect_2"})"), kAlreadyDone);
  EXPECT_EQ(code(kUpSectCatalog, kCatalog), 0);
  // One second more than an hour covers the wait after the second raise.
  clock.advance(3601);
  EXPECT_EQ(code(kUpSectCatalog, kCatalog), 0) << "time does it, too";
  EXPECT_TRUE(posture("Sect_2_P2").isOwned());
}

TEST_F(SectServer, ANewQualityOfAPostureCostsNothing) {
  ask(kUpSectCatalog, kCatalog);
  // Five raises bring the posture to level 5. The sixth changes only the quality: no stones are
  // taken and the level stays. The seventh costs stones again and leads to level 6.
  for (int i = 0; i < 5; ++i) EXPECT_EQ(code(kUpSectPosture, kPosture), 0);
  const std::int64_t stones = held("IR_Stone");
  EXPECT_EQ(code(kUpSectPosture, kPosture), 0);
  EXPECT_EQ(held("IR_Stone"), stones);
  EXPECT_EQ(posture("Sect_2_P1").getQuality(), 1);
  EXPECT_EQ(posture("Sect_2_P1").getLevel(), 5);
  EXPECT_EQ(code(kUpSectPosture, kPosture), 0);
  EXPECT_LT(held("IR_Stone"), stones);
  EXPECT_EQ(posture("Sect_2_P1").getLevel(), 6);
}

TEST_F(SectServer, PosturesThatAnUpdateAddedOpenWithTheNextLogin) {
  // The level is written straight into the data, past the request that normally opens postures.
  // The data thus looks as if P3 had been added later, and the next request for the player's data
  // must open it. P4 needs more than level 4.
  change(kAnn, [](PlayerData& data) { data.set(kDevelop + "sectInfo.sects.Sect_2.catalog.level", 4); });
  EXPECT_EQ(posture("Sect_2_P3").getLock(), SectLockType::kLock);
  ask(kRequestPlayerInfo);
  EXPECT_EQ(posture("Sect_2_P3").getLock(), SectLockType::kUnLock);
  EXPECT_EQ(posture("Sect_2_P4").getLock(), SectLockType::kLock);
}

TEST_F(SectServer, ASignetLiesInOnePlaceAndUsesUpOnlyIdleOnes) {
  // The keys "1" to "4" name the pieces, while "id" is their kind. Two are of the same kind, so
  // that one can take the other's place.
  change(kAnn, [](PlayerData& data) {
    data.set(kDevelop + "signetInfo.signets", json(R"({"1": {"id": "Signet1_1", "level": 1, "lock": 1},
        "2": {"id": "Signet1_1", "level": 1, "exp": 5, "lock": 1},
        "3": {"id": "Signet1_2", "level": 3, "lock": 1},
        "4": {"id": "Signet1_3", "level": 1, "lock": 1}})"));
  });
  const auto put = [this](const char* board, int index, const char* signet) {
    return code(kPutSignet, Value::map({{"signetId", board}, {"index", index}, {"pieceId", signet}}));
  };
  const auto used = [this](const char* signet) { return world().get<SignetBag>().getPieceById(signet)->getIsInUse(); };
  EXPECT_EQ(put("SectSignet_1", 2, "1"), kLocked) << "another shape";
  EXPECT_EQ(put("SectSignet_7", 1, "1"), kLocked) << "opens later";
  EXPECT_EQ(put("SectSignet_1", 1, "1"), 0);
  EXPECT_EQ(put("SectSignet_1", 3, "4"), 0) << "the last place";
  EXPECT_EQ(put("SectSignet_2", 1, "1"), kBadRequest) << "it is in use";
  EXPECT_EQ(put("SectSignet_1", 1, "2"), 0) << "takes the other's place";
  EXPECT_FALSE(used("1"));
  EXPECT_TRUE(used("2"));

  // Piece 2 is on a board and can't be used up, and naming piece 3 twice must not count it twice.
  EXPECT_EQ(code(kUpSignet, R"({"pieceId": "1", "cost": ["2"]})"), kBadRequest);
  EXPECT_EQ(code(kUpSignet, R"({"pieceId": "1", "cost": ["3", "3"]})"), kBadRequest);
  // A piece in use may itself be raised. Its 5 and the 20 + 116 of the others make 141; two levels
  // take 120, so level 1 becomes 3 and 21 remain.
  EXPECT_EQ(code(kUpSignet, R"({"pieceId": "2", "cost": ["1", "3"]})"), 0);
  const SignetPiece& raised = *world().get<SignetBag>().getPieceById("2");
  EXPECT_EQ(raised.getLevel(), 3) << "its own 5 and 20 + 116 of them, 40 + 80 for two levels";
  EXPECT_EQ(raised.getExp(), 21);
  // Pieces 1 and 3 are used up, and 2 and 4 lie on a board.
  EXPECT_TRUE(world().get<SignetBag>().getAllIdlePieces().empty());
  // An empty piece id clears the place.
  EXPECT_EQ(put("SectSignet_1", 1, ""), 0);
  EXPECT_FALSE(used("2"));
}

}  // namespace
}  // namespace qel
