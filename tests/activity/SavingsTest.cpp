// Activities that save gold while the player spends stamina, and the rewards for payments on each day.
#include <gtest/gtest.h>

#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/Service.h"
#include "qel/gameplay/activity/model/MoneyBoxActivity.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/home/api.h"
#include "server/core/Goods.h"
#include "support/ActivityPlayer.h"
#include "support/CheckLayout.h"

namespace qel {
namespace {

// The spender sends this opcode and the test's server handler listens to it, so both have to use
// the same number, and the handler must be registered before spend is called.
constexpr int kSpendPower = 59999;
/// Spends stamina, which fills the savings.
struct StaminaSpender : Service {
  using Service::Service;
  void spend() {
    send(kSpendPower, Value::map(), [](const Value&) {});
  }
};

TEST(Savings, AreAnnouncedAtHomeAndTakenOnce) {
  ActivityPlayer player("SpringDeposit", 0, {.server = [](Server& server) {
                          // The bag is refilled to 200 before the 120 is paid, so every call can
                          // be covered, also the second one several days later.
                          server.handle(kSpendPower, [](Request request) -> Answer {
                            request.player.set("player.bag.IR_Power.count", 200);
                            spend(request.player, {{std::string(CurrencyIdKind::kPower), 120}});
                            return {};
                          });
                        }});
  // Looks the nodes up anew on each call, because the home screen is opened again between the
  // checks. An entrance without a button of its own is announced on the button that collects the
  // rest.
  const auto bubble = [&player] {
    Node& home = player.client().scene().topView()->view();
    Node* entrance = home.find("left.SpringDeposit");
    return (entrance ? entrance : home.find("left.left_more"))->child("bubble").visible();
  };
  player.open(kHomeView).run(3);
  EXPECT_FALSE(bubble()) << "after the login nothing is announced";
  player.client().get<StaminaSpender>().spend();
  player.run(1).open(kHomeView).run(3);
  EXPECT_TRUE(bubble());
  checkLayout(player, "home-tin.png");
  // Nothing is tapped here. The bubble has to go by time alone within these eleven seconds.
  player.run(11);
  EXPECT_FALSE(bubble());

  EXPECT_FALSE(player.isGranted(101, Value::map())) << "today's gold can't be taken yet";
  player.open("MoneyBoxView").run(2);
  checkLayout(player, "tin.png");
  player.clock().advance(86'400);
  player.run(1);
  const Value taken = player.ask(101, Value::map())["data"];
  // The 120 stamina spent on the day before became 12,000 gold, which is 100 for each point.
  EXPECT_EQ(taken["reward"].at(0)["amount"].integer(), 12'000);
  EXPECT_EQ(taken["extraReward"].size(), 0U) << "only a full tin has an extra reward";
  EXPECT_FALSE(player.isGranted(101, Value::map()));

  // Counted from the start, the second payment falls on day 5 and its gold can be taken on day 6,
  // the last day of the activity.
  player.clock().advance(4 * 86'400);
  player.run(1).client().get<StaminaSpender>().spend();
  player.run(1).clock().advance(86'400);
  player.run(2);
  EXPECT_FALSE(player.shows("Altogether")) << "the last gold is still to be taken";
  player.tap("Claim").run(0.5);
  checkLayout(player, "tin-last.png");
  EXPECT_TRUE(player.shows("Altogether"));
  for (const char* later : {"Come tomorrow", "yours tomorrow"})
    EXPECT_FALSE(player.shows(later)) << "the activity ends tomorrow";
}

TEST(DailyRecharge, SaysWhenARewardPaidInAdvanceComes) {
  ActivityPlayer player("Act_Turns");
  player.open("DailyRechargeActivityNewView", Value::map({{"activityId", player.id}})).run(1);
  checkLayout(player, "parcels.png");
  EXPECT_TRUE(player.shows("Fletta Delivers"));
  // The payment is made on the first day, when turn 2 has not come yet, so its reward is only
  // promised.
  player.player().did({DeedKind::kPay, 12, {}});
  player.run(1).tap("Turn 2").run(1);
  EXPECT_TRUE(player.shows("Paid. It comes on its day."));
  // Closes what turn 2 opened, so that the next text can only come from turn 1.
  player.client().scene().popups().closeAllPopups();
  player.clock().advance(86'400);
  player.run(2).tap("Turn 1").run(1);
  EXPECT_TRUE(player.shows("Paid. It comes by letter."));
}

}  // namespace
}  // namespace qel
