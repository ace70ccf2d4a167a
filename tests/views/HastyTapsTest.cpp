/*
 * Checks that hasty input costs a player nothing: a tap on any answer but "Yes", Enter just after
 * a tab has opened, and Enter pressed steadily on one screen after another. Each test looks up
 * with moments::find how to reach a view, acts, lets time pass with run and compares the bag
 * before and after. Each also demands that the input does something where it should, because a
 * dead button or key would pass otherwise.
 */
#include <gtest/gtest.h>

#include <map>
#include <string>
#include <vector>

#include "common/Log.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Tab.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ViewRegistry.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/launch/api.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"
#include "support/ButtonsOf.h"
#include "support/ExperiencedPlayer.h"
#include "views/Moments.h"

namespace qel {
namespace {

/// Players also close a popup with "OK" or "x" when they have only read the price. So only "Yes" may pay.
TEST(HastyTaps, PayInAPopupOnlyWithYes) {
  const struct {
    const char* view;
    const char* button;
  } places[] = {{"AdventureStageView", "btn_roof"},    {"ClubPracticeView", "btn_open"},
                {"ClubTolvekRecordView", "btn_again"}, {"ElitePointDetailView", "btn_fight"},
                {"LuckyBagView", "btn_refresh"},       {"RuxFightGuessView", "button_big"},
                {"ShopMainView", "btn_renew"}};
  for (const auto& place : places) {
    SCOPED_TRACE(place.view);
    ExperiencedPlayer ann;
    ann.player().set("player.playerClub.playerTVInfo.free", 0);
    ann.player().set("player.playerClub.playerTVInfo.paid", 5);
    const auto diamonds = [&ann] { return ann.player().world().get<Bag>().count("IR_Diamond"); };
    // A function, because each scene has popups of its own.
    const auto popups = [&ann]() -> PopupViewGroup& { return ann.client().scene().popups(); };
    // Asks the question anew from a cleared screen and gives its buttons, or an empty list if no
    // popup came up. Each call closes the popups of the one before, so buttons from an earlier
    // call must not be used again.
    const auto ask = [&] {
      popups().closeAllPopups();
      ann.run(1);
      moments::open(ann, ann.client().views().require(place.view), moments::find(place.view));
      ann.run(1);
      // Popups may open by themselves before the view.
      for (int i = 0; i < 4 && ann.viewName() != place.view; ++i) popups().closeAllPopups(), ann.run(1);
      ann.tap(place.button).run(1);
      return popups().top() ? buttonsOf(popups().top()->view()) : std::vector<Button*>();
    };
    const std::size_t count = ask().size();
    EXPECT_GT(count, 1u) << "one can also say no";
    const std::int64_t before = diamonds();
    // Each answer gets a question of its own, since a tap may close the popup. With three buttons,
    // one of them "Yes", i runs from 0 to 2 and two are tapped.
    for (std::size_t i = 0; i < count; ++i) {
      const std::vector<Button*> answers = ask();
      ASSERT_EQ(answers.size(), count);
      // Copied before the tap, because the message below needs it when the button may be gone.
      const std::string caption = answers[i]->caption().text();
      if (caption == "Yes") continue;
      ann.hand().tap(answers[i]->worldBounds().center());
      ann.run(1);
      EXPECT_EQ(diamonds(), before) << caption;
    }
    // The counterpart: if "Yes" took nothing either, the loop above would prove nothing.
    ask();
    ann.tap("Yes").run(1);
    EXPECT_LT(diamonds(), before);
  }
}

// Searches depth first, a parent before its children, for the first visible tab that isn't open;
// null if there is none. An invisible node is skipped with all that is below it.
const Tab* closedTab(const Node& node) {
  if (!node.visible()) return nullptr;
  if (const auto* tab = dynamic_cast<const Tab*>(&node); tab && !tab->open()) return tab;
  for (const auto& child : node.children())
    if (const Tab* found = closedTab(*child)) return found;
  return nullptr;
}

/// A tab opens no new view, but the same button now costs something else.
TEST(HastyTaps, PayNothingOnATabThatHasJustOpened) {
  for (const char* view : {"AllPowerFulTabView", "CollectionFoodExchangeSelectView", "mythGrowView"}) {
    SCOPED_TRACE(view);
    ExperiencedPlayer ann;
    moments::open(ann, ann.client().views().require(view), moments::find(view));
    const Tab* tab = closedTab(ann.run(3).client().stage().root());
    ASSERT_NE(tab, nullptr);
    ann.hand().tap(tab->worldBounds().center());
    // Enter comes twice on the same tab. The press at 0.6 after the tap must leave the bag as it
    // is, the one at 0.6 + 1 + 2 = 3.6 must change it.
    for (const bool isRead : {false, true}) {
      const Value goods = ann.run(isRead ? 2 : 0.6).player().at("player.bag");
      ann.client().stage().key(Key::Enter);
      ann.run(1);
      EXPECT_EQ(ann.player().at("player.bag") != goods, isRead);
    }
  }
}

/// A player who presses Enter steadily must neither pay nor begin a battle, whatever appears meanwhile.
TEST(HastyTaps, NeitherPayNorFightByPressingEnterAgainAndAgain) {
  constexpr double kApart = 0.9;
  std::vector<std::string> names;
  // The client lives only as long as this loop, so the names are copied instead of keeping
  // pointers to its views.
  for (TestClient first; const ViewInfo* info : first.client().views().all())
    // Left out: the battle itself, and the login screens.
    if ((info->kind == ViewKind::Area || info->kind == ViewKind::Popup) && info->name != kBattleView.name &&
        info->name != kLoginView.name && info->name != kGameUpdateView.name)
      names.push_back(info->name);
  Log::setSink([](LogLevel, std::string_view, std::string_view) {});
  ExperiencedPlayer ann;
  int answered = 0;
  for (const std::string& name : names) {
    SCOPED_TRACE(name);
    const moments::Moment* moment = moments::find(name);
    moments::open(ann, ann.client().views().require(name), moment);
    ann.client().get<StoryDirector>().getStoryAgent().stop();
    ann.run(kApart);
    const Bag& bag = ann.player().world().get<Bag>();
    std::map<std::string, std::int64_t> owned;
    for (const auto& [id, entry] : bag.entries()) owned[id] = bag.count(id);
    const std::string before = ann.viewName();
    for (int press = 0; press < 8; ++press) {
      ann.client().stage().key(Key::Enter);
      ann.run(kApart);
      // The mark moves with each press: after a gain from 10 to 15, a fall to 12 fails, although
      // it is more than at the start.
      for (auto& [id, count] : owned) {
        EXPECT_GE(bag.count(id), count) << id;
        count = bag.count(id);
      }
    }
    answered += ann.viewName() != before;
    ASSERT_NE(ann.viewName(), kBattleView.name);
    ann.client().scene().popups().closeAllPopups();
    if (moment && moment->leave) moment->leave(ann);
  }
  Log::setSink({});
  EXPECT_GT(answered, 50) << "Enter does nothing at all";
}

}  // namespace
}  // namespace qel
