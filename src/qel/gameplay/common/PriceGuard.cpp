#include "qel/gameplay/common/PriceGuard.h"

#include <algorithm>
#include <utility>

#include "config/Strings.h"
#include "engine/Action.h"
#include "engine/TapMemory.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "qel/base/Client.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Item.h"
#include "qel/utils/Audio.h"
#include "qel/utils/LocalStorage.h"

namespace qel {
namespace {

// Nobody has read a question that is younger. Hasty people tap once a second, too.
constexpr float kReading = 1.1f;
// What a payment brought has been seen after this time, and whether to pay again can be decided after that one.
constexpr float kSeeing = 0.5f, kDecision = 2;
// It lights up then.
constexpr float kDark = -45;

void addPrices(const Node& node, Amounts& prices) {
  if (!node.visible()) return;
  if (const auto* price = std::any_cast<Amount>(&node.userData); price && !price->id.empty()) prices.push_back(*price);
  for (const auto& child : node.children()) addPrices(*child, prices);
}

/// It comes back with the next fight or by itself, and many small steps take it.
bool isChange(const Amount& one) { return one.id == CurrencyIdKind::kGold || one.id == CurrencyIdKind::kSkillPoint; }
bool takesChange(const Amounts& price) { return std::ranges::all_of(price, isChange); }

std::string inWords(World& world, const Amounts& prices) {
  std::string words;
  for (const Amount& price : prices) {
    // These have a name for many.
    const bool currency = price.id.starts_with("IR_");
    words += (words.empty() ? "" : " + ") + GameStyle::amountText(price.amount) + (currency ? " " : " × ") +
             Item(world, price.id).getName();
  }
  return words;
}

}  // namespace

void PriceGuard::cover(Client& client, Button& button) {
  if (!on(button)) button.make<PriceGuard>(client, button).setAnchor({0, 0}).setPosition(0, 0).setZ(1000);
}

void PriceGuard::cover(Client& client, Button& button, Amounts price) {
  cover(client, button);
  on(button)->_named = std::move(price);
}

void PriceGuard::coverStep(Client& client, Button& button, Amounts price) {
  cover(client, button, std::move(price));
  on(button)->_isStep = true;
}

void PriceGuard::askAlways(Button& button, bool asks) {
  if (PriceGuard* guard = on(button)) guard->_asksAlways = asks;
}

void PriceGuard::leaveAsking(Button& button) {
  if (PriceGuard* guard = on(button)) guard->_asksNever = true;
}

PriceGuard* PriceGuard::on(const Node& button) {
  for (const auto& child : button.children())
    if (auto* guard = dynamic_cast<PriceGuard*>(child.get())) return guard;
  return nullptr;
}

Amounts PriceGuard::price() const {
  Amounts prices = _named;
  for (const auto& child : _button.children()) addPrices(*child, prices);
  return merged(prices);
}

/// Where the device keeps that this button was free when it was last tapped.
std::string PriceGuard::freeKey() const { return "free." + pathOf(_button); }

void PriceGuard::noteFree(bool free) {
  if (_client.storage().boolean(freeKey()) != free) _client.storage().set(freeKey(), free);
}

/// The finger was here already, and paid nothing or less. Prisms are also asked for where the button was free last.
bool PriceGuard::isNew(const Amounts& price) const {
  const bool prisms = std::ranges::find(price, CurrencyIdKind::kDiamond, &Amount::id) != price.end();
  if (prisms && _client.storage().boolean(freeKey())) return true;
  const TapMemory::Tap* last = TapMemory::of(*stage()).last();
  if (!last || !isNear(last->at)) return false;
  const Paid* paid = lastPaid();
  if (_isStep) return paid && takesChange(paid->price) && !takesChange(price);
  return !paid || std::ranges::any_of(price, [paid](const Amount& one) {
    // Each step of a row takes a little more than the one before.
    const int rise = isChange(one) ? 2 : 1;
    return std::ranges::none_of(
        paid->price, [&](const Amount& before) { return before.id == one.id && before.amount * rise >= one.amount; });
  });
}

/// What the last tap paid, if it fell here.
const PriceGuard::Paid* PriceGuard::lastPaid() const {
  const TapMemory::Tap* last = TapMemory::of(*stage()).last();
  return last && isNear(last->at) ? std::any_cast<Paid>(&last->did) : nullptr;
}

/// Nobody decides so quickly to pay once more.
bool PriceGuard::isHurried() const { return lastPaid() && TapMemory::of(*stage()).quiet() < kDecision; }

bool PriceGuard::isHurried(const Node& node) {
  const Node* button = &node;
  while (button && !dynamic_cast<const Button*>(button)) button = button->parent();
  const PriceGuard* guard = button ? on(*button) : nullptr;
  return guard && guard->isHurried() && !guard->price().empty();
}

/// A thumb never falls twice on the same spot.
bool PriceGuard::isNear(Vec2 at) const {
  constexpr float kThumb = 14;
  const Size size = _button.size();
  return Rect{-kThumb, -kThumb, size.width + 2 * kThumb, size.height + 2 * kThumb}.contains(_button.fromWorld(at));
}

bool PriceGuard::tooSoon() const {
  return !_asked.empty() && std::min(_age, TapMemory::of(*stage()).quiet()) < kReading;
}

bool PriceGuard::hits(Vec2 point) const { return _button.hits(point); }

bool PriceGuard::onTouch(const Touch& touch) {
  if (touch.phase == Touch::Phase::Began) {
    if (!_button.enabled() || _asksNever) return false;
    const Amounts now = price();
    if (now.empty()) {
      noteFree(true);
      return false;
    }
    // Nothing will be paid: the button says what is missing.
    if (!_client.world().get<Bag>().covers(now)) return forget(), false;
    // Who hammers on it reads nothing.
    if (tooSoon()) return _age = 0, true;
    if (_asked.empty()) {
      _asks = _asksAlways || isNew(now) || (!_isStep && !takesChange(now) && isHurried());
      if (_asks) return true;
      // Counted from the payment: whoever goes on tapping goes on, step by step.
      if (const Paid* paid = lastPaid(); paid && _client.clock().seconds() - paid->at < kSeeing) {
        TapMemory::of(*stage()).notes[touch.id] = *paid;
        return true;
      }
    }
    forget();
    noteFree(false);
    TapMemory::of(*stage()).notes[touch.id] = Paid{now, _client.clock().seconds()};
    return false;
  }
  if (touch.phase == Touch::Phase::Ended && std::exchange(_asks, false) && isNear(touch.at)) ask();
  return true;
}

bool PriceGuard::onKey(Key key) {
  if (key != Key::Enter || _button.rank() != Button::Rank::Main || !_button.enabled() || _asksNever) return false;
  if (price().empty() || !_client.world().get<Bag>().covers(price())) return false;
  if (tooSoon()) return _age = 0, true;
  if (_asked.empty()) return ask(), true;
  forget();
  noteFree(false);
  return false;
}

void PriceGuard::ask() {
  _asked = price();
  _age = 0;
  const Size size = _button.size();
  setSize(size);
  auto& paper = make<Panel>("tag");
  paper.setName("PriceQuestion").setTouchable(false);
  paper.setSize(size).setPosition(size.width / 2, size.height / 2);
  const std::string words =
      _client.world().strings().get("Pay_Sure", Value::map({{"price", inWords(_client.world(), _asked)}}));
  auto& label = paper.make<Label>(words, Skin::text("heading 22 center"));
  label.setAlign(Align::Center);
  label.setWrapWidth(size.width - 16);
  label.setFit({size.width - 16, size.height - 10});
  label.setPosition(size.width / 2, size.height / 2);
  paper.setBrightness(kDark).setScale(0.9f).run(scaleTo(0.2f, 1.08f).eased(Ease::outBack));
  _client.get<Audio>().play("Se_Click_Common_3");
  needUpdates(true);
}

void PriceGuard::forget() {
  if (_asked.empty()) return;
  _asked.clear();
  removeChildren();
  needUpdates(false);
}

void PriceGuard::update(float seconds) {
  _age += seconds;
  child("PriceQuestion").setBrightness(tooSoon() ? kDark : 0);
  const TapMemory::Tap* last = TapMemory::of(*stage()).last();
  if (price() != _asked || (last && !isNear(last->at))) forget();
}

}  // namespace qel
