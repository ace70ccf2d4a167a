/*
 * Shows a hero's rage, portrait and skill text, all brought up to date by refresh(). It compares
 * each moment with the figure, the fullness and the waiting state kept from the last one, so that
 * the hero is set, the sound played and the portrait moved only on a change.
 */
#include "qel/battle/view/RoleHead.h"

#include <algorithm>
#include <utility>

#include "engine/Action.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/UniqueSkillHead.h"

namespace qel {

// The context is kept by reference and must outlive the head.
RoleHead::RoleHead(Vec2 place, const RolePlusWidget::Context& context) : _place(place), _context(context) {
  _rage = &make<Bar>(Bar::Kind::Rage);
  _rage->setTouchable(false).setSize({52, 12}).setPosition(place.x, 112);
  _portrait = &make<UniqueSkillHead>();
  _portrait->setName("unique").setPosition(place);
  _words =
      &make<Label>("", TextStyle{.font = Font::Title, .size = 18, .color = Color::hex(0xFFDD8C), .outlineWidth = 3});
  _words->setTouchable(false).setVisible(false).setPosition(place.x - 4, 138);
}

Node& RoleHead::portrait() { return *_portrait; }

bool RoleHead::isReady() const { return _portrait->ready(); }

void RoleHead::setRoom(float width) { _words->setFit({width, 24}); }

void RoleHead::refresh(const RolePlusWidget::Moment& now) {
  const BattleRoleModel& role = now.role;
  if (role.figure != _figure) _portrait->setHero(_figure = role.figure);
  // The highest percentage shown for rage that isn't full, because 95 would look full.
  constexpr double kNearly = 85;
  // Rage of 0.5 shows 50 and 0.95 shows 85; 100 appears only when uniqueReady() holds.
  _rage->setPercent(static_cast<float>(role.uniqueReady() ? 100 : std::min(kNearly, 100 * role.rage())));
  const WhyNot why = whyNotUnique(now.battle, now.player, role);
  const bool isFull = !now.isDark(*_portrait) && role.uniqueReady() && why != WhyNot::Dazed && why != WhyNot::Frozen &&
                      why != WhyNot::Silenced;
  // The exchange stands first so that a fall is stored, too. The sound therefore plays again when,
  // say, a daze ends with the rage still full.
  if (!std::exchange(_isFull, isFull) && isFull) _context.play("flair_full");
  // Rage may be full at a moment in which no unique skill can be played.
  const bool isReady = isFull && isPlayable(why);
  _portrait->setReady(isReady);
  _portrait->setCalm(now.cardsFirst);
  _portrait->setGray(!role.standing());
  const BattlePlayerModel* acting = now.battle.comboPlayer();
  // While another player's combo runs, the text gives the cost of interrupting it instead.
  const bool interrupts = acting && acting != &now.player, isWaiting = now.battle.isWaiting(role.id, {});
  _words->setVisible(isReady);
  if (isReady)
    _words->setText(interrupts ? _context.interrupt(role.interruptCost)
                               : _context.text(isWaiting ? "Battle_ShowpieceTapped" : "Battle_Showpiece"));
  // Both targets are absolute, so repeated taps can't make the portrait drift.
  if (std::exchange(_isWaiting, isWaiting) != isWaiting)
    _portrait->run(qel::moveTo(0.12f, isWaiting ? _place + RolePlusWidget::kLift : _place).eased(Ease::outBack));
}

}  // namespace qel
