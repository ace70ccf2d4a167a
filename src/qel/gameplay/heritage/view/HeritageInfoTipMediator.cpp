/*
 * Shows the details of one slot: its hero and mask, what the mask gives, and the bonuses of the
 * slot. Everything is filled in once on entry, and no event repaints it. The two buttons at the
 * foot lead on to the skill popup and to the list of masks, both for the same slot.
 */
#include "qel/gameplay/heritage/view/HeritageInfoTipMediator.h"

#include "common/Number.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"

namespace qel {

void HeritageInfoTipMediator::enterWithData(const HallSlot& data) {
  const HeritageHallModel* hall = get<HeritageSystem>().getHallById(data.hallId);
  const HeritageSlotModel* slot = hall ? hall->getSlotById(data.slotId) : nullptr;
  // The slot is null too if the hall is missing, so this one check also covers the use of hall
  // below.
  if (!slot) return after(0, [this] { close(); });
  // May be null for an empty slot; the face is then gray, the worth 0 and the list of attributes
  // empty.
  const HeritageHero* mask = slot->getCurHero();
  showFace(child("main.head.face"), slot->getHeroId());
  paintMask(child("main.head.face"), mask);
  child("main.head.face").setGray(!mask);
  setText("main.head.words.who.name", get<HeroSystem>().getHeroName(slot->getHeroId()).name);
  setText("main.head.words.who.tag.mask", maskKind(world(), mask));
  view().child<Cutout>("main.head.hall").setCutout(hallPicture(*hall));
  setText("main.head.words.value",
          text("Heritage_Worth", Value::map({{"num", mask ? mask->getHeritageValue() : 0.0}})));
  setText("main.desc", text(hall->getDesc()));
  if (const auto given = mask ? mask->getAttrConfig() : std::nullopt)
    for (const auto& attr : given->attrList) {
      Node& line = child("main.gives").add(child("give").clone()).setVisible(true);
      // The plain number is shown here without the slot's bonus, which gets a label of its own: a
      // rate of 0.25 reads +25%, and a rate of 0 leaves the label empty.
      const auto shown = HeroAttrTypeConfig::changeAttrForShow(world().strings(), attr.attrType, attr.attrNum);
      line.child<Label>("name").setText(shown.name);
      line.child<Label>("number").setText("+" + shown.number);
      line.child<Label>("more").setText(slot->getSubRate() > 0 ? "+" + numberText(slot->getSubRate() * 100) + "%" : "");
    }
  for (const HeritageBonusModel& bonus : slot->getBonusList()) {
    Node& line = child("main.bonuses").add(child("bonus").clone()).setVisible(true);
    // Level 0 marks a bonus not yet reached: it gets the lock, a higher level the tick.
    line.child("tick").setVisible(bonus.getLevel() > 0);
    line.child("lock").setVisible(bonus.getLevel() == 0);
    line.child<Label>("text").setText(get<HeritageSystem>().getBonusDesc(bonus));
  }
  onTap("main.foot.infobtn", [this, data] { popup(kHeritageSkillTipView, data); });
  onTap("main.foot.okbtn", [this, data] {
    HeritageSystem& halls = get<HeritageSystem>();
    close();
    halls.push(kHeritageHeroListView, data);
  });
}

}  // namespace qel
