#include "qel/battle/view/RolePlusWidget.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "common/Number.h"
#include "engine/Action.h"
#include "engine/Hold.h"
#include "engine/Skin.h"
#include "engine/Stage.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/battle/core/BattleRules.h"
#include "qel/battle/view/BuffLook.h"
#include "qel/battle/view/HandCard.h"
#include "qel/battle/view/RoleHead.h"

namespace qel {

namespace {

// Pixels below the cards, from card to card, and behind the last card.
constexpr float kCardFoot = 5, kCardStep = 82, kEdge = 7;
// Where the head stands, from the left, and the first card beside it.
constexpr float kHead = 34, kFirstCard = 106;
constexpr int kMostCards = 3;
// Pixels from which on a touch is no tap any more, but a stroke or a drag.
constexpr float kStroke = 10;

/// The middle of a card's place in the panel; places count from 0.
Vec2 placeOf(int card) {
  return {kFirstCard + kCardStep * static_cast<float>(card), kCardFoot + HandCard::kSize.height / 2};
}

std::ptrdiff_t countStanding(const BattleModel& battle, const BattlePlayerModel& player) {
  return std::ranges::count_if(battle.roles(),
                               [&](const BattleRoleModel& role) { return role.owner == player.id && role.standing(); });
}

}  // namespace

RolePlusWidget::RolePlusWidget(const BattleRoleModel& role, const Context& context)
    : _roleId(role.id), _context(context) {
  setAnchor({0, 0});
  for (int i = 0; i < kMostCards; ++i) {
    _cards.push_back(&make<HandCard>(placeOf(i), context));
    _cards.back()->setName("card" + std::to_string(i + 1));
    listen(*_cards.back());
  }
  _head = &make<RoleHead>(Vec2{kHead, 50}, context);
  listen(_head->portrait());
  keep(_head->portrait().tapped().connect([this] { _context.playUnique(_roleId); }));
  _lock = &make<Sprite>();
  _lock->setTouchable(false).setVisible(false);
  _lockTime = &make<Label>("", Skin::text("number 20 outlined"));
  _lockTime->setAlign(Align::Center);
  _lockTime->setTouchable(false).setVisible(false);
  // The panel listens itself, too, because the sign of what keeps a fighter from playing lies between the cards.
  listen(*this);
  setWindows(std::max(1, role.windows));
}

float RolePlusWidget::widthFor(int cards) {
  if (cards <= 0) return 2 * kHead;
  return kFirstCard + HandCard::kSize.width / 2 + kEdge + kCardStep * static_cast<float>(cards - 1);
}

void RolePlusWidget::setWindows(int windows) {
  _windows = std::clamp(windows, 0, kMostCards);
  const float width = widthFor(_windows);
  setSize({width, kHeight});
  _head->setRoom(width);
  const float middle = (placeOf(0).x + placeOf(std::max(1, _windows) - 1).x) / 2;
  _lock->setPosition(middle, 80);
  _lockTime->setPosition(middle, 34);
  _lockTime->setFit({std::max(HandCard::kSize.width, width - kFirstCard + HandCard::kSize.width / 2), 52});
}

HandCard* RolePlusWidget::find(std::string_view id) const {
  for (HandCard* card : _cards)
    if (!card->id().empty() && card->id() == id) return card;
  return nullptr;
}

Node* RolePlusWidget::control(std::string_view name) { return name == "unique" ? &_head->portrait() : find(name); }

Vec2 RolePlusWidget::cardPlace(std::string_view id) const {
  const HandCard* card = find(id);
  return toWorld(card ? card->position() : Vec2{size().width / 2, size().height / 2});
}

int RolePlusWidget::recipeOf(std::string_view id) const {
  const HandCard* card = find(id);
  return card ? card->recipe() : 0;
}

std::unique_ptr<Node> RolePlusWidget::copyOf(std::string_view id) const {
  const HandCard* card = find(id);
  return card ? card->clone() : nullptr;
}

void RolePlusWidget::refuse(std::string_view card) {
  Node* node = control(card);
  if (!node) node = &_head->portrait();
  if (node->hasActions()) return;
  node->run(rock(3, 4));
}

void RolePlusWidget::refresh(const Moment& now) {
  const BattleRoleModel& role = now.role;
  _hasFallen = !role.standing();
  // A hero who has no cards yet gets room for as many as the others, so that nothing moves under a finger when they are
  // dealt.
  const int windows = role.windows > 0 ? role.windows : rules::cardWindows(countStanding(now.battle, now.player));
  if (!_hasFallen && windows != _windows) setWindows(windows);
  _head->refresh(now);
  const bool stiff = !now.watched && !_hasFallen && role.has(Status::Numbed);
  if (!std::exchange(_isNumbed, stiff) && stiff) _context.say("Battle_Stiff");
  deal(role.cards());
  bool isLocked = false;
  for (HandCard* card : _cards) {
    const WhyNot why = card->refresh(now);
    isLocked |= why == WhyNot::Dazed || why == WhyNot::Frozen;
  }
  showLock(role, now.battle.time, isLocked);
}

void RolePlusWidget::showLock(const BattleRoleModel& role, double time, bool isLocked) {
  _lock->setVisible(isLocked);
  _lockTime->setVisible(false);
  if (!isLocked) return;
  const std::vector<BuffSign> signs = buffSigns(role, time);
  const auto sign =
      std::ranges::find_if(signs, [](const BuffSign& one) { return one.look.rank == 0 && one.look.harmful; });
  if (sign == signs.end()) return;
  _lock->setPicture(Pictures::icon(sign->look.icon, 40));
  std::string words = _context.text("Buff_" + sign->display);
  if (sign->left > 0) words += "\n" + numberText(std::ceil(sign->left / 1000)) + " s";
  _lockTime->setText(words);
  _lockTime->setVisible(true);
}

void RolePlusWidget::protectCards() {
  for (HandCard* card : _cards) card->protect();
}

/// Cards keep their places, so that nothing jumps under the finger. New ones take the free ones in order, the cheapest
/// first.
void RolePlusWidget::deal(const std::vector<BattleRoleModel::Card>& cards) {
  const auto isFree = [&cards](const HandCard* place) {
    return std::ranges::none_of(cards, [place](const auto& card) { return card.id == place->id(); });
  };
  for (const BattleRoleModel::Card& card : cards) {
    if (find(card.id)) continue;
    const auto place = std::ranges::find_if(_cards, isFree);
    if (place == _cards.end()) break;
    (*place)->deal(card);
  }
  for (HandCard* place : _cards)
    if (isFree(place)) place->clear();
}

// --- fingers

void RolePlusWidget::listen(Node& thing) {
  keep(thing.touched().connect([this](const Node& touched, const Touch& touch) { onFinger(touched, touch); }));
  keep(onHold(thing, [this, &thing] {
    for (Finger& finger : _fingers) finger.reads |= finger.thing == &thing;
    explain();
  }));
}

HandCard* RolePlusWidget::cardOf(const Node& thing) const {
  for (HandCard* card : _cards)
    if (card == &thing) return card;
  return nullptr;
}

bool RolePlusWidget::isDealing() const {
  return std::ranges::any_of(_cards, [](const HandCard* card) { return card->visible() && card->isProtected(); });
}

bool RolePlusWidget::isCardHeld() const {
  return std::ranges::any_of(_fingers, [this](const Finger& finger) { return finger.reads || cardOf(*finger.thing); });
}

bool RolePlusWidget::isRead(const Node& thing) const {
  return std::ranges::any_of(_fingers, [&](const Finger& finger) { return finger.reads && finger.thing == &thing; });
}

/// Explains what is under the last of the resting fingers.
void RolePlusWidget::explain() {
  std::string thing;
  for (const Finger& finger : _fingers) {
    if (!finger.reads) continue;
    const HandCard* card = cardOf(*finger.thing);
    thing = card ? card->id() : "unique";
  }
  _context.explain(_roleId, thing);
}

void RolePlusWidget::onFinger(const Node& thing, const Touch& touch) {
  HandCard* card = cardOf(thing);
  const Vec2 way = touch.at - touch.start;
  if (touch.phase == Touch::Phase::Began) _fingers.push_back({touch.id, &thing});
  if (touch.phase == Touch::Phase::Moved && card && way.length() >= kStroke) card->follow(way);
  if (touch.phase != Touch::Phase::Ended && touch.phase != Touch::Phase::Canceled) return;
  const bool wasRead = isRead(thing);
  std::erase_if(_fingers, [&touch](const Finger& finger) { return finger.id == touch.id; });
  if (wasRead) explain();
  if (touch.phase == Touch::Phase::Ended) playAt(thing, touch, wasRead);
  if (card) card->returnToHand();
}

/// Plays what a finger has meant that was lifted from `thing`. The portrait itself notices taps, but not a stroke that
/// leaves it.
void RolePlusWidget::playAt(const Node& thing, const Touch& touch, bool wasRead) {
  const Vec2 way = touch.at - touch.start;
  const bool isTap = way.length() < kStroke;
  // A card that was explained can still be drawn onto the stage, but not be tapped.
  if (const HandCard* card = cardOf(thing)) {
    if (card->isProtected() || (isTap ? wasRead : way.y <= HandCard::kSize.height)) return;
    return _context.playCard(_roleId, card->id(), isTap ? std::nullopt : std::optional(touch.at));
  }
  if (wasRead) return;
  if (way.y > kStroke && (&thing == this || !thing.hits(thing.fromWorld(touch.at))))
    return _context.playUnique(_roleId);
  if (&thing != this) return;
  // The tap may be meant for a card that is still being dealt, and therefore narrow.
  const float x = fromWorld(touch.at).x;
  for (const HandCard* card : _cards)
    if (isTap && card->visible() && !card->isProtected() && std::abs(x - card->place().x) < HandCard::kSize.width / 2)
      return _context.playCard(_roleId, card->id(), std::nullopt);
}

void RolePlusWidget::draw(Renderer& renderer, const Transform& world, const Look& look) {
  PaperBrush brush(renderer, world, look, 3);
  const Rect panel{0, -14, size().width, size().height + 8};
  const bool ready = _head->isReady();
  brush.fill({panel.x, panel.y + 1.6f, panel.width, panel.height}, 10, Color::hex(ready ? 0xFFC24A : 0x5A55A8));
  brush.fill(panel, 10,
             Color::hex(_hasFallen ? 0x1F1A48
                        : ready    ? 0x4A2F6E
                                   : 0x332D7C),
             Color::hex(_hasFallen ? 0x17133A : 0x1D194C));
  brush.setWobble(0.8f);
  for (int i = 0; i < _windows; ++i) {
    const Vec2 at = placeOf(i);
    brush.fill({at.x - HandCard::kSize.width / 2, at.y - HandCard::kSize.height / 2, HandCard::kSize.width,
                HandCard::kSize.height},
               9, Color::hex(0x17133F), Color::hex(0x201B54));
  }
}

}  // namespace qel
