/*
 * Checks the rules of recruiting by direct calls to Recruit, and the screens by taps of a
 * TestClient that show what is sent, paid and displayed. Many tests build their player with
 * playerWhoCanRecruit or with hasAllRareHeroesBut, which extends it. The counts that go into draw
 * are keyed by rarity, written as text, and say how many draws have passed without such a hero.
 * draw changes the counts it is given, so a test either carries them along to let promises fall
 * due or sets them just below the limit to force one.
 */
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "protocol/mailbox.h"
#include "qel/gameplay/bag/api.h"
#include "qel/gameplay/common/BarMarks.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/recruit/Recruit.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/recruit/api.h"
#include "qel/gameplay/recruit/controller/DrawnCard.h"
#include "qel/gameplay/recruit/controller/RecruitDraws.h"
#include "server/features/develop/Draws.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

using namespace protocol::develop;

/// A player for whom recruiting is open.
NewPlayer playerWhoCanRecruit() { return newPlayer().with(wonUpTo("M01P02")); }

TEST(Recruiting, DrawsWithTheChancesItShows) {
  TestClient client;
  World& world = client.client().world();
  const Recruit recruit(world);
  constexpr int kDraws = 4000;
  // Keyed by rarity for cards that have one, and by the reward's code for the others, just as the
  // pool lists its chances.
  std::map<std::string, int> came;
  Value counts = Value::map();
  for (int i = 0; i < kDraws; ++i) {
    const Value drawn = recruit.draw("HeroGoldOnce", counts, false);
    const DrawnCard card = DrawnCard::of(world, readFields<Reward>(drawn));
    ++came[card.rarity > 0 ? std::to_string(card.rarity) : drawn["code"].text()];
  }
  double sum = 0;
  for (const Recruit::Chance& chance : recruit.chances("HeroGoldOnce")) {
    // A result that never came is created here with 0, so it fails against its chance instead of
    // being passed over.
    const int times = came[chance.rarity > 0 ? std::to_string(chance.rarity) : chance.code];
    // At a chance of one half, 4000 draws have a standard deviation of about 0.008, so 0.03 is
    // nearly four of them.
    EXPECT_NEAR(static_cast<double>(times) / kDraws, chance.chance, 0.03) << chance.kind << chance.rarity;
    sum += chance.chance;
  }
  // If an entry were left out of the list, the single checks above wouldn't notice it, but the sum
  // would fall short of 1.
  EXPECT_NEAR(sum, 1, 1e-9);
}

/// The card of a rare result trembles before it is turned over.
TEST(Recruiting, TreatsRareHeroesAndManyPiecesOfTheRarestAsRare) {
  TestClient client;
  const auto isAnnounced = [&client](Reward came) { return DrawnCard::of(client.client().world(), came).isRare(); };
  // Each row holds a hero, whether he is announced himself, and whether twenty of his pieces are.
  // The three have rising rarities: the first is never announced, the second only in person, the
  // third both ways.
  for (const auto& [hero, alone, many] :
       {std::tuple{"H008", false, false}, {"H016", true, false}, {"H028", true, true}}) {
    EXPECT_EQ(isAnnounced({.type = RewardType::kHero, .code = hero}), alone) << hero;
    // The item with a hero's pieces is named after him: H028 gives IM_FH028.
    const std::string piece = "IM_F" + std::string(hero);
    EXPECT_EQ(isAnnounced({.type = RewardType::kItem, .code = piece, .amount = 20}), many) << hero;
    // Twenty pieces are the least that count as many, so 19 are not announced even for the rarest
    // hero.
    EXPECT_FALSE(isAnnounced({.type = RewardType::kItem, .code = piece, .amount = 19})) << hero;
  }
}

