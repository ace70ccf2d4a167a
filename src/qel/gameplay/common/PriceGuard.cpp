#include "qel/gameplay/common/PriceGuard.h"

#include <algorithm>
#include <utility>

#include "config/Strings.h"
#include "engine/Action.h"
#include "engine/Note.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "qel/base/Client.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ScreenLayers.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/PriceAnswer.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

// The draw order of "Yes" in the scene: above popups, too.
constexpr int kAboveAll = 5000;
// Smaller prices in gold never have to be confirmed. Players who spend all their gold every day meet a larger price at
// most once a month.
constexpr std::int64_t kMuchGold = 20'000;

Amount amountOf(const Amounts& prices, std::string_view id) {
  const auto found = std::ranges::find(prices, id, &Amount::id);
  return found == prices.end() ? Amount() : *found;
}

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
  button.setCostly(true);
  return guard;
}

void PriceGuard::setPrice(Amounts price) {
  // Other goods mean another kind of upgrade, not just the next level, so the current burst of taps must not pay for
  // it.
  const bool isSame = std::ranges::equal(price, _ownPrice, {}, &Amount::id, &Amount::id);
  _ownPrice = std::move(price);
  if (_repeats && !isSame) _client.stage().protect(_button);
}

Amounts PriceGuard::price() const {
  Amounts prices = _ownPrice;
  for (const auto& child : _button.children()) addPrices(*child, prices);
  return merged(prices);
}

/// The price that the player would have to confirm now; an amount of 0 for none.
Amount PriceGuard::priceToConfirm() const {
  const Amounts prices = price();
  // When the player can't pay, or can't have the goods, there is nothing to confirm: the button itself says why.
  const bool possible = _button.enabled() && !_button.gray() && (!_isPossible || _isPossible());
  const Bag& bag = _client.world().get<Bag>();
  if (!possible || !bag.covers(prices)) return {};
  if (const Amount diamonds = amountOf(prices, CurrencyIdKind::kDiamond); diamonds.amount > 0) return diamonds;
  const Amount gold = amountOf(prices, CurrencyIdKind::kGold);
  const bool isMost = 2 * gold.amount > bag.count(gold.id);
  const bool hasGrown = _lastGold && gold.amount >= 2 * *_lastGold;
  return gold.amount >= kMuchGold && (isMost || hasGrown) ? gold : Amount();
}

void PriceGuard::setBefore(const Amounts& taken) {
  if (!taken.empty()) _lastGold = amountOf(taken, CurrencyIdKind::kGold).amount;
}

bool PriceGuard::hits(Vec2 point) const { return _button.hits(point); }

bool PriceGuard::onTouch(const Touch& touch) {
  // A tap that opens the question doesn't reach the button.
  if (touch.phase == Touch::Phase::Began) setSwallowing(priceToConfirm().amount > 0);
  // The button may have got the beginning of the touch, if the price has changed since then.
  if (touch.phase == Touch::Phase::Ended && _button.isNear(touch.at) && !letThrough()) _button.cancelTap();
  return true;
}

bool PriceGuard::onKey(Key key) {
  if (!_button.isPressedBy(key)) return false;
  if (letThrough()) _button.tap();
  return true;
}

bool PriceGuard::letThrough() {
  if (priceToConfirm().amount > 0) return ask(), false;
  if (!_repeats) return stage()->protectPressed(_button), true;
  // When the goods run out during a burst, its other taps do nothing. The first tap of a new burst tells what is
  // missing.
  if (_button.gray()) return _paying != stage()->burst();
  _paying = stage()->burst();
  return true;
}

void PriceGuard::ask() {
  _age = 0;
  if (_yes) return _yes->hop();
  _asked = priceToConfirm();
  _buttonPlace = _button.worldBounds().center();
  _popup = _client.scene().popups().top();
  const Strings& strings = _client.world().strings();
  const Value price =
      Value::map({{"num", GameStyle::amountText(_asked.amount)}, {"what", strings.get(_asked.id + "_Name")}});
  auto& question = make<Button>(strings.get(_asked.amount == 1 ? "Pay_SureOne" : "Pay_Sure", price));
  question.caption().setWrapWidth(_button.size().width - 24);
  question.setName("PriceQuestion").setTouchable(false).setSize(_button.size());
  question.setPosition(_button.size().width / 2, _button.size().height / 2);
  question.setScale(0.9f).run(scaleTo(0.2f, 1.08f).eased(Ease::outBack));
  offerYes();
  // Removes "Yes" with the question, also when the button is removed.
  question.atExit(_yes->bind([this] { std::exchange(_yes, nullptr)->remove(); }));
  _client.get<Audio>().play("Se_Click_Common_3");
  needUpdates(true);
}

void PriceGuard::offerYes() {
  const std::string coin = _client.world().get<RewardSystem>().getPicture({.code = _asked.id});
  Node& screen = screenLayer(_client, ScreenLayer::Scene);
  auto yes = std::make_unique<PriceAnswer>(_client.world().strings().get("Pay_Yes"), Pictures::icon(coin, 32));
  yes->placeBeside(_button, screen);
  _yes = &screen.add(std::move(yes), kAboveAll);
  _yes->setName("PriceYes");
  _yes->hop();
  // Another finger may just be coming down there, so "Yes" takes no taps for a moment.
  stage()->protect(*_yes);
  _yes->keep(_yes->tapped().connect(bind([this] { pay(); })));
  _yes->keep(stage()->tapped().connect([this] {
    const Vec2 at = stage()->lastTap().at;
    if (!_button.isNear(at) && !_yes->isNear(at)) closeQuestion();
  }));
  // In a window of another size "Yes" would belong elsewhere.
  _yes->keep(stage()->resized().connect([this] { closeQuestion(); }));
}

void PriceGuard::pay() {
  const bool isAsAsked = priceToConfirm() == _asked;
  closeQuestion();
  // What was under "Yes" takes no taps for a moment.
  stage()->protect(stage()->root());
  if (isAsAsked) _button.tap();
}

void PriceGuard::closeQuestion() {
  removeChildren();
  needUpdates(false);
}

void PriceGuard::update(float seconds) {
  // The question closes after so many seconds without a tap, or when its button has moved by so many pixels.
  constexpr float kLongestWait = 10, kSmallMove = 6;
  const bool stays = _button.shown() && (_button.worldBounds().center() - _buttonPlace).length() < kSmallMove &&
                     _client.scene().popups().top() == _popup;
  if (!stays || (_age += seconds) >= kLongestWait) return closeQuestion();
  if (priceToConfirm() == _asked) return;
  // The price has changed. The remaining taps of a burst were not meant for the new price, so they must not pay it.
  closeQuestion();
  stage()->protect(_button);
}

}  // namespace qel
