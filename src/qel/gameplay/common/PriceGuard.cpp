#include "qel/gameplay/common/PriceGuard.h"

#include <algorithm>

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
// It lights up then.
constexpr float kDark = -45;

void addPrices(const Node& node, Amounts& prices) {
  if (!node.visible()) return;
  if (const auto* price = std::any_cast<Amount>(&node.userData); price && !price->id.empty()) prices.push_back(*price);
  for (const auto& child : node.children()) addPrices(*child, prices);
}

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
  for (const auto& child : button.children())
    if (dynamic_cast<PriceGuard*>(child.get())) return;
  button.make<PriceGuard>(client, button).setAnchor({0, 0}).setPosition(0, 0).setZ(1000);
}

Amounts PriceGuard::price() const {
  Amounts prices;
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
  const auto& last = TapMemory::of(*stage()).last;
  if (!last || !isNear(last->at)) return false;
  const auto* paid = std::any_cast<Amounts>(&last->did);
  return std::ranges::any_of(price, [paid](const Amount& one) {
    return !paid || std::none_of(paid->begin(), paid->end(), [&one](const Amount& before) {
      return before.id == one.id && before.amount >= one.amount;
    });
  });
}

/// A thumb never falls twice on the same spot.
bool PriceGuard::isNear(Vec2 at) const {
  constexpr float kThumb = 14;
  const Size size = _button.size();
  return Rect{-kThumb, -kThumb, size.width + 2 * kThumb, size.height + 2 * kThumb}.contains(_button.fromWorld(at));
}

bool PriceGuard::tooSoon() const { return !_asked.empty() && _age < kReading; }

bool PriceGuard::hits(Vec2 point) const { return _button.hits(point); }

bool PriceGuard::onTouch(const Touch& touch) {
  if (touch.phase == Touch::Phase::Began) {
    if (!_button.enabled()) return false;
    const Amounts now = price();
    if (now.empty()) {
      noteFree(true);
      return false;
    }
    // Who hammers on it reads nothing.
    if (tooSoon()) return _age = 0, true;
    if (_asked.empty() && isNew(now)) return true;
    forget();
    noteFree(false);
    TapMemory::of(*stage()).notes[touch.id] = now;
    return false;
  }
  if (touch.phase == Touch::Phase::Ended && _asked.empty() && isNear(touch.at)) ask();
  return true;
}

bool PriceGuard::onKey(Key key) {
  if (key != Key::Enter || _button.rank() != Button::Rank::Main || !_button.enabled() || price().empty()) return false;
  if (tooSoon()) return _age = 0, true;
  if (_asked.empty()) {
    // Only a tap that is still to come ends the question.
    TapMemory::of(*stage()).last.reset();
    return ask(), true;
  }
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
  const auto& last = TapMemory::of(*stage()).last;
  if (price() != _asked || (last && !isNear(last->at))) forget();
}

}  // namespace qel
