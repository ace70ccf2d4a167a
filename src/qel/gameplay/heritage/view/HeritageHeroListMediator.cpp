/*
 * Lists the masks of one slot as cards and lets the player cut or hang one. enterWithData makes a
 * card for each mask and keeps its two widgets in _cards under the mask's id. refresh then finds
 * the cards by the same id and repaints them, on entry and at each synchronization. A tap goes
 * through onClickMask, which sends the request without changing the cards.
 */
#include "qel/gameplay/heritage/view/HeritageHeroListMediator.h"

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GrowthCostsWidget.h"
#include "qel/gameplay/common/StrengthWidget.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/utils/Audio.h"

namespace qel {

void HeritageHeroListMediator::enterWithData(const HallSlot& data) {
  _data = data;
  HeritageHallModel* hall = get<HeritageSystem>().getHallById(data.hallId);
  const HeritageSlotModel* slot = hall ? hall->getSlotById(data.slotId) : nullptr;
  // Covers an unknown hall as well as an unknown slot. The later methods look both up unchecked,
  // so nothing may be connected before this point.
  if (!slot) return after(0, [this] { dismiss(); });
  showTopInfo(*this,
              text("Heritage_ListTitle", Value::map({{"hero", get<HeroSystem>().getHeroName(slot->getHeroId()).name}})),
              {CurrencyIdKind::kGold});
  for (const auto& mask : slot->getHeroes()) {
    Node& card = child("masks").add(child("mask").clone()).setVisible(true);
    // refresh looks the card up by this name. Cards are made only here, so the slot must keep the
    // same masks while the view is open.
    card.setName(mask->getId());
    showFace(card.child("face"), slot->getHeroId());
    paintMask(card.child("face"), mask.get());
    _cards[mask->getId()] = {&bindWidget<GrowthCostsWidget>(card.child("costs")),
                             &bindWidget<StrengthWidget>(card.child("strength"))};
    // The costs widget gets the button that spends them, each card its own.
    _cards[mask->getId()].costs->setPayButton(card.child<Button>("btn_hang"));
    // The id is copied into the handler, since the loop's variable is gone by the time of the tap.
    onTap(card.child("btn_hang"), [this, id = mask->getId()] { onClickMask(id); });
  }
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &HeritageHeroListMediator::refresh);
  for (const auto& event : {EVT_HERITAGEUNLOCKSLOT_SUCC, EVT_HERITAGECHANGESLOT_SUCC})
    mapEvent<HeritageChanged>(event, [this](const HeritageChanged&) { get<Audio>().play("Se_Effect_Unlock"); });
  refresh();
}

void HeritageHeroListMediator::refresh() {
  for (const auto& mask : get<HeritageSystem>().getHallById(_data.hallId)->getSlotById(_data.slotId)->getHeroes())
    showMask(child("masks." + mask->getId()), *mask);
}

void HeritageHeroListMediator::showMask(Node& card, const HeritageHero& mask) {
  HeritageHallModel& hall = *get<HeritageSystem>().getHallById(_data.hallId);
  const HeritageSlotModel& slot = *hall.getSlotById(_data.slotId);
  const bool isInSlot = slot.getCurHeroId() == mask.getId();
  const HeritageHeroState state = mask.getStatus();
  card.child<Label>("name").setText(mask.getName());
  card.child<Label>("value").setText(text("Heritage_Worth", Value::map({{"num", mask.getHeritageValue()}})));
  std::string gives;
  if (const auto given = mask.getAttrConfig())
    for (const auto& attr : given->attrList) {
      // The bonus of the slot is already included: 100 at a rate of 0.1 is passed on as 110.
      const auto shown = HeroAttrTypeConfig::changeAttrForShow(world().strings(), attr.attrType,
                                                               attr.attrNum * (1 + slot.getSubRate()));
      gives += (gives.empty() ? "" : "\n") + shown.name + " +" + shown.number;
    }
  card.child<Label>("gives").setText(gives);
  card.child("face").setGray(state == HeritageHeroState::kLock);

  const CombatSystem combat(world());
  const auto now = static_cast<std::int64_t>(combat.getSimpleTeamCombat(TeamType::kMain));
  std::int64_t then = now;
  // A mask that already hangs in the slot changes nothing, so both numbers stay equal. For the
  // others the callback must run before previewMask returns, because its result is used right
  // below.
  if (!isInSlot)
    hall.previewMask(_data.slotId, mask.getId(),
                     [&] { then = static_cast<std::int64_t>(combat.getSimpleTeamCombat(TeamType::kMain)); });
  _cards[mask.getId()].strength->show(now, then);
  // An active mask has been cut already, so hanging it costs nothing.
  _cards[mask.getId()].costs->show(state == HeritageHeroState::kActive ? Amounts() : mask.getPrice());
  auto& button = card.child<Button>("btn_hang");
  button.setVisible(!isInSlot);
  button.setEnabled(state != HeritageHeroState::kLock);
  // A locked mask names the star it needs, and an active one can simply be hung. Any other must be
  // cut first, and the text then depends on whether it would take the place of a mask in the slot.
  button.setText(state == HeritageHeroState::kLock
                     ? text("Heritage_NeedsStar", Value::map({{"star", mask.getDemand()["Star"]}}))
                 : state == HeritageHeroState::kActive ? text("Heritage_Hang")
                 : slot.getCurHeroId().empty()         ? text("Heritage_Cut")
                                                       : text("Heritage_CutInstead"));
  card.child("hangs").setVisible(isInSlot);
}

void HeritageHeroListMediator::onClickMask(const std::string& maskId) {
  const HeritageHero& mask =
      *get<HeritageSystem>().getHallById(_data.hallId)->getSlotById(_data.slotId)->getHeroById(maskId);
  // The price is checked only for a mask that is still to be cut. An active one goes straight to
  // the request, which is the same for cutting and for hanging.
  if (mask.getStatus() == HeritageHeroState::kCanActive &&
      !get<BagSystem>().checkCostEnough(mask.getPrice(), Shortage::Source))
    return;
  get<HeritageSystem>().requestChangeHeritageHero(_data.hallId, _data.slotId, maskId);
}

}  // namespace qel
