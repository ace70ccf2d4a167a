// Draws of activities: a trap with one hero, days of another, a divan with chests.
#include "common/Json.h"
#include "protocol/activity.h"
#include "protocol/develop.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/recruit/api.h"
#include "qel/gameplay/recruit/model/HeroBoxActivity.h"
#include "qel/gameplay/recruit/model/LimitHeroUpActivity.h"
#include "qel/gameplay/recruit/model/LimitRecruitActivity.h"
#include "qel/gameplay/recruit/view/HeroBoxActivityMediator.h"
#include "support/Look.h"
#include "support/TestClient.h"

namespace qel {
namespace {

/// Somebody with a full purse, on the first evening of an activity.
struct Caller : TestClient {
  explicit Caller(const char* activity, int invitations = 0)
      : TestClient(newPlayer()
                       .with("player.stages.M01.points.M01P02.isPass", true)
                       .with("player.stages.M02.points.M02P08.isPass", true)
                       .with("player.level", 30)
                       .with([](PlayerData& data) {
                         // 100LL makes the product 64 bits wide, as 8,640,000,000 ms do not fit
                         // into 32.
                         data.set("player.createTime", data.world().serverMillis() - 100LL * 86'400'000);
                       })
                       .withItem("IM_DiamondDraw", invitations)
                       .withItem("IR_Diamond", 20'000)),
        id(activity) {
    // Walks on day by day until the activity is running, for 60 days at most. The short run lets
    // each new day take effect before the list is asked again.
    for (int day = 0; day < 60 && !list().getActivityById(id); ++day) {
      clock().advance(86'400);
      run(0.2);
    }
  }
  const ActivityList& list() { return player().world().get<ActivityList>(); }
  template <class Kind>
  const Kind& activity() {
    // The cast throws std::bad_cast if the id belongs to another kind of activity than the test
    // expects.
    return dynamic_cast<const Kind&>(*list().getActivityById(id));
  }
  Value ask(int operation, Value param) {
    // The operation travels inside param, which is therefore taken by value and completed here.
    param.set("doActivityType", operation);
    return server().request(client().roleId(), protocol::activity::kDoActivity,
                            Value::map({{"activityId", id}, {"param", param}}));
  }
  bool takes(int operation, const Value& param) { return ask(operation, param)["resCode"].integer() == GS_SUCCESS; }
  std::int64_t held(std::string_view thing) { return player().world().get<Bag>().count(thing); }
  std::string id;
};

TEST(CastingDays, DrawWithTheChancesThatTheyShow) {
  TestClient client;
  const Recruit recruit(client.client().world());
  for (const char* pool : {"HeroBox_Once", "HeroUp_Once", "LimitRecruit_Once", "LimitEquip_Once"}) {
    constexpr int kDraws = 10'000;
    // The same counts go into all draws from one pool, so a guarantee can depend on the draws
    // before. Each pool starts with empty ones.
    Value counts = Value::map();
    int heroes = 0;
    for (int i = 0; i < kDraws; ++i)
      heroes += recruit.draw(pool, counts, false)["type"].integer() == static_cast<int>(RewardType::kHero) ? 1 : 0;
    double shown = 0, promised = 0;
    for (const Recruit::Chance& chance : recruit.chances(pool)) shown += chance.kind == "HERO" ? chance.chance : 0;
    // A guarantee that steps in after n draws adds at most one hero in n + 1 draws; after 9 this
    // is 1 / 10. So the share of heroes has to lie between the shown chances and their sum with
    // all guarantees.
    for (const Value& rule : recruit.pool(pool)["Guarantee"].items()) promised += 1 / (rule["after"].number() + 1);
    // In 10,000 draws 0.01 means 100 heroes. For independent draws the standard deviation is at
    // most 50, so chance alone seldom crosses this margin.
    EXPECT_GE(static_cast<double>(heroes) / kDraws, shown - 0.01) << pool;
    EXPECT_LE(static_cast<double>(heroes) / kDraws, shown + promised + 0.01) << pool;
  }
}

TEST(CastingDays, ATrapOpensForNothingThenForInvitationsThenForPrisms) {
  Caller player("HSB_200105", 1);
  const auto& trap = [&]() -> const HeroBoxActivity& { return player.activity<HeroBoxActivity>(); };
  const Value once = Value::map({{"recruitType", 0}});
  const std::int64_t rich = player.held("IR_Diamond"), confetti = player.held("IR_Activity");
  // The first opening is free: the diamonds stay as they are, and the single invitation is left to
  // be the price of the next one.
  const Value found = player.ask(HeroBoxActivity::kOpen, once);
  ASSERT_EQ(found["resCode"].integer(), GS_SUCCESS);
  EXPECT_EQ(found["data"]["rewardsList"].size(), 1U);
  EXPECT_EQ(player.held("IR_Activity"), confetti + 20);
  EXPECT_EQ(player.held("IR_Diamond"), rich);
  EXPECT_EQ(trap().getPrice(0).id, "IM_DiamondDraw");
  // Without invitations one opening costs 150 diamonds. The choice is turned back before anything
  // is paid, so the next opening uses up the invitation.
  EXPECT_TRUE(player.takes(HeroBoxActivity::kChooseCoupons, Value::map({{"ifUseNewCoupon", false}})));
  EXPECT_EQ(trap().getPrice(0).amount, 150);
  EXPECT_TRUE(player.takes(HeroBoxActivity::kChooseCoupons, Value::map({{"ifUseNewCoupon", true}})));
  EXPECT_TRUE(player.takes(HeroBoxActivity::kOpen, once));
  EXPECT_EQ(player.held("IM_DiamondDraw"), 0);
  // Five at once cost 700 diamonds rather than 5 x 150 = 750, and they are the first to be paid
  // with diamonds here.
  EXPECT_EQ(player.ask(HeroBoxActivity::kOpen, Value::map({{"recruitType", 1}}))["data"]["rewardsList"].size(), 5U);
  EXPECT_EQ(player.held("IR_Diamond"), rich - 700);
  EXPECT_FALSE(player.takes(HeroBoxActivity::kOpen, Value::map({{"recruitType", 2}})));
  EXPECT_EQ(player.ask(HeroBoxActivity::kFeed, Value::map())["data"]["flowList"].size(), 20U);

  player.open(kRecruitHeroView).run(2);
  look(player, "trap.png");
  player.tap("panels.btn2").run(2);
  look(player, "trap-reveal.png");
  // The second button opened five boxes, and all of them have to be revealed before the result
  // appears.
  for (int box = 0; box < 5; ++box) player.tap("reveal").run(1);
  EXPECT_EQ(player.viewName(), kHeroBoxActivityResultView.name);
  look(player, "trap-result.png");
  player.tap("main.btn_sure").run(1);
  player.tap("panels.canget").run(1);
  look(player, "trap-heroes.png");
}

TEST(CastingDays, OneHeroComesMoreEasilyAndCallsOpenBoxes) {
  Caller player("Act_HeroUp");
  const Value ten = Value::map({{"drawCardId", "HeroUp_Ten"}});
  EXPECT_FALSE(player.takes(101, Value::map({{"drawCardId", "LimitRecruit_Ten"}}))) << "that is drawn elsewhere";
  // Refused while nothing has been drawn. After the ten draws below, rank 1 is given, and given
  // once.
  EXPECT_FALSE(player.takes(102, Value::map({{"rewardRank", 0}})));
  player.open(kRecruitHeroView, {"Act_HeroUp"}).run(1);
  look(player, "days.png");
  player.tap("HeroUp_.btn_ten").wait(kRecruitHeroDiamondResultView.name);
  EXPECT_EQ(player.activity<LimitHeroUpActivity>().getDrawTimes(), 10);
  EXPECT_TRUE(player.takes(102, Value::map({{"rewardRank", 1}})));
  EXPECT_FALSE(player.takes(102, Value::map({{"rewardRank", 1}})));
  EXPECT_LE(player.activity<LimitHeroUpActivity>().getPromise(), 10);
}

TEST(CastingDays, ScoresEndAtThirtyCallsAndChestsOpenOnce) {
  Caller player("Act_LimitRecruit");
  player.open(kLimitRecruitView, {player.id}).run(2);
  look(player, "divan.png");
  const auto& casting = [&]() -> const LimitRecruitActivity& { return player.activity<LimitRecruitActivity>(); };
  EXPECT_EQ(casting().getCurRank(), -1);
  const Value ten = Value::map({{"drawCardId", "LimitRecruit_Ten"}});
  // Ten draws bring 100 points. The fourth ten are still drawn but add nothing, since the score
  // stops at thirty draws.
  for (const int score : {100, 200, 300, 300}) {
    ASSERT_TRUE(player.takes(LimitRecruitActivity::kDraw, ten));
    EXPECT_EQ(casting().getCurScore(), score);
  }
  EXPECT_EQ(casting().getCurRank(), 1) << "nobody stands above thirty calls";
  EXPECT_TRUE(player.takes(LimitRecruitActivity::kTakeBox, Value::map({{"score", 60}})));
  EXPECT_FALSE(player.takes(LimitRecruitActivity::kTakeBox, Value::map({{"score", 60}})));
  // A chest is named by its exact score: 61 is refused although 300 points have been reached.
  EXPECT_FALSE(player.takes(LimitRecruitActivity::kTakeBox, Value::map({{"score", 61}})));
  player.run(1);
  look(player, "divan-full.png");
  // The mails are emptied first, so the letters searched below come from the end of the activity
  // and not from the draws or chests before it.
  player.player().secret("mails") = Value::list();
  player.clock().advance(8 * 86'400);
  player.run(1);
  EXPECT_FALSE(player.list().getActivityById(player.id));
  const std::string letters = writeJson(player.player().secret("mails"));
  EXPECT_NE(letters.find("Act_LimitRecruit"), std::string::npos) << "chests that were left";
  EXPECT_NE(letters.find("\"rank\":1"), std::string::npos) << "and the place";
}

}  // namespace
}  // namespace qel