TEST(Recruiting, CountsDownToThePromisedHero) {
  TestClient client{playerWhoCanRecruit().withItem("IR_Diamond", 100'000)};
  const Recruit recruit(client.player().world());
  // Asks anew each time, because every draw changes the answer.
  const auto promised = [&] { return recruit.nextGuarantee("HeroDiamondOnce").draws; };
  int left = promised();
  EXPECT_EQ(left, 3);
  for (int call = 0; call < 40; ++call) {
    // This has to be read before the request. The draw may bring the last missing hero, and then
    // the answer would already describe the next promise.
    const bool hasAll = recruit.nextGuarantee("HeroDiamondOnce").onlyPieces;
    client.server().request(client.client().roleId(), kRecruit, Value::map({{"poolId", "HeroDiamondOnce"}}));
    const DrawnCard card = DrawnCard::of(client.player().world(), recruit.lastDraw().rewards.front());
    // Pieces keep the promise only if it was for pieces. A player who still lacks a hero must get
    // the hero himself.
    const bool came = card.rarity >= 12 && (card.kind == DrawnCard::Kind::Hero || (hasAll && card.showsHero()));
    // With one draw left the hero has to come now. Before that he may come by luck, but needn't.
    EXPECT_TRUE(came || left > 1) << "call " << call;
    // It may be nearer, if a hero of a higher rarity is due first.
    EXPECT_LE(promised(), came ? 3 : left - 1) << "call " << call;
    left = promised();
  }
}

/// A player who has all rare heroes except these.
NewPlayer hasAllRareHeroesBut(const std::set<std::string>& missing) {
  // missing is captured as a copy, because the returned NewPlayer outlives the argument.
  return playerWhoCanRecruit().with([missing](PlayerData& player) {
    for (const HeroBaseRow& hero : player.world().config().rows<HeroBaseRow>())
      if (hero.rarity >= 12 && !missing.contains(hero.id)) player.set(heroPath(hero.id), Value::map({{"level", 1}}));
  });
}

/// Where heroes of two rarities are due with the same draw, the promise names the one who comes.
TEST(Recruiting, BringsWhomEachPoolPromisesNext) {
  // The players lack many rare heroes, just one, or none. So the promises are for heroes of open
  // choice, for a single one, or for pieces.
  for (const NewPlayer& player : {playerWhoCanRecruit(), hasAllRareHeroesBut({"H008"}), hasAllRareHeroesBut({})})
    for (const char* pool : {"HeroDiamondOnce", "HeroUp_Once", "LimitRecruit_Once", "HeroBox_Once"}) {
      TestClient client{player};
      World& world = client.player().world();
      for (int call = 0; call < 300; ++call) {
        // The promise is read before the draw that has to keep it, since the draw itself changes
        // the counts.
        const Recruit::NextGuarantee promised = Recruit(world).nextGuarantee(pool);
        const Value came = develop::drawFrom(client.player(), pool);
        // Only a promise for the very next draw can be checked against its result.
        if (promised.draws > 1 || call == 0) continue;
        const DrawnCard card = DrawnCard::of(world, readFields<Reward>(came.at(0)));
        // showsHero also accepts pieces of a hero, which is what players get who own everybody.
        ASSERT_TRUE(card.showsHero()) << pool << " call " << call;
        ASSERT_EQ(card.rarity, promised.rarity) << pool << " call " << call;
        // A pool that promises no certain hero leaves the name empty. Then only the rarity is
        // binding.
        if (!promised.hero.empty()) ASSERT_EQ(card.heroId, promised.hero) << pool << " call " << call;
      }
    }
}

/// The client gets the counts from its server, which may send any number.
TEST(Recruiting, PromisesSomethingForEachCountOfDraws) {
  TestClient client{playerWhoCanRecruit()};
  // Takes a double, so that the test can set counts far beyond the range of an int.
  const auto draws = [&client](double waited) {
    client.player().set("player.drawInfo.waited.Diamond", Value::map({{"12", waited}}));
    return Recruit(client.player().world()).nextGuarantee("HeroDiamondOnce").draws;
  };
  // The promise is kept with the third draw at the latest, so after one there are two left.
  EXPECT_EQ(draws(1), 2);
  // More draws than the limit give 1, the next draw, and not 3 - 9 = -6.
  EXPECT_EQ(draws(9), 1);
  // A plain conversion of this number to int would overflow.
  EXPECT_EQ(draws(1e15), 1);
  // The negative count moves the SR hero out of reach. The nearest promise is then the one for
  // rarity 13, which has waited for no draws and is due with the tenth.
  EXPECT_EQ(draws(-1e15), 10) << "the SSR hero comes first";
}

/// The next draws must bring the missing hero, and also a hero of higher rarity. The player owns all of those, so he
/// gets pieces.
TEST(Recruiting, KeepsThePromisesForTwoRaritiesAtOnce) {
  TestClient client{hasAllRareHeroesBut({"H008"})};
  World& world = client.player().world();
  for (int time = 0; time < 200; ++time) {
    // Seven draws waited leave three until the tenth, and the missing count for rarity 12 also
    // leaves three. Both promises fall on the third draw, so one of them has to be kept earlier.
    Value counts = Value::map({{"13", 7}});
    bool last = false, rarer = false;
    for (int call = 0; call < 3; ++call) {
      const Value drawn = Recruit(world).draw("HeroDiamondOnce", counts, false);
      // draw names the hero also when the player owns him, so an owned hero still has the type of
      // a hero here.
      if (drawn["type"].integer() != static_cast<int>(RewardType::kHero)) continue;
      last |= drawn["code"].view() == "H008";
      rarer |= world.config().row<HeroBaseRow>(drawn["code"].text()).rarity >= 13;
    }
    // The order of the two doesn't matter, but after three draws neither may be outstanding. Luck
    // can hide a mistake in one round, hence the 200 rounds.
    ASSERT_TRUE(last && rarer);
  }
}

/// After draws from other pools, several heroes may be due at once. The one whom the pool promises comes first.
TEST(Recruiting, BringsANamedHeroBeforeALessRareNewOne) {
  TestClient client{hasAllRareHeroesBut({"H008"})};
  const Recruit recruit(client.player().world());
  // Each row holds the pool, the hero it names, his rarity and the draws waited for it. Both waits
  // are one draw short of their limit.
  for (const auto& [pool, named, rarity, waited] :
       {std::tuple{"HeroUp_Once", "H016", "13", 9}, {"LimitRecruit_Once", "H028", "14", 59}}) {
    // Two draws waited for rarity 12 make H008 due with the next draw, too. The player lacks him
    // but owns the named hero, so a choice that prefers new heroes would take H008 first.
    Value counts = Value::map({{rarity, waited}, {"12", 2}});
    EXPECT_EQ(recruit.draw(pool, counts, false)["code"].view(), named);
    // The second promise isn't lost by waiting. It's kept with the very next draw.
    EXPECT_EQ(recruit.draw(pool, counts, false)["code"].view(), "H008") << pool;
  }
}

/// Each third draw brings a new hero.
TEST(Recruiting, BringsDifferentHeroesWithTenDrawsAtOnce) {
  const std::set<std::string> missing{"H008", "H026", "H046"};
  for (int time = 0; time < 10; ++time) {
    // 1350 diamonds pay for exactly one call of ten.
    TestClient client{hasAllRareHeroesBut(missing).withItem("IR_Diamond", 1350).with(wonUpTo("M01P08"))};
    client.server().request(client.client().roleId(), kRecruit, Value::map({{"poolId", "HeroDiamondTen"}}));
    // The third, sixth and ninth draw bring one missing hero each. This works only if a draw knows
    // who came earlier in the same ten, or the same hero could come twice.
    for (const std::string& id : missing) EXPECT_TRUE(client.player().world().get<HeroList>().hasHero(id)) << id;
  }
}

/// Some activities promise a certain hero. They keep that also for players who have him already.
TEST(Recruiting, BringsThePromisedHeroAlsoWhenThePlayerOwnsHim) {
  // H007 is the only rare hero the player lacks, and H016 is owned. A pool that looked for missing
  // heroes before its own promise could bring the wrong one.
  TestClient client{hasAllRareHeroesBut({"H007"})};
  Value counts = Value::map({{"13", 9}});
  EXPECT_EQ(Recruit(client.player().world()).draw("HeroUp_Once", counts, false)["code"].view(), "H016");
  // The hero's coming starts the wait for his rarity anew, also when he was owned before.
  EXPECT_EQ(counts["13"].integer(), 0);
}

/// Whoever owns all heroes of a rarity gets pieces. The promised ones are for a hero who still needs them.
TEST(Recruiting, PromisesNoPiecesOfAHeroWithAllStarsWhileOthersLackSome) {
  NewPlayer player = hasAllRareHeroesBut({});
  // Seven stars are all a hero can get. With these two complete, H224 is the only one of the
  // rarest who still needs pieces.
  for (const char* complete : {"H024", "H028"}) player.with(heroPath(complete, "star"), 7);
  TestClient client{player};
  const auto promised = [&] {
    std::set<std::string> heroes;
    for (int time = 0; time < 50; ++time) {
      // Made anew in each round, because the draw starts the wait again and the next one would no
      // longer be forced.
      Value counts = Value::map({{"14", 59}});
      heroes.insert(Recruit(client.player().world()).draw("HeroDiamondOnce", counts, false)["code"].text());
    }
    return heroes;
  };
  EXPECT_EQ(promised(), (std::set<std::string>{"H224"}));
  client.player().set(heroPath("H224", "star"), 7);
  // When nobody needs pieces any more, all three may come again. With equal chances, fifty draws
  // miss one of them in about one of 200 million runs.
  EXPECT_EQ(promised().size(), 3u);
}

TEST(Recruiting, PromisesPiecesToPlayersWhoOwnAllRareHeroes) {
  const auto promises = [](const char* promise, const std::set<std::string>& missing) {
    TestClient client{hasAllRareHeroesBut(missing)};
    client.open(kRecruitHeroView).run(1);
    EXPECT_TRUE(client.shows(promise)) << testing::PrintToString(client.texts());
  };
  // One missing hero is enough to promise a hero. Only when no rare hero is missing does the text
  // speak of snippets.
  promises("A rare hero (SR) within 3 calls.", {"H008"});
  promises("Snippets of a rare hero (SR) within 3 calls.", {});
  TestClient client{playerWhoCanRecruit().with(heroPath("H008"), Value::map({{"level", 1}}))};
  // The player owns H008, so the name stands for his pieces. H016 isn't owned and is promised by
  // his bare name.
  EXPECT_EQ(client.client().get<RecruitDraws>().promisedName("H008"), "Snippets of Wexlo");
  EXPECT_EQ(client.client().get<RecruitDraws>().promisedName("H016"), "Maviso");
}

/// A hero who joins after stage 1-6 can't be drawn for diamonds before that.
TEST(Recruiting, DrawsNoHeroWhomTheStoryStillBrings) {
  const auto meets = [](const NewPlayer& player) {
    TestClient client{player};
    const Recruit recruit(client.player().world());
    Value counts = Value::map();
    bool came = false;
    for (int i = 0; i < 3000; ++i)
      came = came || recruit.draw("HeroDiamondOnce", counts, false)["code"].view() == "H015";
    return came;
  };
  EXPECT_FALSE(meets(playerWhoCanRecruit()));
  // This half shows that the pool does contain him. Without it the first check would also pass if
  // he could never be drawn.
  EXPECT_TRUE(meets(playerWhoCanRecruit().with(wonUpTo("M01P06"))));
}

TEST(Recruiting, FillsTheBarEvenlyBetweenTwoBoxes) {
  // Each mark pairs a number of draws with the place of its box on the bar in percent.
  const std::vector<BarMark> boxes = {{10, 8}, {30, 28}, {60, 49}, {100, 71}, {150, 93}};
  for (const auto& [draws, percent] :
       {std::pair{0, 0.0}, {5, 4.0}, {10, 8.0}, {20, 18.0}, {125, 82.0}, {149, 92.56}, {150, 100.0}, {999, 100.0}})
    EXPECT_NEAR(barPercent(draws, boxes), percent, 0.001) << draws;
}

TEST(Recruiting, TakesCouponsFirstAndDiamondsForTheRest) {
  const auto price = [](int coupons) {
    TestClient client{newPlayer().withItem("IM_DiamondDraw", coupons)};
    return Recruit(client.client().world()).price("HeroDiamondTen").costs;
  };
  EXPECT_EQ(price(0), (Amounts{{"IR_Diamond", 1350}}));
  // Three coupons pay for three of the ten draws. The other seven cost 7/10 of 1350, which is 945.
  EXPECT_EQ(price(3), (Amounts{{"IM_DiamondDraw", 3}, {"IR_Diamond", 945}}));
  // No more coupons are taken than there are draws, so two of the twelve are left over.
  EXPECT_EQ(price(12), (Amounts{{"IM_DiamondDraw", 10}}));

  // The same mixed price is now paid through the screen: all three coupons go, and 1000 - 945 = 55
  // diamonds remain.
  TestClient client{playerWhoCanRecruit().withItem("IM_DiamondDraw", 3).withItem("IR_Diamond", 1000)};
  client.open(kRecruitHeroView).tap("HeroDiamond.btn_ten").wait("alertView").run(1).tap("Yes");
  client.wait(kRecruitHeroDiamondResultView.name);
  EXPECT_EQ(client.player().at("player.bag.IM_DiamondDraw.count").integer(), 0);
  EXPECT_EQ(client.player().at("player.bag.IR_Diamond.count").integer(), 55);
}

TEST(Recruiting, CountsNoDrawsPaidWithCouponsAgainstTheLimitForGold) {
  TestClient client{playerWhoCanRecruit().withItem("IM_GoldDraw", 50).withItem("IR_Gold", 600000)};
  const auto call = [&client] {
    const Value asked = Value::map({{"poolId", "HeroGoldTen"}});
    return client.server().request(client.client().roleId(), kRecruit, asked)["resCode"].integer();
  };
  // The 50 coupons pay for the first five calls and gold for the next five. If calls with coupons
  // counted, the limit would already stop one of these ten.
  for (int tens = 0; tens < 5 + 5; ++tens) EXPECT_EQ(call(), GS_SUCCESS) << tens;
  // Five calls at 100'000 gold leave 100'000, enough for another. So it's the limit that refuses
  // this one and not the lack of gold.
  EXPECT_EQ(call(), kNoTimesLeft);
}

TEST(Recruiting, SavesCouponsWhenThePlayerWants) {
  TestClient client{playerWhoCanRecruit().withItem("IM_DiamondDraw", 12).withItem("IR_Diamond", 1350)};
  // The tap on "coupons" switches their use off. The twelve coupons would cover the whole call,
  // yet the diamonds have to pay for it, and they are just enough.
  client.open(kRecruitHeroView).tap("coupons").run(1).tap("HeroDiamond.btn_ten").tap("Yes");
  client.wait(kRecruitHeroDiamondResultView.name);
  EXPECT_EQ(client.player().at("player.bag.IM_DiamondDraw.count").integer(), 12);
  EXPECT_EQ(client.player().at("player.bag.IR_Diamond.count").integer(), 0);
}

TEST(Recruiting, ShowsEachDrawAndTakesItsPriceOnce) {
  TestClient client{playerWhoCanRecruit().withItem("IR_Diamond", 500)};
  // The first draw is free. It goes out as a request of its own kind and without a question.
  client.open(kRecruitHeroView).tap("HeroDiamond.btn_once").wait("recruitShowHeroView");
  ASSERT_EQ(client.sent(kFreeRecruit).size(), 1u);
  client.run(1).tap("btn_ok").wait("sure_btn").run(1);
  client.tap("sure_btn").wait("recruitHeroView").run(1);
  // The two ways to a paid draw: the button of the pool and the one on the result, which repeats
  // the draw.
  for (const char* pays : {"HeroDiamond.btn_once", "rebuy_btn"}) {
    const std::size_t before = client.sent(kRecruit).size();
    client.tap(pays).run(2);
    EXPECT_EQ(client.sent(kRecruit).size(), before) << "the game asks first whether to pay";
    client.tap("Yes").run(3);
    // With this seed another new hero comes.
    if (client.viewName() == "recruitShowHeroView") client.tap("btn_ok");
    client.wait("rebuy_btn").run(1);
    // One consent sends exactly one request, even though the cards are tapped afterwards.
    EXPECT_EQ(client.sent(kRecruit).size(), before + 1);
  }
  // One free draw and two paid ones.
  EXPECT_EQ(client.player().at("player.drawInfo.last.serial").integer(), 3);
  client.run(1).tap("sure_btn").wait("recruitHeroView").run(2);
  EXPECT_EQ(client.viewName(), "recruitHeroView") << "a draw that was shown isn't shown again";
}

TEST(Recruiting, OffersAFreeDrawAsSoonAsItsTimeHasCome) {
  TestClient client{playerWhoCanRecruit().with([](PlayerData& player) {
    World& world = player.world();
    const Value& wait = world.config().getDataByNameIdAndKey("Reset", "DrawCard_DiamondFree1", "ResetSystem")["cd"];
    // The last free draw is set back by the whole wait less 20 seconds, so 20 seconds remain. The
    // wait is in seconds and the clock in milliseconds, hence the factor of 1000.
    player.set("player.drawInfo.pools.HeroDiamondOnce.freeTime", world.serverMillis() - (wait.integer() - 20) * 1000);
  })};
  client.open(kRecruitHeroView).run(1);
  EXPECT_EQ(client.text("HeroDiamond.btn_once.what"), "Call one");
  // One second more than is missing. The screen stays open, so the button has to change by itself.
  client.run(21);
  EXPECT_EQ(client.text("HeroDiamond.btn_once.what"), "Free call");
}

TEST(Recruiting, AsksBeforeADrawThatCostsDiamonds) {
  TestClient client{playerWhoCanRecruit().withItem("IM_DiamondDraw", 2).withItem("IR_Diamond", 500)};
  client.open(kRecruitHeroView).run(1);
  const auto left = [&client] { return client.player().at("player.bag.IM_DiamondDraw.count").integer(); };
  // The first recruit is free.
  for (const int expected : {2, 1, 0}) {
    // The free draw starts from the pool's button and leaves both coupons. The two repeats take
    // one coupon each without a question.
    client.tap(expected == 2 ? "HeroDiamond.btn_once" : "rebuy_btn").run(1);
    EXPECT_EQ(left(), expected);
    // Taps new heroes away until the result offers its buttons. The limit of 400 rounds ends the
    // loop if they never come.
    for (int taps = 0; taps < 400 && !client.shows("sure_btn"); ++taps) {
      if (client.viewName() == "recruitShowHeroView" && client.shows("btn_ok")) client.tap("btn_ok");
      client.run(0.1);
    }
    client.run(3);
  }
  client.tap("rebuy_btn").run(0.5);
  EXPECT_TRUE(client.shows("Really 150 Prisms?")) << "the coupons are used up";
}

/// The game doesn't ask before coupons or a little gold are paid. So when the next draw costs more, the button moves
/// away from under the finger.
TEST(Recruiting, MovesTheButtonAwayBeforeADrawCostsMore) {
  // A draw costs 10'000 gold, so this pays for two and leaves 4'000.
  TestClient client{playerWhoCanRecruit().withItem("IM_GoldDraw", 2).withItem("IR_Gold", 24'000)};
  const auto held = [&](const char* id) { return client.player().world().get<Bag>().count(id); };
  const auto closeButtonX = [&] { return client.hand().require("sure_btn").worldBounds().center().x; };
  client.open(kRecruitHeroView).run(1);
  float place = 0;
  // In the first round the draw is free, and the repeat would cost a coupon. In the second one
  // coupon pays for the draw and the other for one repeat, after which gold would be due. Each
  // time the button has to move when the price changes.
  for (const int coupons : {2, 0}) {
    client.tap("HeroGold.btn_once").wait("rebuy_btn").run(2);
    // The place is remembered once. The taps below hit this point, like a finger that doesn't
    // move, wherever the button has gone.
    const Vec2 again = client.hand().require("rebuy_btn").worldBounds().center();
    place = closeButtonX();
    for (int calls = 0; calls < 15; ++calls) client.hand().tap(again), client.run(2);
    EXPECT_EQ(closeButtonX(), place) << "the other button keeps its place, though it stands alone";
    EXPECT_EQ(held("IM_GoldDraw"), coupons);
    EXPECT_EQ(held("IR_Gold"), 24'000);
    if (coupons > 0) client.tap("sure_btn").run(1);
  }
  // These taps look for the button at its new place, so the player means them. Both cost the same
  // 10'000 gold, and the button needn't move between them.
  for (int calls = 0; calls < 2; ++calls) client.tap("rebuy_btn").run(4);
  EXPECT_EQ(held("IR_Gold"), 4'000) << "the button stays for draws with the same price";
  EXPECT_EQ(closeButtonX(), place);
}

TEST(Recruiting, SpendsDiamondsOnlyWithConsentToEachDraw) {
  TestClient client{playerWhoCanRecruit().withItem("IM_DiamondDraw", 3).withItem("IR_Diamond", 100'000)};
  client.open(kRecruitHeroView);
  // The player has agreed once to pay diamonds for missing coupons. The next time the game must ask again.
  for (int draws = 1; draws <= 2; ++draws) {
    // Three coupons again leave seven draws to be paid with diamonds, so each round needs the
    // consent.
    client.player().set("player.bag.IM_DiamondDraw.count", 3);
    client.run(0.5).tap("HeroDiamond.btn_ten").wait("alertView").run(1).tap("Yes").run(1);
    EXPECT_EQ(client.sent(kRecruit).size(), static_cast<std::size_t>(draws));
    // Quick taps that turn the cards over must buy nothing, even when the button "Again" appears under the finger.
    for (int taps = 0; taps < 400 && !client.shows("sure_btn"); ++taps) {
      if (client.viewName() == "recruitShowHeroView" && client.shows("btn_ok")) client.tap("btn_ok");
      client.run(0.1);
    }
    const Vec2 again = client.hand().require("rebuy_btn").worldBounds().center();
    // A series of quick taps on the button must not even open the question, because the next tap
    // of the series could hit "Yes".
    for (int taps = 0; taps < 30; ++taps) client.hand().tap(again), client.run(0.1);
    EXPECT_EQ(client.sent(kRecruit).size(), static_cast<std::size_t>(draws));
    EXPECT_NE(client.viewName(), "alertView");
    // After a pause a tap counts again, so the result can be closed.
    client.run(1).tap("sure_btn").wait("recruitHeroView");
  }
}

TEST(Recruiting, CannotBeOpenedByACouponWhileItIsLocked) {
  // The two players hold the same coupon and differ only in their progress. Using it leads to the
  // recruit screen for one and leaves the other in the bag.
  for (const bool open : {false, true}) {
    TestClient client{(open ? playerWhoCanRecruit() : newPlayer()).withItem("IM_GoldDraw", 1)};
    client.open(kBagView).run(1).tap("usebtn").run(1);
    EXPECT_EQ(client.viewName(), open ? kRecruitHeroView.name : kBagView.name);
  }
}

TEST(Recruiting, ShowsDrawnEquipmentAboveItsScreen) {
  TestClient client{
      playerWhoCanRecruit().with("player.level", 15).withItem("IR_Diamond", 10'000).withItem("IR_Equip", 10'000)};
  // Equipment uses the same result view as heroes. It has to come out on top of the equipment
  // screen as well.
  client.open(kRecruitEquipView).run(1).tap("Equip.btn_ten").tap("Yes").wait(kRecruitHeroDiamondResultView.name);
}

TEST(Recruiting, TellsTheChancesOfThePoolOnTheScreen) {
  TestClient client;
  // Opened for a pool of an activity, the view tells about this pool alone and offers no choice of
  // others.
  client.open(kRecruitPublicityView, {"HeroBox_Once"}).run(1);
  EXPECT_FALSE(client.shows("main.pools"));
  const Recruit::Chance first = Recruit(client.client().world()).chances("HeroBox_Once").front();
  // Chances are fractions, while the screen shows percent: 0.05 becomes "5%".
  EXPECT_EQ(client.text("main.list_view.cell.s2"), numberText(first.chance * 100) + "%");
  client.tap("btn_close").run(1).open(kRecruitPublicityView, {"HeroGoldTen"}).run(1);
  EXPECT_TRUE(client.shows("main.pools"));
  EXPECT_TRUE(client.shows("1 × Cocoa Sip")) << "this item comes with every draw";
}

/// 70 recruits are enough for all five boxes. One was opened before, and the test opens the last one.
TEST(Recruiting, SendsRewardsOfUnopenedBoxesByMail) {
  TestClient client{playerWhoCanRecruit().with("player.drawInfo.boxTimes", 70).with("player.drawInfo.boxes.10", 1)};
  client.open(kRecruitHeroBoxView).run(1).tap("60").wait("getRewardView");
  EXPECT_TRUE(client.player().at("player.drawInfo.boxes").has("60"));
  // Collected after the last box was opened and before the week ends, because the new week clears
  // the boxes. Three of the five are left.
  Value left = Value::list();
  for (const Recruit::Box& box : Recruit(client.player().world()).boxes())
    if (box.state == RecruitBoxState::kCanReceive)
      for (const Value& entry : box.rewards->items()) left.push(entry);
  EXPECT_FALSE(left.empty());
  client.clock().advance(7 * 86400);
  client.run(3);
  // The count starts again with the new week, so the boxes have to be paid out before that.
  EXPECT_EQ(client.player().at("player.drawInfo.boxTimes").integer(), 0);
  std::vector<Value> letters;
  const Value mails = client.server().request(client.client().roleId(), protocol::mailbox::kAllMails)["data"]["mails"];
  for (const Value& mail : mails.items())
    if (mail["mail"].view() == "Mail_Casting_Left") letters.push_back(mail);
  // All boxes that were left share a single letter, with the rewards in the order of the boxes.
  ASSERT_EQ(letters.size(), 1u);
  EXPECT_EQ(letters.front()["rewards"], left);
}

TEST(Recruiting, TakesGoldForMissingCouponsWithoutAQuestion) {
  TestClient client{
      playerWhoCanRecruit().withItem("IM_GoldDraw", 3).withItem("IM_DiamondDraw", 3).withItem("IR_Gold", 200000)};
  // The result follows the tap directly, without an "alertView" in between. Seven coupons are
  // missing at 10'000 gold each, so 200'000 becomes 130'000.
  client.open(kRecruitHeroView).run(1).tap("HeroGold.btn_ten").wait("recruitHeroDiamondResultView").run(1);
  EXPECT_EQ(client.player().at("player.bag.IM_GoldDraw.count").integer(), 0);
  EXPECT_EQ(client.player().at("player.bag.IR_Gold.count").integer(), 130000);
}

TEST(Recruiting, LeavesTimeToReadAboutNewAndOwnedHeroes) {
  // One reward is pieces of a hero who is already owned, the other a new hero. Both kinds of card
  // are shown one after the other.
  const Reward known{.code = "IM_FH002", .amount = 12, .heroId = "H002"},
      fresh{.type = RewardType::kHero, .code = "H026"};
  TestClient client{playerWhoCanRecruit()};
  client.open(kRecruitHeroDiamondResultView, {.recruitId = "HeroDiamondOnce", .rewards = {known, fresh}});
  for (const char* name : {"Brenic", "Lisk"}) {
    // After nine seconds without a tap the same name must still be there. Only "Next" leads on.
    client.wait(name).run(9);
    EXPECT_EQ(client.text("card.name"), name);
    client.tap("Next");
  }
  client.wait("sure_btn");
}

/// The answer was lost, or the game ended before the card was turned over.
TEST(Recruiting, ShowsAnUnseenDrawAfterARestart) {
  const Value hero = Value::map({{"type", 3}, {"code", "H026"}, {"amount", 1}});
  // The server remembers this draw as the last one, and the new client has never shown it.
  TestClient client{playerWhoCanRecruit().with(
      "player.drawInfo.last",
      Value::map({{"serial", 4}, {"poolId", "HeroDiamondOnce"}, {"rewards", Value::list({hero})}}))};
  // Nothing is tapped here. The home screen alone has to bring up the unseen draw.
  client.open(kHomeView).wait("recruitShowHeroView").run(1);
  EXPECT_EQ(client.text("card.name"), "Lisk");
  client.tap("btn_ok").wait("sure_btn").run(1);
  EXPECT_TRUE(client.shows("From your last call")) << "the player has not drawn just now";
  // Closing the result leads back home, and the draw now counts as seen. Otherwise it would open
  // again within these two seconds.
  client.tap("sure_btn").wait("homeView").run(2);
  EXPECT_EQ(client.viewName(), "homeView");
}

}  // namespace
}  // namespace qel
