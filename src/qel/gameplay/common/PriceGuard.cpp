#include "qel/gameplay/common/PriceGuard.h"

#include <algorithm>

#include "config/Strings.h"
#include "engine/Action.h"
#include "engine/Note.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "qel/base/Client.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

void addPrices(const Node& node, Amounts& prices) {
  if (!node.visible()) return;
  if (const auto* price = Note<Amount>::find(node); price && !price->value.id.empty()) prices.push_back(price->value);
  for (const auto& child : node.children()) addPrices(*child, prices);
}

}  // namespace

PriceGuard& PriceGuard::cover(Client& client, Button& button) {
  for (const auto& child : button.children())
    if (auto* guard = dynamic_cast<PriceGuard*>(child.get())) return *guard;
  auto& guard = button.make<PriceGuard>(client, button);
  guard.setAnchor({0, 0}).setPosition(0, 0).setZ(1000).setCostly(true);
  return guard;
}

/// What a tap would take now.
std::int64_t PriceGuard::prisms() const {
  Amounts prices = _beside;
  for (const auto& child : _button.children()) addPrices(*child, prices);
  prices = merged(prices);
  const auto found = std::ranges::find(prices, CurrencyIdKind::kDiamond, &Amount::id);
  // What the player can't pay, or can't have, isn't asked for: the button itself says why.
  const bool possible = _button.enabled() && !_button.gray() && (!_possible || _possible());
  const bool payable = possible && _client.world().get<Bag>().covers(prices);
  return payable && found != prices.end() ? found->amount : 0;
}

bool PriceGuard::hits(Vec2 point) const { return _button.hits(point); }

bool PriceGuard::onTouch(const Touch& touch) {
  // The button hears nothing of the tap that asks.
  if (touch.phase == Touch::Phase::Began) setSwallowing(asks());
  if (touch.phase == Touch::Phase::Ended && _button.near(touch.at)) answer(swallowing());
  return true;
}

bool PriceGuard::onKey(Key key) {
  if (key != Key::Enter || _button.rank() != Button::Rank::Main) return false;
  const bool first = asks();
  answer(first);
  return first;
}

void PriceGuard::answer(bool asks) {
  // What took Prisms is over: the next one asks anew.
  const bool goesOn = _repeats && !asks && _asked == 0;
  goesOn ? stage()->restAfterTap(_button) : stage()->rest(_button);
  stopActions();
  removeChildren();
  _asked = asks ? prisms() : 0;
  if (!asks) return;
  const Value price = Value::map({{"num", GameStyle::amountText(_asked)}});
  auto& question = make<Button>(_client.world().strings().get(_asked == 1 ? "Pay_SureOne" : "Pay_Sure", price));
  question.caption().setWrapWidth(_button.size().width - 24);
  question.setName("PriceQuestion").setTouchable(false).setSize(_button.size());
  question.setPosition(_button.size().width / 2, _button.size().height / 2);
  question.setScale(0.9f).run(scaleTo(0.2f, 1.08f).eased(Ease::outBack));
  _client.get<Audio>().play("Se_Click_Common_3");
  const auto withdraw = [this] {
    _asked = 0;
    removeChildren();
  };
  constexpr float kForgotten = 10;
  run(sequence({delay(kForgotten), call(withdraw)}));
  _elsewhere = stage()->tapped().connect([this, withdraw] {
    if (!_button.near(stage()->lastTap().at)) withdraw();
  });
}

}  // namespace qel
