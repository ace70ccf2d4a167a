#include "qel/battle/view/RolePlusWidget.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "common/Number.h"
#include "engine/Action.h"
#include "engine/Hold.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Sprite.h"
#include "qel/battle/core/BattleRules.h"
#include "qel/battle/view/BuffLook.h"

namespace qel {

namespace {

constexpr Size kSkillCard{78, 118};
constexpr float kCardFoot = 5, kCardStep = 82, kEdge = 7;
// Where the head stands, from the left, and the first card beside it.
constexpr float kHead = 34, kFirstCard = 106;
constexpr int kMostCards = 3;
// So far is no tap any more, but a stroke or a drag.
constexpr float kStroke = 10;
// Seconds from what an eye sees to a tap.
constexpr float kReaction = 0.4f;
constexpr int kShakeTag = 1;
constexpr Vec2 kHeadPlace{kHead, 50}, kLift{0, 14};

std::ptrdiff_t countStanding(const BattleModel& battle, const BattlePlayerModel& player) {
  return std::ranges::count_if(battle.roles(),
                               [&](const BattleRoleModel& role) { return role.owner == player.id && role.standing(); });
}

/// What comes next stands out of the hand.
void lift(Node& thing, bool& isUp, bool up, Vec2 place) {
  if (std::exchange(isUp, up) != up) thing.run(moveTo(0.12f, up ? place + kLift : place).eased(Ease::outBack));
}

}  // namespace

RolePlusWidget::RolePlusWidget(const BattleRoleModel& role, const Listener& listener)
    : _roleId(role.id), _listener(listener) {
  setAnchor({0, 0});
  addSlots();
  _flair = &make<Bar>(Bar::Kind::Flair);
  _flair->setTouchable(false);
  _portrait = &make<Showpiece>(role.figure);
  _portrait->setName("unique");
  _figure = role.figure;
  _ready =
      &make<Label>("", TextStyle{.font = Font::Title, .size = 18, .color = Color::hex(0xFFDD8C), .outlineWidth = 3});
  _ready->setTouchable(false).setVisible(false);
  _lock = &make<Sprite>();
  _lock->setTouchable(false).setVisible(false);
  _lockTime = &make<Label>("", Skin::text("number 20 outlined"));
  _lockTime->setAlign(Align::Center);
  _lockTime->setTouchable(false).setVisible(false);
  listen();
  setWindows(std::max(1, role.windows));
}

void RolePlusWidget::addSlots() {
  for (std::size_t i = 0; i < kMostCards; ++i) {
    SkillCardWidget& card = make<SkillCardWidget>(kSkillCard);
    card.setName("card" + std::to_string(i + 1)).setPosition(slotPlace(i)).setVisible(false);
    Node& star = card.make<Sprite>(Pictures::icon("star", 24));
    star.setPosition(kSkillCard.width - 9, 11).setTouchable(false).setVisible(false);
    star.run(repeatForever(swell(0.6f)));
    Sprite& seal = card.make<Sprite>(Pictures::icon("lock", 40));
    seal.setPosition(kSkillCard.width / 2, kSkillCard.height / 2 - 4).setTouchable(false).setVisible(false);
    _slots.push_back({&card, &star, &seal, {}});
  }
}

void RolePlusWidget::listen() {
  for (Slot& slot : _slots) {
    keep(slot.card->touched().connect([this, &slot](Node&, const Touch& touch) { onCardTouch(slot, touch); }));
    keep(onHold(*slot.card, [this, &slot] {
      _read = slot.card;
      _listener.explain(_roleId, slot.id);
    }));
  }
  keep(_portrait->tapped().connect([this] { _listener.playUnique(_roleId); }));
  // The sign of what keeps a fighter from playing lies between the cards.
  for (Node* node : {static_cast<Node*>(_portrait), static_cast<Node*>(this)}) {
    keep(onHold(*node, [this, node] {
      _read = node;
      _held = true;
      _listener.explain(_roleId, "unique");
    }));
    keep(node->touched().connect([this](Node& touched, const Touch& touch) {
      const bool ends = touch.phase == Touch::Phase::Ended || touch.phase == Touch::Phase::Canceled;
      if (ends && endReading(touched)) _held = false;
    }));
  }
}

float RolePlusWidget::widthFor(int cards) {
  if (cards <= 0) return 2 * kHead;
  return kFirstCard + kSkillCard.width / 2 + kEdge + kCardStep * static_cast<float>(cards - 1);
}

void RolePlusWidget::setWindows(int windows) {
  _windows = std::clamp(windows, 0, kMostCards);
  const float width = widthFor(_windows);
  setSize({width, kHeight});
  _portrait->setPosition(kHeadPlace);
  _flair->setSize({2 * kHead - 16, 12}).setPosition(kHead, 112);
  // Over the face that it speaks of.
  _ready->setFit({width, 24});
  _ready->setPosition(kHead - 4, 138);
  const float middle = (slotPlace(0).x + slotPlace(static_cast<std::size_t>(std::max(1, _windows)) - 1).x) / 2;
  _lock->setPosition(middle, 80);
  _lockTime->setPosition(middle, 34);
  _lockTime->setFit({std::max(kSkillCard.width, width - kFirstCard + kSkillCard.width / 2), 52});
  for (std::size_t i = 0; i < _slots.size(); ++i) _slots[i].card->setPosition(slotPlace(i));
}

Vec2 RolePlusWidget::slotPlace(std::size_t index) const {
  return {kFirstCard + kCardStep * static_cast<float>(index), kCardFoot + kSkillCard.height / 2};
}

const RolePlusWidget::Slot* RolePlusWidget::find(std::string_view card) const {
  for (const Slot& slot : _slots)
    if (!slot.id.empty() && slot.id == card) return &slot;
  return nullptr;
}

Node* RolePlusWidget::control(std::string_view name) {
  if (name == "unique") return _portrait;
  const Slot* slot = find(name);
  return slot ? slot->card : nullptr;
}

Vec2 RolePlusWidget::cardPlace(std::string_view card) const {
  const Slot* slot = find(card);
  return toWorld(slot ? slot->card->position() : Vec2{size().width / 2, size().height / 2});
}

std::unique_ptr<Node> RolePlusWidget::copyOf(std::string_view card) const {
  const Slot* slot = find(card);
  return slot ? slot->card->clone() : nullptr;
}

void RolePlusWidget::refuse(std::string_view card) {
  Node* node = control(card);
  if (!node) node = _portrait;
  if (node->hasActions()) return;
  node->run(rock(3, 4).tagWith(kShakeTag));
}

void RolePlusWidget::refresh(const BattleModel& battle, const BattlePlayerModel& player, const BattleRoleModel& role,
                             const Moment& moment) {
  _lying = !role.standing();
  // Whoever has no cards yet gets as many as the others, and nothing moves under a finger when they are dealt.
  const int windows = role.windows > 0 ? role.windows : rules::cardWindows(countStanding(battle, player));
  if (!_lying && windows != _windows) setWindows(windows);
  refreshPortrait(battle, player, role, moment);
  const bool stiff = !moment.watched && !_lying && role.has(Status::Numbed);
  if (!std::exchange(_stiff, stiff) && stiff) _listener.say("Battle_Stiff");
  deal(role.cards());
  bool isLocked = false;
  for (Slot& slot : _slots) {
    const WhyNot why = refreshCard(slot, battle, player, role, moment);
    isLocked |= why == WhyNot::Dizzy || why == WhyNot::Frozen;
  }
  showLock(role, battle.time, isLocked);
}

void RolePlusWidget::refreshPortrait(const BattleModel& battle, const BattlePlayerModel& player,
                                     const BattleRoleModel& role, const Moment& moment) {
  if (role.figure != _figure) _portrait->setHero(_figure = role.figure);
  // Else 95 percent would look like a full one.
  constexpr double kNearly = 85;
  _flair->setPercent(static_cast<float>(role.uniqueReady() ? 100 : std::min(kNearly, 100 * role.flair())));
  const WhyNot why = whyNotUnique(battle, player, role);
  const bool full = !moment.isDark(*_portrait) && role.uniqueReady() && why != WhyNot::Dizzy && why != WhyNot::Frozen &&
                    why != WhyNot::Hushed;
  if (full && !_full) _listener.play("flair_full");
  _full = full;
  // Full, but not in time for this moment. Grey is who has folded.
  _rests = full && !comes(why);
  _portrait->setReady(full && !_rests);
  _portrait->setCalm(moment.cardsFirst);
  _portrait->setGray(_lying);
  _ready->setVisible(full && !_rests);
  const BattlePlayerModel* acting = battle.comboPlayer();
  const bool breaks = acting && acting != &player;
  const bool isTapped = battle.isPromised(role.id, {});
  const char* state = isTapped ? "Battle_ShowpieceTapped" : "Battle_Showpiece";
  if (full) _ready->setText(breaks ? _listener.interrupt : _listener.text(state));
  lift(*_portrait, _promised, isTapped, kHeadPlace);
}

WhyNot RolePlusWidget::refreshCard(Slot& slot, const BattleModel& battle, const BattlePlayerModel& player,
                                   const BattleRoleModel& role, const Moment& moment) {
  const BattleRoleModel::Card* card = role.card(slot.id);
  if (_lying || !card || card->status != CardStatus::Normal) {
    slot.card->setVisible(false);
    return WhyNot::Nothing;
  }
  const WhyNot why = whyNotCard(battle, player, role, *card);
  const int cost = costNow(role, *card);
  slot.card->setCost(cost);
  slot.card->setRaised(cost > card->cost);
  slot.seal->setVisible(card->seals > 0);
  const bool possible = !moment.isDark(*slot.card) && why == WhyNot::Nothing;
  if (slot.dear && possible) _listener.play("card_ready");
  slot.dear = why == WhyNot::Energy;
  // A new one is dealt as it will lie there.
  slot.card->setPayable(!moment.isDark(*slot.card) && comes(why));
  slot.card->setVisible(true);
  lift(*slot.card, slot.promised, battle.isPromised(role.id, slot.id),
       slotPlace(static_cast<std::size_t>(&slot - _slots.data())));
  slot.recipe->setVisible(possible && std::ranges::count(moment.recipes, recipeWith(player.combo, cost)) > 0);
  // The moment to go on: every card that can leans forward.
  const bool now = possible && player.combo.running && gradeAt(player.combo, battle.tapTime()) == ComboGrade::Perfect;
  if (!slot.card->hasActions()) slot.card->setScale(now ? 1.08f : 1.0f);
  return why;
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
  std::string words = _listener.text("Buff_" + sign->display);
  if (sign->left > 0) words += "\n" + numberText(std::ceil(sign->left / 1000)) + " s";
  _lockTime->setText(words);
  _lockTime->setVisible(true);
}

/// A finger that comes down at once meant what lay there before.
void RolePlusWidget::letBeSeen(SkillCardWidget& card) {
  card.setTouchable(false);
  card.run(sequence({delay(kReaction), call([&card] { card.setTouchable(true); })}));
}

void RolePlusWidget::letCardsBeSeen() {
  for (Slot& slot : _slots)
    if (slot.card->touchable()) letBeSeen(*slot.card);
}

/// Cards keep their slots, so that nothing jumps under the finger. New ones take the free ones in order, the cheapest
/// first.
void RolePlusWidget::deal(const std::vector<BattleRoleModel::Card>& cards) {
  const auto isFree = [&cards](const Slot& slot) {
    return std::ranges::none_of(cards, [&slot](const auto& card) { return card.id == slot.id; });
  };
  for (const BattleRoleModel::Card& card : cards) {
    if (find(card.id)) continue;
    const auto slot = std::ranges::find_if(_slots, isFree);
    if (slot == _slots.end()) break;
    const bool replaces = !slot->id.empty();
    slot->id = card.id;
    SkillCardWidget& dealt = *slot->card;
    dealt.setPicture(_listener.pictureOf(card.skill));
    dealt.setPattern(_listener.patternOf(card.skill));
    dealt.stopActions();
    dealt.setPosition(slotPlace(static_cast<std::size_t>(slot - _slots.begin()))).setScale({0, 1});
    dealt.run(scaleTo(0.22f, 1).eased(Ease::outBack));
    dealt.setTouchable(true);
    if (replaces) letBeSeen(dealt);
  }
  for (Slot& slot : _slots)
    if (isFree(slot)) slot.id.clear();
}

bool RolePlusWidget::endReading(const Node& thing) {
  if (_read != &thing) return false;
  _read = nullptr;
  _listener.explain(_roleId, "");
  return true;
}

void RolePlusWidget::onCardTouch(Slot& slot, const Touch& touch) {
  const std::size_t index = static_cast<std::size_t>(&slot - _slots.data());
  _held = touch.phase == Touch::Phase::Began || touch.phase == Touch::Phase::Moved;
  const Vec2 way = touch.at - touch.start;
  if (touch.phase == Touch::Phase::Moved && way.length() >= kStroke) {
    slot.card->setPosition(slotPlace(index) + way);
    slot.card->setZ(10);
    return;
  }
  if (touch.phase != Touch::Phase::Ended && touch.phase != Touch::Phase::Canceled) return;
  const bool read = endReading(*slot.card);
  slot.card->setZ(0);
  const bool dragged = way.length() >= kStroke;
  const bool played =
      touch.phase == Touch::Phase::Ended && slot.card->touchable() && (dragged ? way.y > kSkillCard.height : !read);
  if (played) _listener.playCard(_roleId, slot.id, dragged ? std::optional(touch.at) : std::nullopt);
  if (dragged) slot.card->run(qel::moveTo(0.14f, slotPlace(index)).eased(Ease::outBack));
}

bool RolePlusWidget::onTouch(const Touch& touch) {
  const Vec2 way = touch.at - touch.start;
  const bool read = _read == this;
  Node::onTouch(touch);
  if (touch.phase != Touch::Phase::Ended || read) return true;
  if (way.y > kStroke) _listener.playUnique(_roleId);
  // A card that is just being dealt is still narrow.
  const Vec2 at = fromWorld(touch.at);
  for (std::size_t i = 0; i < _slots.size() && way.length() < kStroke; ++i) {
    const SkillCardWidget& card = *_slots[i].card;
    if (card.visible() && card.touchable() && std::abs(at.x - slotPlace(i).x) < kSkillCard.width / 2)
      _listener.playCard(_roleId, _slots[i].id, std::nullopt);
  }
  return true;
}

void RolePlusWidget::draw(Renderer& renderer, const Transform& world, const Look& look) {
  PaperBrush brush(renderer, world, look, 3);
  const Rect panel{0, -14, size().width, size().height + 8};
  const bool ready = _portrait->ready() && !_rests;
  brush.fill({panel.x, panel.y + 1.6f, panel.width, panel.height}, 10, Color::hex(ready ? 0xFFC24A : 0x5A55A8));
  brush.fill(panel, 10,
             Color::hex(_lying  ? 0x1F1A48
                        : ready ? 0x4A2F6E
                                : 0x332D7C),
             Color::hex(_lying ? 0x17133A : 0x1D194C));
  brush.setWobble(0.8f);
  for (int i = 0; i < _windows; ++i) {
    const Vec2 at = slotPlace(static_cast<std::size_t>(i));
    brush.fill({at.x - kSkillCard.width / 2, at.y - kSkillCard.height / 2, kSkillCard.width, kSkillCard.height}, 9,
               Color::hex(0x17133F), Color::hex(0x201B54));
  }
}

}  // namespace qel
