/*
 * Plays the change of a combat number: the widget grows, counts, waits, folds and hides. Its
 * visibility doubles as the sign that an animation is running, which runAnim() relies on to
 * continue instead of starting over.
 */
#include "qel/gameplay/common/CombatChangeWidget.h"

#include "engine/Action.h"
#include "engine/Skin.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/utils/Audio.h"

namespace qel {

namespace {
constexpr int kCountingTag = 7301, kChangeTag = 9872, kInFront = 999999;
}

void countUp(Label& label, std::int64_t from, std::int64_t to, float seconds) {
  // An earlier count must stop even if the numbers are equal, or it would go on overwriting the
  // label.
  label.stopActionsByTag(kCountingTag);
  if (from == to) return label.setText(GameStyle::amountText(to));
  label.run(scrollNumber(seconds, static_cast<double>(from), static_cast<double>(to), [](Node& node, double number) {
              static_cast<Label&>(node).setText(GameStyle::amountText(static_cast<std::int64_t>(number)));
            }).tagWith(kCountingTag));
}

CombatChangeWidget::CombatChangeWidget(Client& client, Node& view, Data data) : BaseWidget(client, view) {
  // It grows and folds where it stands.
  view.setAnchor({0.5f, 0.5f}).setTouchable(false).setVisible(false);
  if (data.curCombat != data.targetCombat) runAnim(data);
}

void CombatChangeWidget::runAnim(Data data) {
  const bool running = isVisible();
  // If 1000 to 1200 is still running and a target of 1500 arrives, the count goes from 1200 and
  // the change shown is 300, whatever `curCombat` says.
  const std::int64_t from = running ? _shown : data.curCombat;
  const std::int64_t change = data.targetCombat - from;
  _shown = data.targetCombat;
  Label& gained = label("change");
  gained.setText(GameStyle::changeText(change));
  gained.setStyle(Skin::text(change >= 0 ? "number good outlined" : "number bad outlined"));
  get<Audio>().play(change >= 0 ? "Se_Combat_Up" : "Se_Combat_Down");

  // Also drops the waiting fold and hide of the earlier run, which would otherwise cut the new one
  // short.
  view().stopActions();
  setVisible(true);
  view().setOpacity(255);
  if (!running) {
    view().setScale(0);
    view().run(scaleTo(0.22f, 1).eased(Ease::outBack));
  }
  countUp(label("number"), from, data.targetCombat);
  view().run(sequence({delay(1.6f), scaleTo(0.18f, Vec2{1, 0}).eased(Ease::inQuad), hide()}));
}

CombatChangeWidget& showCombatChange(ScreenPart& screen, CombatChangeWidget::Data data) {
  // The new widget starts from its own `curCombat`. To count on from the number already shown,
  // call runAnim() on the existing widget.
  endCombatChange(screen);
  auto& change = screen.addWidget<CombatChangeWidget>(screen.view(), data);
  change.view().setTag(kChangeTag).setZ(kInFront);
  return change;
}

void endCombatChange(ScreenPart& screen) {
  if (Node* change = screen.view().findByTag(kChangeTag)) change->remove();
}

}  // namespace qel
