/*
 * Opens the two views of a pair one after the other with the same player, and compares where two
 * buttons lie on the screen: the one that leads on and the one that spends. Nothing is tapped,
 * only the rectangles matter, so another pair needs just another row in the table.
 */
#include <gtest/gtest.h>

#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "support/ExperiencedPlayer.h"

namespace qel {
namespace {

/// Quick taps lead from the first view to the second. At the same place there must be no button that spends something,
/// even after a short pause.
TEST(QuickTaps, NeverHitAButtonThatSpendsInTheNextView) {
  const struct {
    const char *from, *button, *to, *spends;
    Value parameters;
  } ways[] = {{"ArenaWinResultView", "btn_back", "ArenaView", "btn_fight"},
              {"ArenaLoseResultView", "btn_back", "ArenaView", "btn_fight"},
              {"ArenaWinResultView", "btn_back", "CrossArenaView", "btn_fight"},
              {"stageWinView", "btn_ok", "stagePointDetailView", "btn_wipe"},
              {"stageWinView", "btn_ok", "stagePointDetailView", "btn_wipe_many"},
              {"stageWinView", "btn_ok", "stagePointDetailView", "btn_fight"},
              {"stageWinView", "btn_ok", "NewStageLoseView", "btn_again"},
              {"SpStageFinishView", "btn_ok", "SpStagePointView", "btn_quick"},
              {"SpStageFinishView", "btn_ok", "SpStagePointView", "btn_fight"},
              {"homeView", "stage_btn", "StrengthenView", "foot.btn_up", json(R"({"tabType": 3})")},
              {"homeView", "stage_btn", "StrengthenView", "foot.btn_up", json(R"({"tabType": 4})")},
              {"homeView", "stage_btn", "StrengthenView", "foot.btn_all", json(R"({"tabType": 4})")},
              {"homeView", "stage_btn", "StrengthenView", "foot.btn_up", json(R"({"tabType": 5})")}};
  ExperiencedPlayer player;
  // The rectangle is returned by value, so it stays valid after the view in which it was measured
  // has given way to the next.
  const auto placeOf = [&player](const char* view, const char* button, const Value& parameters = {}) {
    player.client().scene().popups().closeAllPopups();
    player.run(1);
    // Rows without parameters leave a null value here, and their views are opened by name alone.
    parameters.isNull() ? player.open(view) : player.open(view, parameters);
    player.run(2);
    // Something else may have come up over the view. If the wanted view is itself the popup on
    // top, the names agree and it stays open.
    if (player.client().scene().popups().top() && player.viewName() != view)
      player.client().scene().popups().closeAllPopups();
    return player.run(1).hand().require(button).worldBounds();
  };
  for (const auto& way : ways) {
    const Rect tapped = placeOf(way.from, way.button);
    EXPECT_FALSE(placeOf(way.to, way.spends, way.parameters).meets(tapped))
        << way.from << ", " << way.to << " " << way.spends;
  }
}

}  // namespace
}  // namespace qel
