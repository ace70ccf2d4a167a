#include "qel/battle/view/HandCard.h"

#include <algorithm>
#include <utility>

#include "engine/Action.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"
#include "engine/widgets/Sprite.h"

namespace qel {

namespace {

// Marks the action that moves the card to its place.
constexpr int kWayTag = 1;
// The z order of a card that a finger draws out of the hand, over the other cards.
constexpr int kDrawn = 10;

}  // namespace

HandCard::HandCard(Vec2 place, const RolePlusWidget::Context& context)
    : SkillCardWidget(kSize), _place(place), _context(context) {
  setPosition(place).setVisible(false);
  _star = &make<Sprite>(Pictures::icon("star", 24));
  _star->setName("star").setPosition(kSize.width - 9, 11).setTouchable(false).setVisible(false);
  _star->run(repeatForever(swell(0.6f)));
  _seal = &make<Sprite>(Pictures::icon("lock", 40));
  _seal->setPosition(kSize.width / 2, kSize.height / 2 - 4).setTouchable(false).setVisible(false);
  _backSign = &make<Sprite>(Pictures::icon("encore", 60));
  _backSign->setName("encore").setPosition(_seal->position()).setTouchable(false).setVisible(false);
}

void HandCard::deal(const BattleRoleModel::Card& card) {
  _id = card.id;
  setPicture(_context.pictureOf(card.skill));
  setPattern(_context.patternOf(card.skill));
  stopActions();
  setPosition(_place).setScale({0, 1});
  run(scaleTo(0.22f, 1).eased(Ease::outBack));
  _backSign->stopActions();
  _backSign->setVisible(card.isBroughtBack).setOpacity(255).setRotation(0);
  if (card.isBroughtBack) _backSign->run(sequence({rotateBy(0.6f, 360).eased(Ease::outBack), fadeOut(0.3f), hide()}));
  // The rest of a burst of taps isn't meant for a card that comes only now.
  protect();
}

void HandCard::protect() {
  if (stage()) stage()->protect(*this);
}

bool HandCard::isProtected() const { return stage() && stage()->isProtected(*this); }

WhyNot HandCard::refresh(const RolePlusWidget::Moment& now) {
  const BattleRoleModel::Card* card = now.role.card(_id);
  if (!now.role.standing() || !card || card->status != CardStatus::Normal) {
    setVisible(false);
    return WhyNot::Nothing;
  }
  const WhyNot why = whyNotCard(now.battle, now.player, now.role, *card);
  const int cost = costNow(now.role, *card);
  setCost(cost);
  setRaised(cost > card->cost);
  _seal->setVisible(card->seals > 0);
  const bool possible = !now.isDark(*this) && why == WhyNot::Nothing;
  if (std::exchange(_isTooExpensive, why == WhyNot::Energy) && possible) _context.play("card_ready");
  // A card that takes no tap yet doesn't look playable.
  setPayable(!now.isDark(*this) && isPlayable(why) && !isProtected());
  setVisible(true);
  const bool isWaiting = now.battle.isWaiting(now.role.id, _id);
  if (std::exchange(_isWaiting, isWaiting) != isWaiting) moveToPlace();
  const BattlePlayerModel::Combo& combo = now.player.combo;
  const int recipe = recipeWith(combo, cost);
  _recipe = possible && std::ranges::count(now.recipes, recipe) > 0 ? recipe : 0;
  _star->setVisible(_recipe > 0);
  // During the perfect zone all playable cards are a little larger.
  const bool leans =
      possible && combo.running && gradeAt(now.battle, now.player, now.battle.tapTime()) == ComboGrade::Perfect;
  if (!hasActions()) setScale(leans ? 1.08f : 1.0f);
  return why;
}

void HandCard::follow(Vec2 way) {
  setPosition(_place + way);
  setZ(kDrawn);
}

void HandCard::returnToHand() {
  if (z() != kDrawn) return;
  setZ(0);
  moveToPlace();
}

/// Moves the card to its place; one that was tapped and is still to be played stands out of the hand.
void HandCard::moveToPlace() {
  stopActionsByTag(kWayTag);
  run(qel::moveTo(0.12f, _isWaiting ? _place + RolePlusWidget::kLift : _place).eased(Ease::outBack).tagWith(kWayTag));
}

}  // namespace qel
