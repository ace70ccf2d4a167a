/*
 * Checks when signets count as idle, what they give on a board, what experience they pass on and
 * how a full board resonates. Data arrives as changes that keep what they don't name, so a
 * signet's id is sent once and later messages carry just a lock, a level or experience.
 */
#include <gtest/gtest.h>

#include "DevelopWorld.h"
#include "qel/gameplay/develop/model/signet/SignetBag.h"
#include "qel/gameplay/develop/model/signet/SignetList.h"

namespace qel {
namespace {

struct Signets : testing::Test {
  DevelopWorld player;
  SignetBag& bag = player.world.get<SignetBag>();

  void receive(const std::string& signets) {
    player.change(R"({"develop": {"signetInfo": {"signets": )" + signets + "}}}");
  }
  // Stays the same as long as the effects needn't be added up again.
  std::uint64_t version() { return player.world.get<EffectManager>().version(); }
};

TEST_F(Signets, AreIdleUntilTheyLieOnABoard) {
  receive(R"({"7": {"id": "Signet1_1"}})");
  EXPECT_FALSE(bag.hasUnUsePieces()) << "nobody has said yet where it is";
  // A lock of 1 means idle and 0 means on a board. Only a known lock makes a signet idle, but a
  // text that isn't a number counts as idle as well.
  receive(R"({"7": {"lock": 1}})");
  EXPECT_TRUE(bag.hasPieceByType(1));
  EXPECT_FALSE(bag.hasPieceByType(1, {"7"}));
  EXPECT_FALSE(bag.hasPieceByType(2));
  receive(R"({"7": {"lock": "0"}})");
  EXPECT_FALSE(bag.hasPieceByType(1));
  receive(R"({"7": {"lock": "nonsense"}})");
  EXPECT_TRUE(bag.hasUnUsePieces());
  player.remove(R"({"develop": {"signetInfo": {"signets": {"7": 1}}}})");
  EXPECT_FALSE(bag.hasUnUsePieces());
}

TEST_F(Signets, GiveAttributesOnlyOnABoard) {
  player.change(R"({"develop": {"heroes": {"H002": {"level": 50}}}})");
  receive(R"({"7": {"id": "Signet1_1", "level": 2, "lock": 1}})");
  // A copy, so it still holds the numbers without the signet when they are compared at the end.
  const AttrNumbers before = player.hero("H002").getAttributes();
  receive(R"({"7": {"lock": 0}})");
  EXPECT_GT(player.hero("H002").getAttr("ATK"), before["ATK"]);
  const std::uint64_t known = version();
  receive(R"({"7": {"exp": 30}})");
  EXPECT_EQ(version(), known) << "experience alone is no reason to add up everything again";
  receive(R"({"7": {"lock": 1}})");
  EXPECT_EQ(player.hero("H002").getAttributes(), before);
}

TEST_F(Signets, GiveAShareOfTheirExperienceToAnother) {
  receive(R"({"7": {"id": "Signet1_1", "level": 1, "exp": 39}})");
  const SignetPiece& signet = *bag.getPieceById("7");
  EXPECT_EQ(signet.getOwnerExp(), 20);
  receive(R"({"7": {"level": 3}})");
  // Finished levels pass on 80 percent of 40 + 80, which is 96. The 39 points of the level in
  // progress add 20, as they did at level 1.
  EXPECT_EQ(signet.getOwnerExp(), 116) << "(40 + 80) * 0.8 + 20";
  EXPECT_EQ(signet.getExpByLevel(10), 10240) << "a short list goes on as it ends";
}

/// A full board has the resonance of its lowest signet, and none when one is taken off.
TEST_F(Signets, GiveABoardTheResonanceOfTheirLowestLevel) {
  // No lock is sent, so the signets give nothing themselves and only the resonance shows. That is
  // why the numbers can return to the first ones although signet 2 has risen from 5 to 9.
  player.change(R"({"develop": {"heroes": {"H002": {"level": 50}},
      "signetInfo": {"signets": {"1": {"id": "Signet1_1", "level": 9}, "2": {"id": "Signet1_2", "level": 5},
      "3": {"id": "Signet1_3", "level": 6}}, "signetForms": {"SectSignet_1": {"pieces": {"1": "1", "2": "2"}}}}}})");
  const Signet& board = *player.world.get<SignetList>().getSignetByIndex(1);
  const AttrNumbers before = player.hero("H002").getAttributes();
  EXPECT_EQ(board.getResonance(), 0);
  // The third signet fills the board. The lowest level then goes from 5 to 6 and to 9, and the
  // resonance from 3 to 3 and to 5, so it grows in steps and isn't the level itself.
  player.change(R"({"develop": {"signetInfo": {"signetForms": {"SectSignet_1": {"pieces": {"3": "3"}}}}}})");
  EXPECT_EQ(board.getResonance(), 3);
  EXPECT_GT(player.hero("H002").getAttr("HP"), before["HP"]);
  receive(R"({"2": {"level": 9}})");
  EXPECT_EQ(board.getResonance(), 3);
  receive(R"({"3": {"level": 9}})");
  EXPECT_EQ(board.getResonance(), 5);
  player.remove(R"({"develop": {"signetInfo": {"signetForms": {"SectSignet_1": {"pieces": {"3": 1}}}}}})");
  EXPECT_EQ(player.hero("H002").getAttributes(), before);
}

}  // namespace
}  // namespace qel
