/*
 * Looks up the prototype of the skill that the popup was opened with, and fills the card with its
 * icon, name and description; the button only closes the popup.
 */
#include "qel/gameplay/eventpoints/view/EventPointsGetBuffMediator.h"

#include "engine/Layout.h"
#include "engine/widgets/Cell.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"

namespace qel {

void EventPointsGetBuffMediator::enterWithData(const EventPointsBuff& data) {
  const SkillPrototype& skill = world().get<PrototypeFactory>().getSkillPrototype(data.skillId);
  view().child<Cell>("main.card.icon").setIcon(skill.getConfig()["Icon"].view());
  setText("main.card.name", skill.getName());
  setRichText("main.card.desc", skill.getDesc(1));
  onTap("main.btn_ok", [this] { close(); });
}

}  // namespace qel
