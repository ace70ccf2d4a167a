#include "qel/gameplay/eventpoints/controller/EventPointsSystem.h"

#include <algorithm>
#include <cctype>

#include "config/ConfigReader.h"
#include "protocol/eventpoints.h"
#include "qel/base/Events.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/eventpoints/api.h"
#include "qel/gameplay/eventpoints/view/EventPointWidgets.h"

namespace qel {

EventPointsSystem::EventPointsSystem(Client& client) : Service(client) {
  mapEvent<ViewShown>(EVT_VIEW_SHOWN, [this](const ViewShown& shown) {
    if (!shown.again) showEventPoints(*this->client().scene().topView(), shown.view);
  });
}

void EventPointsSystem::showEventPoints(ScreenPart& screen, std::string_view viewName) {
  std::string row(viewName);
  if (!row.empty()) row.front() = static_cast<char>(std::toupper(static_cast<unsigned char>(row.front())));
  std::vector<std::string> ids;
  for (const Value& id : world().config().getRecordById("SystemEggs", row + "Eggs")["EventPoint"].items())
    ids.push_back(id.text());
  if (getCanShowCount(ids) == 0) return;
  constexpr int kOverAll = 50;
  Node& layer = screen.view().add(std::make_unique<Node>(), kOverAll);
  layer.setSize({1136, 640}).setPosition(screen.view().size().width / 2, screen.view().size().height / 2);
  createEventPointToView(ids, screen, layer);
}

int EventPointsSystem::getCanShowCount(const std::vector<std::string>& ids) const {
  return static_cast<int>(std::ranges::count_if(ids, [this](const std::string& id) {
    const BaseEventPoint* point = getEventPointDataById(id);
    return point && point->isCanCreate();
  }));
}

void EventPointsSystem::createEventPointToView(const std::vector<std::string>& ids, ScreenPart& screen, Node& parent) {
  for (const std::string& id : ids)
    if (BaseEventPoint* point = getEventPointDataById(id); point && point->isCanCreate())
      createEventPointWidget(screen, parent, *point);
}

void EventPointsSystem::requestTriggerEventPoint(const std::string& id, Value choices,
                                                 std::function<void(const Value&)> done) {
  send(protocol::eventpoints::kTriggerEventPoint,
       Value::map({{"eventPointId", id}, {"params", choices.isNull() ? Value("") : std::move(choices)}}),
       [this, done = std::move(done)](const Value& answer) {
         if (!succeeded(answer)) return;
         if (done) done(answer["data"]);
         dispatch(EVT_EVEVTPOINTS_DONE);
       });
}

void EventPointsSystem::showGifts(const Value& answer) {
  const auto skills = readFields<std::vector<std::string>>(answer["skills"]);
  const auto rewards = readFields<Rewards>(answer["rewards"]);
  if (rewards.empty()) return showBuffs(skills);
  popup(kGetRewardView, {.rewards = rewards}, [this, skills](const None&) { showBuffs(skills); });
}

void EventPointsSystem::showBuffs(std::vector<std::string> skills) {
  if (skills.empty()) return;
  const std::string first = skills.front();
  skills.erase(skills.begin());
  popup(kEventPointsGetBuffView, {first}, [this, skills](const None&) { showBuffs(skills); });
}

}  // namespace qel
