// Recruiting in activities: HeroBoxActivity, LimitHeroUpActivity and LimitRecruitActivity.
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "common/Json.h"
#include "protocol/mailbox.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/recruit/api.h"
#include "qel/gameplay/recruit/model/HeroBoxActivity.h"
#include "qel/gameplay/recruit/model/HeroBoxReveal.h"
#include "qel/gameplay/recruit/model/LimitHeroUpActivity.h"
#include "qel/gameplay/recruit/model/LimitRecruitActivity.h"
#include "qel/gameplay/recruit/view/HeroBoxActivityResultMediator.h"
#include "qel/gameplay/recruit/view/HeroBoxCanGetHeroMediator.h"
#include "qel/gameplay/recruit/view/LimitHeroBoxMediator.h"
#include "qel/gameplay/stage/api.h"
#include "support/ActivityPlayer.h"
#include "support/CheckLayout.h"

namespace qel {
namespace {

// The share of heroes has to lie between the chance that is shown and that chance plus the most
// that the guarantees can add. A margin of 0.01 on both sides leaves room for luck.
TEST(RecruitActivities, DrawWithTheChancesThatTheyShow) {
  TestClient client;
  const Recruit recruit(client.client().world());
  for (const char* pool : {"HeroBox_Once", "HeroUp_Once", "LimitRecruit_Once", "LimitEquip_Once"}) {
    constexpr int kDraws = 10'000;
    // draw changes these counts, and they carry the wait from one draw to the next. With new
    // counts for each draw no guarantee would ever fall due.
    Value counts = Value::map();
    int heroes = 0;
    for (int i = 0; i < kDraws; ++i)
      heroes += recruit.draw(pool, counts, false)["type"].integer() == static_cast<int>(RewardType::kHero) ? 1 : 0;
    double shown = 0, promised = 0;
    for (const Recruit::Chance& chance : recruit.chances(pool)) shown += chance.kind == "HERO" ? chance.chance : 0;
    // A rule that brings a hero after a number of draws without one adds at most one hero in that
    // many draws plus one: with 9 that is 1/10. The sum is an upper bound, because luck may bring
    // the hero before the rule has to.
    for (const Value& rule : recruit.pool(pool)["Guarantee"].items()) promised += 1 / (rule["after"].number() + 1);
    EXPECT_GE(static_cast<double>(heroes) / kDraws, shown - 0.01) << pool;
    EXPECT_LE(static_cast<double>(heroes) / kDraws, shown + promised + 0.01) << pool;
  }
}

/// The best reward of a box comes last, and none is lost or shown twice on the way.
TEST(RecruitActivities, ShowTheBestRewardOfAFullBoxLast) {
  TestClient client;
  World& world = client.client().world();
  const auto box = [](std::vector<std::string> codes) {
    Rewards rewards;
    for (const std::string& code : codes) rewards.push_back({.code = code});
    return rewards;
  };
  const auto codes = [](const Rewards& rewards) {
    std::vector<std::string> found;
    for (const Reward& reward : rewards) found.push_back(reward.code);
    return found;
  };
  using List = std::vector<std::string>;
  const List things = {"IM_Cocoa3", "IM_FH002",     "IM_FAll13", "IM_GoldDraw",
                       "IM_FH007",  "IM_QualityUp", "IM_Cocoa2", "IM_Cocoa1"};
  List shown = codes(rebuildRewards(world, box(things)));
  EXPECT_EQ(shown.front(), "IM_Cocoa3");
  EXPECT_EQ(shown.back(), "IM_FAll13") << "items that raise stars are worth most";
  // With both ends given, is_permutation compares the lengths too, so neither a lost reward nor
  // one that is shown twice gets through.
  EXPECT_TRUE(std::is_permutation(shown.begin(), shown.end(), things.begin(), things.end()));
  List withUniversal = things;
  // IM_FAll13 stays in the box at index 2, so two items that raise stars compete for the last
  // place, and the one for the higher rarity has to win.
  withUniversal[3] = "IM_FAll14";
  EXPECT_EQ(codes(rebuildRewards(world, box(withUniversal))).back(), "IM_FAll14");
  Rewards hero = box(things);
  // The hero already stands last. The order must stay as it is, although IM_FAll13 would go to the
  // end of this box if there were no hero.
  hero.back() = {.type = RewardType::kHero, .code = "H224"};
  EXPECT_EQ(codes(rebuildRewards(world, hero)), codes(hero)) << "before a hero the other rewards keep their order";
  // Two rewards don't make a full box, so the better one may stay in front here.
  const Rewards small = box({"IM_FAll13", "IM_Cocoa3"});
  EXPECT_EQ(codes(rebuildRewards(world, small)), codes(small));

  // The set drops duplicates, so its size is 18 only if all eighteen portraits differ.
  const List portraits = getRandomHeroList(world, "DrawCard_RandomHero_Exhibition", 18);
  EXPECT_EQ(std::set<std::string>(portraits.begin(), portraits.end()).size(), 18U);
}

TEST(RecruitActivities, HaveNoRedPointForPlayersBelowTheirVipLevel) {
  Value settings = testConfig().getRecordById("Activity", "HSB_200105")["ActivityConfig"];
  settings.set("vipCondition", 2);
  const ChangedFields vipOnly("Activity", "HSB_200105", "ActivityConfig", settings);
  // Level 1 is just below the required level 2, and level 2 just reaches it. The red point and the
  // answer to a request must change at the same level, or the game would invite players to boxes
  // that they can't open.
  for (const int level : {1, 2}) {
    ActivityPlayer player("HSB_200105");
    player.player().set("player.vipLevel", level);
    player.run(1);
    EXPECT_EQ(player.activity<HeroBoxActivity>().hasRewardToGet(), level == 2);
    EXPECT_EQ(player.isGranted(HeroBoxActivity::kOpen, Value::map({{"recruitType", 0}})), level == 2);
  }
}

TEST(RecruitActivities, OpenHeroBoxesForFreeThenForCouponsThenForDiamonds) {
  ActivityPlayer player("HSB_200105", 1);
  // This looks the activity up again on each call, so every check below reads its state at that
  // moment.
  const auto& boxes = [&]() -> const HeroBoxActivity& { return player.activity<HeroBoxActivity>(); };
  const Value once = Value::map({{"recruitType", 0}});
  const std::int64_t diamonds = player.held("IR_Diamond"), activityItems = player.held("IR_Activity");
  const Value found = player.ask(HeroBoxActivity::kOpen, once);
  ASSERT_EQ(found["resCode"].integer(), GS_SUCCESS);
  EXPECT_EQ(found["data"]["rewardsList"].size(), 1U);
  // Each opened box also brings activity items. They come with the free one, too, while the
  // diamonds stay untouched.
  EXPECT_EQ(player.held("IR_Activity"), activityItems + 20);
  EXPECT_EQ(player.held("IR_Diamond"), diamonds);
  EXPECT_EQ(boxes().getPrice(0).id, "IM_DiamondDraw");
  // The player still holds a coupon, but with coupons switched off the price is 150 diamonds.
  // Switching them on again makes the next opening take the coupon, which leaves none.
  EXPECT_TRUE(player.isGranted(HeroBoxActivity::kChooseCoupons, Value::map({{"ifUseNewCoupon", false}})));
  EXPECT_EQ(boxes().getPrice(0).amount, 150);
  EXPECT_TRUE(player.isGranted(HeroBoxActivity::kChooseCoupons, Value::map({{"ifUseNewCoupon", true}})));
  EXPECT_TRUE(player.isGranted(HeroBoxActivity::kOpen, once));
  EXPECT_EQ(player.held("IM_DiamondDraw"), 0);
  // Five boxes bring the promise five draws nearer. That holds only while none of them contains
  // the promised hero, because his coming starts the wait anew.
  const int promise = boxes().getPromise();
  EXPECT_EQ(player.ask(HeroBoxActivity::kOpen, Value::map({{"recruitType", 1}}))["data"]["rewardsList"].size(), 5U);
  EXPECT_EQ(boxes().getPromise(), promise - 5);
  // Five boxes at once cost 700 and not 5 × 150 = 750. The difference is taken from the amount at
  // the start, so it also proves that the first two openings cost no diamonds.
  EXPECT_EQ(player.held("IR_Diamond"), diamonds - 700);
  // Type 0 opens one box and type 1 opens five. Another number has to be refused.
  EXPECT_FALSE(player.isGranted(HeroBoxActivity::kOpen, Value::map({{"recruitType", 2}})));
  // The feed has twenty entries although this player has opened only seven boxes: one for free,
  // one for the coupon and five at once.
  EXPECT_EQ(player.ask(HeroBoxActivity::kFeed, Value::map())["data"]["flowList"].size(), 20U);

  player.open(kRecruitHeroView).run(2);
  checkLayout(player, "trap.png");
  // The two pictures show moments of one animation, 0.6 and 4 seconds after the consent. Whoever
  // changes its length has to adjust these waits.
  player.tap("panels.btn2").tap("Yes").run(0.6);
  checkLayout(player, "trap-standby.png");
  player.run(3.4);
  checkLayout(player, "trap-reveal.png");
  // Each tap uncovers one of the five boxes. The result may come only after the fifth.
  for (int box = 0; box < 5; ++box) player.tap("reveal").run(1);
  EXPECT_EQ(player.viewName(), kHeroBoxActivityResultView.name);
  checkLayout(player, "trap-result.png");
  player.tap("main.btn_sure").run(1);
  checkLayout(player, "trap-afterwards.png");
  // The spaces around the number keep a promise of 5 from being found within 15.
  EXPECT_NE(player.text("cues.promise").find(" " + std::to_string(boxes().getPromise()) + " "), std::string::npos);
  player.tap("panels.canget").run(1);
  checkLayout(player, "trap-heroes.png");
}

/// The page of HeroBoxActivity asks the server for news by itself. That must not block the player's taps.
TEST(RecruitActivities, BlockNoTapsWhileTheyAskForNews) {
  ActivityPlayer player("HSB_200105");
  player.open(kRecruitHeroView).run(2);
  // The delay begins only after the page has opened, so it holds up just the later requests. It's
  // long enough that the answer is still on its way when the player taps.
  player.setDelay(90);
  const auto asked = [&player] { return player.sent(protocol::activity::kDoActivity).size(); };
  // The test taps nothing here, so the loop ends with the first request that the page sends by
  // itself. The tap then falls into the wait for the answer.
  for (const std::size_t before = asked(); asked() == before;) player.run(0.1);
  player.tap("panels.canget").run(0.5);
  EXPECT_EQ(player.viewName(), kHeroBoxCangetHeroView.name);
}

/// News may arrive while the view is still moving to its place.
TEST(RecruitActivities, NeverShowNewsAboveTheirPlace) {
  constexpr float kSwing = 20;
  // The delays let the news arrive at different moments of the opening, some early in the movement
  // and some late.
  for (const int delay : {2, 5, 9, 20}) {
    ActivityPlayer player("HSB_200105");
    player.setDelay(delay);
    player.client().open(Route::to(kRecruitHeroView, {}));
    float highest = 0, last = 0;
    for (int frame = 0; frame < 90; ++frame) {
      player.step();
      const Node* news = player.hand().find("news.feed");
      // last takes the newest position, and highest keeps the greatest one so far. After 90 frames
      // last is the place where the news rests. If that is 500, for example, the news must have
      // stayed below 520 all the time.
      if (news) highest = std::max(highest, last = news->worldBounds().top());
    }
    EXPECT_GT(last, 0) << "the news never came";
    EXPECT_LT(highest, last + kSwing) << "after " << delay << " frames";
  }
}

TEST(RecruitActivities, SayHowManyPiecesComeInPlaceOfAnOwnedHero) {
  TestClient player;
  player
      .open(kHeroBoxActivityResultView,
            {{{{.type = RewardType::kItem, .code = "IM_FH224", .amount = 40, .heroId = "H224"}}}})
      .run(1);
  checkLayout(player, "trap-again.png");
  EXPECT_NE(player.text("main.name.text").find("Snippets: 40"), std::string::npos);
}

TEST(RecruitActivities, HideWhoComesUntilTheBoxIsOpen) {
  ActivityPlayer player("HSB_200105");
  // The featured hero is due.
  player.player().secret("draws.HeroBox") = Value::map({{"14", 39}});
  // With 39 draws waited the next box must bring the featured hero, so there is a secret to keep.
  player.open(kRecruitHeroView).run(2);
  const std::string promise = player.text("cues.promise");
  player.tap("panels.btn1");
  // The limit of 300 frames ends the loop if the hero is never revealed. The last check of the
  // test then fails.
  for (int frame = 0; frame < 300 && !player.shows("reveal.found.name.text"); ++frame) {
    player.step();
    // The server has counted the draw long before the box opens. A promise that jumped back to its
    // full number, or news that names the player's hero, would give the result away, even for a
    // single frame.
    EXPECT_EQ(player.text("cues.promise"), promise);
    for (const std::string& text : player.texts()) ASSERT_EQ(text.find("has joined"), std::string::npos) << text;
  }
  EXPECT_NE(player.text("reveal.found.name.text").find("Levro"), std::string::npos);
}

TEST(RecruitActivities, ShowRewardsAlsoWhenTheActivityHasEndedMeanwhile) {
  ActivityPlayer player("HSB_200105");
  player.open(kRecruitHeroView).run(2).tap("panels.btn1").run(1);
  // The box has been paid for and waits on the screen while the activity ends. Its reward must
  // still be shown, though the list no longer knows the activity.
  player.clock().advance(4 * 86'400);
  player.run(12);
  ASSERT_EQ(player.list().getActivityById(player.id), nullptr);
  player.tap("reveal").run(1);
  EXPECT_EQ(player.viewName(), kHeroBoxActivityResultView.name);
  player.tap("main.btn_sure").run(1);
  EXPECT_TRUE(player.shows("HeroDiamond.btn_once")) << "the pools that are always open take the place of the activity";
  EXPECT_TRUE(player.shows("Casting")) << "the title is back, because there are no tabs any more";
}

TEST(RecruitActivities, CountDrawsOfAMoreLikelyHeroForRewardBoxes) {
  ActivityPlayer player("Act_HeroUp");
  const Value ten = Value::map({{"drawCardId", "HeroUp_Ten"}});
  EXPECT_FALSE(player.isGranted(101, Value::map({{"drawCardId", "LimitRecruit_Ten"}})))
      << "this pool belongs to another activity";
  // No draw has been made yet, so not even the first box may be taken.
  EXPECT_FALSE(player.isGranted(102, Value::map({{"rewardRank", 0}})));
  player.open(kRecruitHeroView, {"Act_HeroUp"}).run(1);
  checkLayout(player, "days.png");
  player.tap("HeroUp_.btn_ten").tap("Yes").wait(kRecruitHeroDiamondResultView.name);
  EXPECT_EQ(player.activity<LimitHeroUpActivity>().getDrawTimes(), 10);
  // Ten draws are enough for the second box, which can be taken once. The first box is left for
  // the tap on the screen below.
  EXPECT_TRUE(player.isGranted(102, Value::map({{"rewardRank", 1}})));
  EXPECT_FALSE(player.isGranted(102, Value::map({{"rewardRank", 1}})));
  const auto snippets = [&player] { return player.held("IM_FH016"); };
  // Read only after the second box was taken, so the difference comes from the tapped box alone.
  const std::int64_t before = snippets();
  player.open(kLimitHeroBoxView, {"Act_HeroUp"}).run(1);
  player.hand().tap(player.hand().require("main.boxes").children().front()->worldBounds().center());
  player.wait("getRewardView");
  EXPECT_EQ(snippets(), before + 3) << "from the box for five calls";
}

/// The result offers another draw, so it has to promise what the screen behind it does.
TEST(RecruitActivities, PromiseTheirHeroWithTheResultOfADraw) {
  for (const char* id : {"Act_HeroUp", "Act_LimitRecruit"}) {
    ActivityPlayer player(id);
    // One activity is a page of the view for heroes, and the other has a view of its own. Their
    // promises therefore stand in different places.
    const bool isPoster = player.id == "Act_HeroUp";
    if (isPoster) player.open(kRecruitHeroView, {player.id});
    if (!isPoster) player.open(kLimitRecruitView, {player.id});
    player.run(2).tap("btn_once").tap("Yes").wait(kRecruitHeroDiamondResultView.name).run(6);
    // The draw may bring somebody who introduces himself first.
    if (player.shows("Next")) player.tap("Next").run(3);
    const std::string told = player.text("said.tips");
    player.tap("sure_btn").run(1);
    // Read after the draw, because the draw has changed the count. A text from before it would be
    // out of date.
    const std::string promise = player.text(isPoster ? "HeroUp_.note" : "odds.promise");
    // Every text ends with an empty one, so without this check the next one could pass with no
    // promise on the screen.
    EXPECT_FALSE(promise.empty());
    EXPECT_TRUE(told.ends_with(promise)) << told << " / " << promise;
  }
}

TEST(RecruitActivities, PromiseTheirHeroUntilTheyAreOver) {
  ActivityPlayer player("Act_HeroUp");
  player.open(kRecruitHeroView, {player.id}).run(2);
  // After nine draws without a hero of this rarity the tenth must bring one, so the page has to
  // announce him for the next call.
  player.player().set("player.drawInfo.waited.Diamond", Value::map({{"13", 9}}));
  EXPECT_TRUE(player.run(0.5).shows("Next call: Maviso, or one as rare."));
  player.tap("btn_once").tap("Yes");
  player.wait(kRecruitHeroDiamondResultView.name).wait("Again");
  EXPECT_NE(player.text("said.tips").find("Maviso by call"), std::string::npos);
  // The result stays open while the activity ends. It must then take back both the promise and the
  // button, as there is no pool left to draw from.
  player.clock().advance(8 * 86'400);
  player.run(1);
  EXPECT_EQ(player.text("said.tips").find("Maviso by call"), std::string::npos);
  EXPECT_FALSE(player.shows("Again"));
}

/// The activity's tasks lead into battles, and a battle closes all views.
TEST(RecruitActivities, OpenAgainAfterABattle) {
  ActivityPlayer player("Act_LimitRecruit");
  player.client().switchScene("mainScene");
  player.run(2).open(kLimitRecruitView, {player.id}).run(2);
  // The new scene closes the activity's view and opens the one for stages in its place. When that
  // is dismissed, the activity has to be on top again without a tap.
  player.client().switchScene("mainScene", Route::to(kStageView));
  player.wait("stageView").run(2).client().scene().topView()->dismiss();
  EXPECT_EQ(player.run(3).viewName(), kLimitRecruitView.name);
}

/// In our tables the two activities never run at the same time, but they could.
TEST(RecruitActivities, RemoveOnlyTheTabOfAnEndedActivity) {
  // The changed times let Act_HeroUp run together with the boxes, which gives the view three tabs.
  const ChangedFields days("Activity", "Act_HeroUp", "TimeFactor",
                           Value::map({{"day", 1}, {"days", 7}, {"cycle", 8}, {"week", 0}}));
  ActivityPlayer player("HSB_200105");
  player.open(kRecruitHeroView).run(2);
  EXPECT_TRUE(player.shows("tabs.tab3"));
  while (player.list().getActivityById(player.id)) player.clock().advance(43'200), player.run(1);
  player.run(1);
  // Three tabs less the ended one. The view itself must stay open, because the other two still
  // work.
  EXPECT_EQ(player.client().scene().topView()->view().child("tabs").children().size(), 2U);
}

TEST(RecruitActivities, PromiseNoHeroWhereEquipmentIsDrawn) {
  for (const char* activity : {"Act_LimitRecruit", "Act_LimitEquip"}) {
    ActivityPlayer player(activity);
    player.open(kLimitRecruitView, {player.id}).run(2);
    EXPECT_FALSE(player.text("odds.desc").empty());
    // Both the chance of a hero and the promise belong only to the activity that draws heroes.
    for (const char* words : {"odds.who.words.chance", "odds.promise"})
      EXPECT_EQ(player.shows(words), player.id == "Act_LimitRecruit") << words;
    player.tap("btn_ten").tap("Yes").run(1);
    // Each draw scores 10 points, so ten of them make 100.
    EXPECT_EQ(player.activity<LimitRecruitActivity>().getCurScore(), 100) << "ten draws, as the button says";
  }
}

TEST(RecruitActivities, CountThirtyDrawsAtMostAndOpenEachBoxOnce) {
  ActivityPlayer player("Act_LimitRecruit");
  player.open(kLimitRecruitView, {player.id}).run(2);
  checkLayout(player, "divan.png");
  const auto& activity = [&]() -> const LimitRecruitActivity& { return player.activity<LimitRecruitActivity>(); };
  // Nobody has a rank before the first draw.
  EXPECT_EQ(activity().getCurRank(), -1);
  // In the first hours hardly anybody is on the ranking. Once it is full, the player's own line replaces the last one.
  for (const bool full : {false, true}) {
    // Ann and Ben leave the third line to the player himself. With Cleo the board has three
    // entries, and then his line takes her place.
    Value board =
        parseJson(R"([{"rank": 1, "rid": "1", "nickname": "Ann"}, {"rank": 2, "rid": "2", "nickname": "Ben"}])").value;
    if (full) board.push(parseJson(R"({"rank": 3, "rid": "3", "nickname": "Cleo"})").value);
    player.player().set("player.activities.activityMap." + player.id + ".lb", board);
    player.run(1);
    EXPECT_TRUE(player.shows("Ann") && player.shows("Ben"));
    EXPECT_FALSE(player.shows("Cleo"));
  }
  const Value ten = Value::map({{"drawCardId", "LimitRecruit_Ten"}});
  // The fourth ten is granted like the others, but the score stays at 300, which is 30 draws at 10
  // points.
  for (const int score : {100, 200, 300, 300}) {
    ASSERT_TRUE(player.isGranted(LimitRecruitActivity::kDraw, ten));
    EXPECT_EQ(activity().getCurScore(), score);
  }
  EXPECT_EQ(activity().getCurRank(), 1) << "nobody can score more than thirty draws";
  const Value& board = player.player().at("player.activities.activityMap." + player.id + ".lb");
  EXPECT_EQ(board.at(0)["rid"].text(), player.client().roleId()) << "others see it, too";
  EXPECT_TRUE(player.isGranted(LimitRecruitActivity::kTakeBox, Value::map({{"score", 60}})));
  EXPECT_FALSE(player.isGranted(LimitRecruitActivity::kTakeBox, Value::map({{"score", 60}})));
  // The score of 300 would be enough for 61, so the refusal shows that there is no such box.
  EXPECT_FALSE(player.isGranted(LimitRecruitActivity::kTakeBox, Value::map({{"score", 61}})));
  player.run(1);
  checkLayout(player, "divan-full.png");
  const Value job = Value::map({{"taskId", "Act_LimitRecruit_Task1"}});
  EXPECT_FALSE(player.isGranted(LimitRecruitActivity::kClaimTask, job));
  // The clock stops on the second and on the third day, so the player is there on each of the
  // three days that the task asks for.
  for (int day = 2; day <= 3; ++day) player.clock().advance(86'400), player.run(12);
  EXPECT_TRUE(player.isGranted(LimitRecruitActivity::kClaimTask, job)) << "the task asks for three days";
  // The prize has to be looked up while the activity still runs, because the list gives no
  // activity after its end.
  const Rewards prize =
      player.player().world().get<RewardSystem>().getContent(activity().getRewardList().at(1).rewardId);
  // Empties the mailbox, so that only letters sent at the end of the activity are found below.
  player.player().secret("mails") = Value::list();
  player.clock().advance(8 * 86'400);
  player.run(1);
  EXPECT_FALSE(player.list().getActivityById(player.id));
  const std::string letters = writeJson(player.player().secret("mails"));
  EXPECT_NE(letters.find("Act_LimitRecruit"), std::string::npos) << "rewards of boxes that were not opened";
  EXPECT_NE(letters.find("\"rank\":1"), std::string::npos) << "and the prize for the rank";
  Rewards sent;
  // The search above reads the stored letters. This asks the server for the mails as the player
  // gets them, with their rewards.
  const Value mails = player.request(protocol::mailbox::kAllMails, Value::map())["data"]["mails"];
  for (const Value& mail : mails.items())
    if (mail["mail"].view() == "Mail_Activity_Rank") sent = readFields<Rewards>(mail["rewards"]);
  EXPECT_EQ(writeFields(sent), writeFields(prize)) << "the prize for the first rank";
}

}  // namespace
}  // namespace qel
