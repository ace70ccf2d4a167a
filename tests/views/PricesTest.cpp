/*
 * Checks on seven screens that a popup asking for payment takes diamonds for "Yes" and for no
 * other button. For each screen it first counts the answers, then tries the others one by one,
 * each in a fresh popup, and says "Yes" last.
 */
#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "engine/widgets/Button.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "support/ButtonsOf.h"
#include "support/GrownUp.h"
#include "views/Moments.h"

namespace qel {
namespace {

/// "OK" and "x" are also said by those who have only read what it costs.
TEST(HastyFingers, PayInAWindowOnlyByYes) {
  const struct {
    const char* view;
    const char* button;
  } places[] = {{"AdventureStageView", "btn_roof"},    {"ClubPracticeView", "btn_open"},
                {"ClubTolvekRecordView", "btn_again"}, {"ElitePointDetailView", "btn_fight"},
                {"LuckyBagView", "btn_refresh"},       {"RuxFightGuessView", "button_big"},
                {"ShopMainView", "btn_renew"}};
  for (const auto& place : places) {
    SCOPED_TRACE(place.view);
    // A new player for each screen, so that no purchase on one changes the price or the question
    // on the next.
    GrownUp ann;
    ann.player().set("player.playerClub.playerTVInfo.free", 0);
    ann.player().set("player.playerClub.playerTVInfo.paid", 5);
    const auto prisms = [&ann] { return ann.player().world().get<Bag>().count("IR_Diamond"); };
    // Each screen has its own.
    const auto popups = [&ann]() -> PopupViewGroup& { return ann.client().scene().popups(); };
    const auto ask = [&] {
      popups().closeAllPopups();
      ann.run(1);
      moments::open(ann, ann.client().views().require(place.view), moments::find(place.view));
      ann.run(1);
      // It may greet whoever comes.
      for (int i = 0; i < 4 && ann.viewName() != place.view; ++i) popups().closeAllPopups(), ann.run(1);
      ann.tap(place.button).run(1);
      return popups().top() ? buttonsOf(popups().top()->view()) : std::vector<Button*>();
    };
    const std::size_t count = ask().size();
    EXPECT_GT(count, 1u) << "one can also say no";
    const std::int64_t before = prisms();
    // The position i stands for the same button only if each popup has equally many, hence the
    // check before answers[i] is read.
    for (std::size_t i = 0; i < count; ++i) {
      const std::vector<Button*> answers = ask();
      ASSERT_EQ(answers.size(), count);
      const std::string caption = answers[i]->caption().text();
      if (caption == "Yes") continue;
      ann.hand().tap(answers[i]->worldBounds().center());
      ann.run(1);
      EXPECT_EQ(prisms(), before) << caption;
    }
    // "Yes" comes last because it lowers the count that the other answers are measured against.
    ask();
    ann.tap("Yes").run(1);
    EXPECT_LT(prisms(), before);
  }
}

}  // namespace
}  // namespace qel
