/*
 * Drives the skill page of a hero through a test client, and once a stage screen with the same
 * kind of changing price. The tests prepare a player, open a screen, tap by name or at a
 * remembered point, let time run and then compare texts, player data or sent requests. Points are
 * remembered where a later tap must hit whatever has come up there meanwhile. Each test makes its
 * own clients, so nothing carries over between tests.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <sstream>

#include "config/ConfigReader.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "hero/HeroPages.h"
#include "protocol/develop.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/hero/api.h"

namespace qel {
namespace {

using namespace protocol::develop;

// Goes through raising, learning and raising all in a row with one client. The popup that learning
// brings up has to be closed before the button for all skills is tapped.
TEST(SkillPage, RaisesSkillsAsFarAsPointsAndTheHerosLevelAllow) {
  TestClient client(experienced().with(heroPath("H002", "level"), 6).with(heroPath("H002", "star"), 2));
  openPage(client, StrengthenViewType::kSkill);
  EXPECT_TRUE(client.shows("Stiff: cards cost one light more")) << "an effect of the hero's unique skill";
  EXPECT_EQ(client.text("skillpanel5.name"), "Thick Apron") << "skills have their names also before they are unlocked";
  client.tap("skillpanel2.item").tap("foot.btn_up").run(2);
  EXPECT_EQ(client.player().at(heroPath("H002", "skills.Skill1.level")).integer(), 6) << "not above the hero's level";
  client.tap("skillpanel5.item").tap("Learn").run(3);
  EXPECT_EQ(client.player().at(heroPath("H002", "skills.Passive1.lock")).integer(), 2);
  EXPECT_EQ(client.viewName(), kSkillShowTipView.name);
  client.client().scene().popups().closeAllPopups();
  client.run(1).tap("foot.btn_all").run(2);
  // However many levels the button buys, they travel in a single request.
  EXPECT_EQ(client.sent(kHeroSkillQuickLvUp).size(), 1u);
}

/// All names of skills must fit, also those of skills that change by bonds or inner points.
TEST(SkillPage, HasRoomForEachWordOfASkillsName) {
  TestClient client(experienced());
  openPage(client, StrengthenViewType::kSkill);
  // This label only lends its style and the width of its parent; the names themselves come from
  // the tables.
  const auto& name = dynamic_cast<const Label&>(client.hand().require("skillpanel1.name"));
  ConfigReader& config = testConfig();
  int skills = 0;
  for (const std::string& id : config.getKeysOfTable("Skill")) {
    const Value skill = config.getRecordById("Skill", id);
    // Ids without the prefix are sorted out first, so their hero isn't looked up at all. Of the
    // rest only skills count whose hero has IfHidden equal to 1.
    if (!id.starts_with("SK_") || config.getRecordById("HeroBase", skill["HeroId"].text())["IfHidden"].integer() != 1)
      continue;
    ++skills;
    // The translated name is cut at white space, so each word must fit by itself while the whole
    // name may be wider than the panel.
    std::istringstream words(client.client().world().strings().get(skill["Name"].view()));
    for (std::string word; words >> word;)
      EXPECT_LE(Label(word, name.style()).textSize().width, name.parent()->size().width) << id << ": " << word;
  }
  // Without this the test would also pass if the filter let no skill through.
  EXPECT_GT(skills, 100);
}

/// Most descriptions are no longer than the four lines of this skill.
TEST(SkillPage, ShowsADescriptionWithoutScrolling) {
  TestClient client(experienced().with(heroPath("H012", "level"), 6));
  openPage(client, StrengthenViewType::kSkill, "H012");
  client.wait("Last Catch");
  // A range below one still counts as not scrolling, which leaves room for fractions in the
  // layout.
  EXPECT_LT(dynamic_cast<const ScrollView&>(client.hand().require("info.texts")).range().y, 1);
}

TEST(SkillPage, KeepsTheChosenSkillForTheNextHero) {
  TestClient client(experienced());
  openPage(client, StrengthenViewType::kSkill);
  client.tap("skillpanel2.item").run(0.5).tap("btn_next").run(1);
  // Read before anything is tapped on the new hero's page. Tapping the second skill then must
  // change nothing, and tapping the first must change the name, which proves that such a tap has
  // an effect.
  const std::string shown = client.text("info.name");
  EXPECT_EQ(client.tap("skillpanel2.item").run(0.5).text("info.name"), shown);
  EXPECT_NE(client.tap("skillpanel1.item").run(0.5).text("info.name"), shown);
}

/// Each level costs more than the one before. A burst of taps must buy only what was shown.
TEST(SkillPage, TakesThePriceThatItShows) {
  for (const char* button : {"foot.btn_up", "foot.btn_all"}) {
    TestClient client(
        experienced().withItem("IR_SkillPoint", 99).with("player.level", 44).with(heroPath("H002", "level"), 40));
    openPage(client, StrengthenViewType::kSkill);
    client.tap("skillpanel2.item").run(0.5);
    // Reads the player's data anew at each call, so it gives the gold before and after the taps.
    const auto gold = [&] { return client.player().at("player.bag.IR_Gold.count").integer(); };
    const std::int64_t before = gold();
    // The texts must be taken before the first tap, because buying changes the prices on the page.
    const std::vector<std::string> shown = client.texts();
    // A fixed point instead of a name: all five taps fall there, whatever the button has turned
    // into.
    const Vec2 raise = client.hand().require(button).worldBounds().center();
    for (int tap = 0; tap < 5; ++tap) client.hand().tap(raise), client.run(0.2);
    EXPECT_LT(gold(), before) << button;
    // All that was spent must equal one amount that stood on the page. If a level for 100 were
    // followed by one for 120, the sum of 220 would not be found there.
    EXPECT_TRUE(std::ranges::count(shown, GameStyle::amountText(before - gold()))) << button;
  }
}

/// Skill points and stamina recover while the player hesitates, which changes the price.
TEST(SkillPage, TakesTheShownPriceAlsoAfterPointsHaveRecovered) {
  const struct {
    const char* screen;
    Value parameters;
    const char* button;
    // The item that the button takes
    const char* pays;
  } places[] = {{"StrengthenView", Value::map({{"id", "H002"}, {"tabType", 4}}), "foot.btn_up", "IR_Gold"},
                {"StrengthenView", Value::map({{"id", "H002"}, {"tabType", 4}}), "foot.btn_all", "IR_Gold"},
                {"stagePointDetailView", Value::map({{"pointId", "M01P05"}}), "btn_wipe_many", "IR_Power"}};
  for (const auto& place : places) {
    SCOPED_TRACE(place.button);
    TestClient client(
        experienced()
            .with("player.stages.M01.points.M01P05.stars", 3)
            .with(heroPath("H002", "level"), 30)
            .with([](PlayerData& player) {
              // The stored times lie 350 and 170 seconds back, so 360 and 180 seconds will have
              // passed in ten seconds. Until then the player has 2 skill points and 59 stamina.
              const std::int64_t soon = player.world().serverMillis() + 10'000;
              player.set("player.bag.IR_SkillPoint", Value::map({{"count", 2}, {"time", soon - 360'000}}));
              player.set("player.bag.IR_Power", Value::map({{"count", 59}, {"time", soon - 180'000}}));
            }));
    client.open(place.screen, place.parameters).run(1);
    // One second after opening nothing has recovered yet. The ten seconds of the next line lead
    // past the moment of recovery, so the two lists hold the old and the new price.
    const std::vector<std::string> before = client.texts();
    const std::vector<std::string> shown = client.run(10).texts();
    const auto held = [&] { return client.player().world().get<Bag>().count(place.pays); };
    // Taken after the wait, so that recovered stamina isn't mixed up with the payment.
    const std::int64_t purse = held();
    client.tap(place.button).run(1);
    const std::string paid = GameStyle::amountText(purse - held());
    EXPECT_TRUE(std::ranges::count(shown, paid)) << paid;
    // Makes sure that the price did change while waiting; otherwise the check above would prove
    // nothing.
    EXPECT_FALSE(std::ranges::count(before, paid)) << paid << " was the price before";
  }
}

/// When the skill is learnt, the button for its next level appears at the same place.
TEST(SkillPage, BuysNoLevelsByADoubleTapOnLearn) {
  for (const auto& [apart, level] : {std::pair{0.1, 20}, {0.2, 20}, {0.3, 20}, {0.2, 1}}) {
    TestClient client(experienced().with(heroPath("H002", "level"), level).with(heroPath("H002", "star"), 2));
    openPage(client, StrengthenViewType::kSkill);
    // The point is kept because "Learn" is gone after the first tap, and the second one must still
    // fall there.
    const Vec2 learn = client.tap("skillpanel5.item").run(0.5).hand().require("Learn").worldBounds().center();
    client.hand().tap(learn);
    client.run(apart).hand().tap(learn);
    // The hint must be found exactly once for a hero of level 1, and not at all for level 20: the
    // comparison gives 1 or 0.
    EXPECT_EQ(std::ranges::count(client.run(0.3).texts(), "Tricks stop at the hero's level, 1. Pour Cocoa first."),
              level == 1)
        << "the hint stays beside the button, and no tip repeats it";
    client.run(2);
    // The first tap must have worked: the skill is learnt although no level was bought.
    EXPECT_EQ(client.player().at(heroPath("H002", "skills.Passive1.lock")).integer(), 2);
    EXPECT_TRUE(client.sent(kHeroSkillQuickLvUp).empty()) << apart;
    EXPECT_TRUE(client.sent(kHeroSkillUp).empty()) << apart;
  }
}

/// A popup about the first skill opens meanwhile, and the button "Teach" takes the place of "Learn".
TEST(SkillPage, UnlocksAnotherSkillThatIsTappedBesideThePopup) {
  TestClient client(experienced().with(heroPath("H002", "level"), 20).with(heroPath("H002", "star"), 4));
  openPage(client, StrengthenViewType::kSkill);
  // Must be found before the popup opens, as the tap later goes through the bare point beside it.
  const Vec2 next = client.hand().require("skillpanel6.item").worldBounds().center();
  client.tap("skillpanel5.item").tap("Learn").wait(kSkillShowTipView.name).run(1).hand().tap(next);
  // The same button raises a skill that is already learnt. Here it has to unlock the second one,
  // so no request for a level may go out.
  client.run(1).tap("foot.btn_up").run(1);
  for (const char* skill : {"Passive1", "Passive2"})
    EXPECT_EQ(client.player().at(heroPath("H002", std::string("skills.") + skill + ".lock")).integer(), 2) << skill;
  EXPECT_TRUE(client.sent(kHeroSkillUp).empty());
}

TEST(SkillPage, AnnouncesANewSkillOnlyWhileThePageIsOpen) {
  TestClient client(experienced().with(heroPath("H002", "level"), 6).with(heroPath("H002", "star"), 2));
  openPage(client, StrengthenViewType::kSkill);
  // The tab is changed 0.4 seconds after learning, before the popup is up. The three seconds that
  // follow would give it time to appear.
  client.tap("skillpanel5.item").tap("Learn").run(0.4).tap("tabs.tab2").run(3);
  EXPECT_EQ(client.viewName(), kStrengthenView.name);
}

}  // namespace
}  // namespace qel
