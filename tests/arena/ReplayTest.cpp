// Fights that are over can be watched again, in every contest alike.
#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <utility>

#include "protocol/club.h"
#include "qel/gameplay/arena/api.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/club/ClubArenaSystem.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

// A player far enough for all three contests, with twelve raised heroes and the diamonds from
// which the derby's extra try is paid.
NewPlayer grown(const char* name) {
  NewPlayer player;
  player.with(wonAll()).with("player.level", 54).with("player.nickname", name).with("player.bag.IR_Diamond.count", 500);
  for (const char* id :
       {"H002", "H014", "H009", "H011", "H015", "H026", "H019", "H016", "H007", "H008", "H012", "H035"})
    player.with(std::string("player.develop.heroes.") + id, Value::map({{"level", 54}, {"star", 4}, {"quality", 44}}));
  return player;
}

/// Joins a club and comes on a day on which it fights. All tries are used up, so that one is bought.
void fightInDerby(TestClient& ann) {
  ann.clock().advance(60 * 86400);
  ann.run(2).open(kClubView).run(2).tap("btn_quick").run(4);
  auto& derby = ann.client().get<ClubArenaSystem>();
  // Goes on day by day until the club takes part and the derby isn't resting, nine days at most.
  // The client learns of the new day only by asking, hence the request in each turn.
  for (int day = 0; day < 9 && (!derby.getClubArena().takesPart || derby.isResting()); ++day) {
    ann.clock().advance(86400);
    derby.requestGetMainInfo();
    ann.run(2);
  }
  ann.player().set("player.playerClubArena.challengeTimes", 0);
  ann.open("ClubArenaView").run(2).tap("btn_fight").run(1).tap("Fight").run(1);
  // Counts anew at each call, so the same lambda serves before and after the purchase.
  const auto prisms = [&] { return ann.player().world().get<Bag>().count("IR_Diamond"); };
  const std::int64_t before = prisms();
  ann.tap("buttons.okbtn").tap("Yes").run(1);
  EXPECT_EQ(prisms(), before - 20);
  EXPECT_EQ(ann.sent(protocol::club::kArenaFight).size(), 1u) << "the fight that the try was bought for";
}

// The door is kept as a bare pointer and read later, when the contest is played, so pass a literal
// or something that lives as long.
std::function<void(TestClient&)> fightBehind(const char* door) {
  return [door](TestClient& ann) {
    ann.open(kArenaEntranceView).run(1).tap(std::string("main.scrollview.") + door).run(2);
    ann.tap("edges.bottom.fight.btn_fight").run(1);
  };
}

void seeToTheEnd(TestClient& client) {
  client.wait("battlePlayer").run(11).tap("Skip");
  // The number of turns is limited, so a fight that never closes ends in a failed check later
  // instead of hanging the test.
  for (int i = 0; i < 20 && client.viewName() == "battlePlayer"; ++i) client.run(1);
  client.run(3);
}

TEST(Replays, EachContestShowsItsFightsAgainToThePlayerAndToOthers) {
  const std::pair<const char*, std::function<void(TestClient&)>> contests[] = {
      {"Arena", fightBehind("arena")}, {"World Stage", fightBehind("crossArena")}, {"Derby", fightInDerby}};
  for (const auto& [name, fight] : contests) {
    SCOPED_TRACE(name);
    TestClient ann{grown("Ann")};
    fight(ann);
    seeToTheEnd(ann);
    // The fight is seen three times by Ann: live, again from the result, and from the list of
    // reports.
    ann.tap("edges.btn_again");
    seeToTheEnd(ann);
    ann.tap("edges.btn_back").run(3).tap("btn_report").run(1).tap("btn_watch").wait("Ann – ");
    seeToTheEnd(ann);
    // Contests differ in where the replay leads back to; the reports are opened again only if the
    // button to share isn't in sight.
    if (!ann.shows("btn_share")) ann.tap("btn_report").run(1);
    ann.tap("btn_share").run(1).tap("Show everybody").run(1);

    // Bob has an account of his own but shares Ann's server, which is how her message reaches his
    // chat.
    TestClient bob{grown("Bob"), {.account = "bob", .sharesServerOf = &ann}};
    bob.open(kChatMainView).run(1).tap("You should have seen this fight.").run(1).tap("main.btn_replay");
    seeToTheEnd(bob);
    EXPECT_EQ(bob.viewName(), kChatMainView.name);
  }
}

}  // namespace
}  // namespace qel
