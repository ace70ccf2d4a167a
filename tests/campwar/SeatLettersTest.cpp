// Letters to the whole camp: the camp's own, and those of whoever has a title.
#include "campwar/SeatWarPlayer.h"
#include "protocol/campwar.h"
#include "qel/gameplay/mailbox/api.h"
#include "qel/gameplay/mailbox/model/MailboxModel.h"

namespace qel {
namespace {

using namespace protocol::campwar;

TEST(SeatLetters, TheCampWritesWhatItWantsAndSoDoesItsManager) {
  TestClient player(seatedPlayer());
  const auto letters = [&player] { return player.client().get<MailboxSystem>().getMailboxModel().getUnreadCnt(); };
  const int welcome = letters();
  enterSeatWar(player);
  EXPECT_EQ(letters(), welcome + 1) << "from the camp: where it wants to sit";
  const CampWarGame& game = player.client().get<CampWarSystem>().getCurrentCampWarGame();
  EXPECT_FALSE(player.shows("help.btn_letter")) << "nobody hears those without a title";
  player.tap("seat.btn_march").run(1);
  player.clock().advance(7 * 24 * 3600);  // honour of last week makes titles
  player.tap("btn_back").run(2);
  enterSeatWar(player);
  ASSERT_EQ(game.getCampTitle().getTitleByRidAndGroupId(player.player().roleId()), "GBC_Title1");
  const int before = letters();
  player.tap("help.btn_letter").run(1);
  player.tap("main.tools.mapbtn").run(1);
  seatWarPicture(player, "seat-map");
  player.tap("main.grideNode.cell3003").run(1);
  seatWarPicture(player, "seat-letter");
  player.tap("main.sendbtn").run(2);
  ASSERT_EQ(player.sent(kSendGroupBattleMail).size(), 1u);
  EXPECT_EQ(player.sent(kSendGroupBattleMail).front()["xy"].integer(), 3003);
  EXPECT_EQ(game.getTarget(), game.getHall().placeOf(3003));
  EXPECT_EQ(player.client().get<CampWarSystem>().getHaveMailCount(), 4);
  EXPECT_EQ(letters(), before + 1);
}

}  // namespace
}  // namespace qel
