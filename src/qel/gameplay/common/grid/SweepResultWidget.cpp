/*
 * Fills the layout of a sweep's result once, in the constructor. Win or defeat decides what is
 * seen: a win shows the light and any rewards, a defeat the enemies, the tip and, if there is a
 * callback for it, the button to fight again. Taps are only passed on to the callbacks; nothing
 * here closes the widget.
 */
#include "qel/gameplay/common/grid/SweepResultWidget.h"

#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/utils/Audio.h"

namespace qel {

SweepResultWidget::SweepResultWidget(Client& client, Node& view, const Data& data) : BaseWidget(client, view) {
  // The player may still be tapping when the result appears, so it takes no taps for a moment.
  client.stage().protect(view);
  get<Audio>().play(data.win ? "Se_Alert_Fengshen_Win" : "Se_Alert_Fengshen_Lose");
  setText("main.title", text(data.win ? "Grid_SweepWon" : "Grid_SweepLost"));
  child("main.light").setVisible(data.win);
  const auto show = [&](const char* row, const std::map<int, BattleFace>& faces) {
    // The map yields places in rising order, and only that order counts: places 1 and 4 are simply
    // added first and second.
    for (const auto& [place, face] : faces) {
      showFace(world(), child(row).add(child("member").clone()), face, data.showHp);
    }
  };
  show("main.heroes", data.heroes);
  if (!data.win) show("main.enemies", data.enemies);
  child("main.enemies").setVisible(!data.win);
  get<IconFactory>().fill(child("main.rewards"), data.rewards, {.size = 72});
  child("main.rewards").setVisible(data.win && !data.rewards.empty());

  child("main.tip").setVisible(!data.win);
  setText("main.tip", data.tip);
  child("main.buttons.button_refight").setVisible(!data.win && data.refight);
  if (!data.refightText.empty()) view.child<Button>("main.buttons.button_refight").setText(data.refightText);
  setText("main.buttons.button_sure", text(data.win ? "Common_OK" : "MYTH_BATTLE_RESULT_GIVEUP_NAME"));
  onTap("main.buttons.button_sure", data.sure);
  if (data.refight) onTap("main.buttons.button_refight", data.refight);
}

}  // namespace qel
