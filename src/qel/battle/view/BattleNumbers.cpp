#include "qel/battle/view/BattleNumbers.h"

#include "common/Number.h"
#include "engine/Action.h"
#include "engine/Digits.h"
#include "engine/widgets/Burst.h"
#include "engine/widgets/Label.h"
#include "qel/utils/GameStyle.h"

namespace qel {

namespace {

std::string written(double amount) { return GameStyle::amountText(static_cast<std::int64_t>(floorFixed(amount))); }

/// Jumps up, stays for a blink, drops away.
Action jumpAndDrop(float up, float aside, float stay) {
  return sequence({moveBy(0.16f, {aside * 0.4f, up}).eased(Ease::outBack), delay(stay),
                   together({moveBy(0.4f, {aside, -70}).eased(Ease::inQuad), scaleTo(0.4f, 0.5f).eased(Ease::inQuad),
                             sequence({delay(0.22f), fadeOut(0.18f)})}),
                   removeSelf()});
}

}  // namespace

void BattleNumbers::showHurt(Node& layer, Vec2 at, double amount, float weight, float side) {
  const float size = 20 + 16 * weight;
  Node& label = layer.add(std::make_unique<Label>(written(amount), digitStyle("diaoxue", size)));
  label.setPosition(at).setScale(0.6f);
  label.run(scaleTo(0.16f, 1).eased(Ease::outBack));
  label.run(jumpAndDrop(36, side * 22, 0.16f + 0.1f * weight));
}

void BattleNumbers::showCritical(Node& layer, Vec2 at, double amount, float weight, std::string_view word) {
  Node& star = layer.make<Node>();
  star.setPosition(at);
  const Size size{120 + 70 * weight, 76 + 40 * weight};
  Node& burst = star.make<Burst>();
  burst.setSize(size).setScale(0.3f).setRotation(-12);
  burst.run(together({scaleTo(0.2f, 1).eased(Ease::outBack), rotateTo(0.26f, 0).eased(Ease::outBack)}));
  const float letters = 24 + 14 * weight;
  Node& number = star.add(std::make_unique<Label>(written(amount), digitStyle("baoji", letters)));
  number.setPosition(0, word.empty() ? 0 : 7);
  if (!word.empty()) {
    TextStyle style{.font = Font::Title, .size = 18, .color = Color::hex(0xFFF8EE), .outlineWidth = 3};
    style.outline = Color::hex(0x7A1B35);
    star.add(std::make_unique<Label>(word, style)).setPosition(0, -letters * 0.62f);
  }
  star.run(sequence({delay(0.42f), together({scaleTo(0.2f, {1.1f, 0}).eased(Ease::inQuad)}), removeSelf()}));
}

void BattleNumbers::showHealing(Node& layer, Vec2 at, double amount) {
  Node& label = layer.add(std::make_unique<Label>("+" + written(amount), digitStyle("huixue", 24)));
  label.setPosition(at).setScale(0.5f);
  label.run(scaleTo(0.18f, 1).eased(Ease::outBack));
  label.run(sequence({moveBy(0.7f, {0, 46}).eased(Ease::outQuad), scaleTo(0.14f, {1, 0}), removeSelf()}));
}

void BattleNumbers::showWord(Node& layer, Vec2 at, std::string_view word, Color color, float size) {
  TextStyle style{.font = Font::Title, .size = size, .color = color, .outlineWidth = size * 0.16f};
  Node& label = layer.add(std::make_unique<Label>(word, style));
  label.setPosition(at).setScale(0.5f);
  label.run(scaleTo(0.16f, 1).eased(Ease::outBack));
  label.run(sequence({moveBy(0.6f, {0, 30}).eased(Ease::outQuad), scaleTo(0.14f, {1, 0}), removeSelf()}));
}

}  // namespace qel
