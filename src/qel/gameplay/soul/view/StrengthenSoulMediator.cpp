/*
 * Shows a hero's combat and soul slots and leads to the popups where a slot is filled or its soul
 * is handled. enterWithData finds the hero, sets up the handlers, asks for the souls and draws
 * what is already known; each later synchronization of the player's data, and each return to this
 * view, draws it again through refresh. The slot lines are created on the first drawing and
 * reused, so only their contents change. A tap keeps just the slot's id and reads its state anew.
 */
#include "qel/gameplay/soul/view/StrengthenSoulMediator.h"

#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/FittingFigure.h"
#include "qel/gameplay/common/StrengthWidget.h"
#include "qel/gameplay/develop/HeroSoulSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroNumbers.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/gameplay/develop/model/soul/HeroSoulItem.h"
#include "qel/gameplay/develop/model/soul/HeroSoulSlot.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/soul/controller/SoulOffer.h"
#include "qel/gameplay/soul/view/SoulPopups.h"

namespace qel {

void StrengthenSoulMediator::enterWithData(const HeroSouls& data) {
  _heroId = get<HeroSystem>().getOwnHero(data.heroId);
  // Without an own hero there is nothing to draw, and refresh would follow a null pointer. Leaving
  // is put off with a zero delay, so the view is not dismissed in the middle of entering.
  if (_heroId.empty()) return after(0, [this] { dismiss(); });
  constexpr float kHeight = 300;
  child("wall.hero").add(fittingFigure(_heroId, kHeight, 2.0f));
  _strength = &bindWidget<StrengthWidget>("card.strength");
  setText("card.name", get<HeroSystem>().getHeroName(_heroId).name);
  onTap("btn_back", [this] { dismiss(); });
  onTap("card.btn_temple", [this] {
    if (const auto unlock = SystemKeeper(world()).isUnlock("Soul_Temple"); !unlock) return showTip(unlock.tip);
    push(kHeroSoulTempleView);
  });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &StrengthenSoulMediator::refresh);
  get<HeroSoulSystem>().requestOwnSouls(_heroId);
  refresh();
}

void StrengthenSoulMediator::refresh() {
  // Relies on _heroId naming a hero that the player has; there is no test for null here.
  const Hero& hero = *get<HeroSystem>().getHeroById(_heroId);
  _strength->show(HeroNumbers::of(hero).combat);
  const auto unlock = SystemKeeper(world()).isUnlock("Soul_Temple");
  child("card.btn_temple.closed").setVisible(!unlock);
  setText("card.btn_temple.closed.words", unlock.brief);
  // The soul in the last filled slot. Its shadow falls on the wall.
  std::string largest;
  const auto& slots = hero.getSoulSlotArray();
  // Each filled slot overwrites the one before: with souls in slots 1 and 3, the shadow is that of
  // slot 3. A soul id that HeroSoulSystem does not know is passed over.
  for (std::size_t i = 0; i < slots.size(); ++i) {
    showSlot(i, *slots[i]);
    if (!slots[i]->getSoulId().empty() && get<HeroSoulSystem>().getSoulById(slots[i]->getSoulId()))
      largest = slots[i]->getSoulId();
  }
  child("wall.shadow").setVisible(!largest.empty());
  if (!largest.empty()) view().child<Cutout>("wall.shadow").setCutout(soulShade(world(), largest));
}

void StrengthenSoulMediator::showSlot(std::size_t place, const HeroSoulSlot& slot) {
  Node& list = child("card.slots");
  // Lines are added in slot order, so the new line lands exactly at index place. The handler is
  // bound to the slot's id on creation, which requires the slots to keep their order while the
  // view lives.
  if (list.children().size() <= place) {
    Node& added = list.add(child("slot").clone()).setVisible(true);
    // Names count from 1, so place 0 becomes "icon1".
    added.setName("icon" + std::to_string(place + 1));
    onTap(added, [this, id = slot.getId()] { onClickSlot(id); });
    setClickEnv("strength_soul.icon" + std::to_string(place + 1), added);
  }
  Node& line = *list.children()[place];
  const HeroSoulItem* soul = get<HeroSoulSystem>().getSoulById(slot.getSoulId());
  const bool locked = slot.getStatus() == HeroSoulSlotStatus::kLock;
  line.child("shade").setVisible(soul != nullptr);
  line.child("lock").setVisible(locked);
  line.child("plus").setVisible(!locked && !soul);
  line.child("level").setVisible(soul != nullptr);
  std::string name, effect;
  if (soul) {
    line.child<Cutout>("shade").setCutout(soulShade(world(), soul->getId()));
    line.child<Label>("level").setText(std::to_string(soul->getLevel()));
    const auto effects = soul->getSkill().getEffectDescs(soul->getAttrLevel());
    name = soul->getName();
    // A skill without separate effect texts falls back to its whole description.
    effect = effects.empty() ? soul->getSkill().getDesc(soul->getAttrLevel()) : effects.front();
  } else if (locked) {
    const int quality = slot.getConfig()["Quality"].asInt();
    name = text("Soul_Closed");
    effect = text("Soul_OpensWith", Value::map({{"quality", get<HeroSystem>().getQualityName(quality)}}));
  } else {
    name = text("Soul_Empty");
    // The red point decides between two hints for an open, empty slot.
    effect = text(get<HeroSoulSystem>().hasRedPoint(_heroId) ? "Soul_EmptyHint" : "Soul_MakeHint");
  }
  line.child<Label>("title").setText(name);
  line.child<Label>("effect").setText(effect);
}

// Chooses what a tap opens. A soul in the slot comes first, then the slot's fixed soul, and only
// then the lock: a locked slot with a fixed soul still shows that soul, while one without gets a
// tip about the quality it needs. An open slot with neither leads to the choice of a soul.
void StrengthenSoulMediator::onClickSlot(const std::string& slotId) {
  const HeroSoulSlot& slot = *get<HeroSoulSystem>().getSoulSlotById(_heroId, slotId);
  const std::string soul = slot.getSoulId().empty() ? slot.getFixedSoulId() : slot.getSoulId();
  if (!soul.empty())
    popup(kHeroSoulUpTipView, {.soulId = soul, .heroId = _heroId, .slotId = slotId, .showSlotLock = true});
  else if (slot.getStatus() == HeroSoulSlotStatus::kLock)
    showTip(text("Soul_OpensWith",
                 Value::map({{"quality", get<HeroSystem>().getQualityName(slot.getConfig()["Quality"].asInt())}})));
  else
    popup(kHeroSoulBagView, {_heroId, slotId});
}

}  // namespace qel
