/*
 * Fills the popup from the event point's row and sends the request when the player takes the
 * reward. The id is stored on entry, because the button's handler needs it later. A skill gets a
 * cell that opens its own popup, and the items of the reward row follow it in the same panel.
 */
#include "qel/gameplay/eventpoints/view/DescRewardMediator.h"

#include "config/ConfigReader.h"
#include "engine/Layout.h"
#include "engine/widgets/Cell.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/skill/SkillRow.h"
#include "qel/gameplay/reward/model/RewardRow.h"

namespace qel {

void DescRewardMediator::enterWithData(const DescReward& data) {
  _id = data.eventPointId;
  // The point may be null for an unknown id, so the row falls back to an empty value and the
  // button stays visible.
  const BaseEventPoint* point = get<EventPointsSystem>().getEventPointDataById(_id);
  const Value event = point ? point->getEvent() : Value();
  const std::string skill = event["skill"].text(), reward = event["reward"].text();

  setText("main.text", text(data.text));
  child("main.text").setVisible(!data.text.empty());
  Node& icons = child("main.iconpanel");
  if (!skill.empty()) {
    Node& cell = icons.add(child("skill").clone());
    cell.setVisible(true);
    cell.as<Cell>().setIcon(world().config().row<SkillRow>(skill).icon);
    onTap(cell, [this, skill] { popup(kEventPointsGetBuffView, {skill}); });
  }
  for (const Reward& each : world().config().row<RewardRow>(reward).content.read())
    icons.add(get<IconFactory>().createRewardIcon(each));
  icons.setVisible(!icons.children().empty());
  const bool open = !point || !point->isDone();
  child("main.btn_get").setVisible(open);
  // A finished point without a reward row, such as one that gives only a skill, shows neither the
  // button nor this mark.
  child("main.Image_hasget").setVisible(!open && !reward.empty());
  onTap("main.btn_get", &DescRewardMediator::onClickGet);
}

void DescRewardMediator::onClickGet() {
  auto& system = get<EventPointsSystem>();
  // The system shows the gifts, because this popup is closed by then.
  const std::function<void()> leave = bind([this] { close(); });
  // The callback has its own copy of the id, because `_id` belongs to the popup that leave()
  // closes first.
  system.requestTriggerEventPoint(_id, {}, [&system, leave, id = _id](const Value& answer) {
    leave();
    system.showGifts(id, answer);
  });
}

}  // namespace qel
