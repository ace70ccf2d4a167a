#include "qel/gameplay/eventpoints/view/DescRewardMediator.h"

#include "config/ConfigReader.h"
#include "engine/Layout.h"
#include "engine/Stage.h"
#include "engine/widgets/Cell.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"

namespace qel {

void DescRewardMediator::enterWithData(const DescReward& data) {
  _id = data.eventPointId;
  const BaseEventPoint* point = get<EventPointsSystem>().getEventPointDataById(_id);
  const Value event = point ? point->getEvent() : Value();
  const std::string skill = event["skill"].text(), reward = event["reward"].text();

  setText("main.text", text(data.text));
  child("main.text").setVisible(!data.text.empty());
  Node& icons = child("main.iconpanel");
  if (!skill.empty()) {
    Node& cell = icons.add(child("skill").clone());
    cell.setVisible(true);
    static_cast<Cell&>(cell).setIcon(world().config().getRecordById("Skill", skill)["Icon"].view());
    onTap(cell, [this, skill] { popup(kEventPointsGetBuffView, {skill}); });
  }
  const Value& content = world().config().getRecordById("Reward", reward)["Content"];
  for (const Reward& each : readFields<Rewards>(content)) icons.add(get<IconFactory>().createRewardIcon(each));
  icons.setVisible(!icons.children().empty());
  const bool open = !point || !point->isDone();
  child("main.btn_get").setVisible(open);
  child("main.Image_hasget").setVisible(!open && !reward.empty());
  onTap("main.btn_get", &DescRewardMediator::onClickGet);
}

void DescRewardMediator::onClickGet() {
  auto& system = get<EventPointsSystem>();
  // The gifts are shown by who outlives this popup.
  const std::function<void()> leave = bind([this] { close(); });
  system.requestTriggerEventPoint(_id, {}, [&system, leave, id = _id](const Value& answer) {
    leave();
    system.showGifts(id, answer);
  });
}

void EventPointsTimerMediator::enterWithData(const EventPointsTimer& data) {
  onTap("main.ok_btn", [this] { close(); });
  _countdown.start(
      client().stage().scheduler(),
      [this, end = data.endTime] { return static_cast<double>(end - world().get<TimeUtil>().now()); },
      [this, key = data.text](double left) {
        const char* pattern = left >= 86400 ? "${d} d ${HH}:${MM}:${SS}" : "${HH}:${MM}:${SS}";
        setText("main.content_text", text(key, Value::map({{"time", TimeUtil::formatTime(pattern, left)}})));
        if (left <= 0) after(0, [this] { close(); });
      });
}

void EventPointsGetBuffMediator::enterWithData(const EventPointsBuff& data) {
  const SkillPrototype& skill = world().get<PrototypeFactory>().getSkillPrototype(data.skillId);
  view().child<Cell>("main.card.icon").setIcon(skill.getConfig()["Icon"].view());
  setText("main.card.name", skill.getName());
  setRichText("main.card.desc", skill.getDesc(1));
  onTap("main.btn_ok", [this] { close(); });
}

}  // namespace qel
