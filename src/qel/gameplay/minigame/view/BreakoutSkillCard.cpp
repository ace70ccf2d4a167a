/*
 * Keeps a skill card's look in step with three conditions: the opening wait, the energy at hand
 * and whether the card is in use. The first two are combined in refreshDisabled, while willBeUsed
 * freezes the result until comeBack works it out again.
 */
#include "qel/gameplay/minigame/view/BreakoutSkillCard.h"

#include <cmath>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Pictures.h"
#include "engine/widgets/SkillCardWidget.h"
#include "engine/widgets/Sprite.h"

namespace qel {
namespace {

constexpr const char* kNoPicture = "asset/heros/Model_H001/tx_portraitpic_Model_H001.png";

}  // namespace

BreakoutSkillCard::BreakoutSkillCard(Client& client, Node& view, Data info)
    : BaseWidget(client, view), _card(dynamic_cast<SkillCardWidget&>(view)) {
  const auto skill = world().config().requireRow<"Skill">(info.skillId);
  // The config counts in thousandths: 2500 becomes 2.5, which the card shows as 3, while
  // doEnergyChanged compares the exact 2.5.
  _cost = skill["Cost"].number() / 1000;
  const std::string picture = skill["Image"].text();
  _card.setPicture(Pictures::get(Pictures::exists(picture) ? picture : kNoPicture));
  _card.setCost(static_cast<int>(std::ceil(_cost)));
  addStars();
  const auto activate = [this] {
    _active = true;
    refreshDisabled();
  };
  info.activeTime > 0 ? after(info.activeTime, activate) : activate();
}

/// Draws three stars at the lower edge of the card.
void BreakoutSkillCard::addStars() {
  constexpr float kStar = 26, kStep = 24, kFoot = 8;
  for (int place = -1; place <= 1; ++place) {
    Node& star = _card.add(std::make_unique<Sprite>(Pictures::icon("star", kStar)), 1);
    star.setSize({kStar, kStar}).setPosition(_card.size().width / 2 + kStep * static_cast<float>(place), kFoot);
  }
}

void BreakoutSkillCard::doEnergyChanged(double energy) {
  _isEnough = _cost <= energy;
  refreshDisabled();
}

void BreakoutSkillCard::refreshDisabled() {
  // Energy changes are still noted in `_isEnough` during use, and comeBack catches up with them.
  if (_inUse) return;
  _isDisabled = !_isEnough || !_active;
  _card.setPayable(!_isDisabled);
}

void BreakoutSkillCard::willBeUsed() {
  _inUse = true;
  _card.run(together({scaleTo(0.2f, 1.1f), fadeTo(0.2f, 100)}));
}

void BreakoutSkillCard::comeBack() {
  if (!std::exchange(_inUse, false)) return;
  // Without this, a fade still running would go on changing the opacity restored below.
  _card.stopActions();
  _card.setScale(0.8f).setOpacity(255);
  _card.run(scaleTo(0.15f, 1).eased(Ease::outBack));
  refreshDisabled();
}

}  // namespace qel
