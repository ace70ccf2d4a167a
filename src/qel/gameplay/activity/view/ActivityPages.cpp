/*
 * Fills the popup pages of single activities and sends what the player claims to the server. Each
 * enterWithData() here first needs a true from begin(), which stores the id, fills the title and
 * starts the clock; from then on the page looks its activity up by that id. Buttons go through
 * act(), whose answers open the reward popup, while the lists are rebuilt by refresh() on
 * EVT_PLAYER_SYNCHRONIZED and not by the answer itself.
 */
#include "qel/gameplay/activity/view/ActivityPages.h"

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "legs/TimeUtil.h"
#include "qel/base/Events.h"
#include "qel/gameplay/activity/model/ExchangeActivity.h"
#include "qel/gameplay/activity/model/TaskActivity.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

namespace {
constexpr int kClaim = 101;
}

bool ActivityPage::begin(const OpenActivity& data) {
  _id = data.activityId;
  // The activity can be over by the time its page opens. No event or timer is set up in that case,
  // and callers must stop on false, because activity() is null.
  if (!activity()) {
    close();
    return false;
  }
  setText("main.title", activity()->getTitle());
  setText("main.desc", activity()->getDesc());
  mapEvent<ActivityEvent>(EVT_ACTIVITY_CLOSE, [this](const ActivityEvent& event) {
    if (event.activityId == _id) close();
  });
  mapEvent<Value>(EVT_PLAYER_SYNCHRONIZED, [this](const Value&) {
    if (activity()) refresh();
  });
  every(1, [this] { showTime(); });
  showTime();
  return true;
}

void ActivityPage::showTime() {
  // Milliseconds become seconds here. Only a page whose closes() isn't 0 says that it is closed;
  // the others hold the time at zero until EVT_ACTIVITY_CLOSE closes them. With 90000 seconds
  // left, more than a day, the pattern with days is used and gives 1d 01:00.
  const auto left = static_cast<double>(_system.getActivityRemainTime(_id, closes())) / 1000;
  if (left <= 0 && closes() != 0) return setText("main.time", text("Activity_Closed"));
  const char* pattern = left > TimeUtil::kDaySeconds ? "${d}d ${HH}:${MM}" : "${HH}:${MM}:${SS}";
  setText("main.time",
          text("Activity_Time", Value::map({{"time", TimeUtil::formatTime(pattern, std::max(left, 0.0))}})));
}

void ActivityPage::act(Value param, std::function<void(const Value& answer)> done) {
  // An empty `done` is passed on as nullptr, so that no wrapper around an empty function can be
  // called later.
  _system.requestDoActivity(_id, std::move(param), done ? ActivitySystem::Done(bind(std::move(done))) : nullptr);
}

void ActivityPage::showRewardView(const Value& answer) {
  popup(kGetRewardView, {.rewards = readFields<Rewards>(answer["data"]["rewards"])});
}

// The words are filled in once: refresh() stays empty for this page, so a later synchronization
// doesn't change them.
void GameBoardActivityMediator::enterWithData(const OpenActivity& data) {
  if (!begin(data)) return;
  const Value& settings = activity()->getActivityConfig();
  std::string lines;
  for (const Value& line : settings["desc"].items()) lines += (lines.empty() ? "" : "\n") + text(line.text());
  child("main.lines").setVisible(!lines.empty());
  setText("main.lines", lines);
  child("main.btn_go").setVisible(settings.has("link"));
  onTap("main.btn_go", [this, link = settings["link"].text()] {
    close();
    openLink(link);
  });
}

void TaskActivityMediator::enterWithData(const OpenActivity& data) {
  if (!begin(data)) return;
  // refresh() uses _list without a check, so the widget has to be bound first.
  _list = &bindWidget<TaskListWidget>("main.list");
  refresh();
  _list->comeIn();
}

void TaskActivityMediator::refresh() {
  std::vector<TaskRow> rows;
  for (const ActivityTask* task : static_cast<const TaskActivity*>(activity())->getSortActivityList()) {
    TaskRow row{.title = task->getName(),
                .desc = task->getDesc(),
                .rewards = world().get<RewardSystem>().getContent(task->getReward()),
                .tag = {},
                .claim = {},
                .go = {}};
    if (task->getStatus() == ActivityTaskStatus::kFinishNotGet) row.state = TaskRow::State::Ready;
    if (task->getStatus() == ActivityTaskStatus::kGet) row.state = TaskRow::State::Received;
    // Only the first value of a task is shown as its progress; a task without values keeps the
    // defaults of the row.
    if (!task->getTaskValueList().empty()) {
      row.done = static_cast<std::int64_t>(task->getTaskValueList()[0].currentValue);
      row.needed = static_cast<std::int64_t>(task->getTaskValueList()[0].targetValue);
    }
    // The row keeps the id and not the task pointer, because the tap comes later, when the
    // activity may be gone.
    row.claim = [this, id = task->getId()] {
      act(Value::map({{"doActivityType", kClaim}, {"taskId", id}}),
          [this](const Value& answer) { showRewardView(answer); });
    };
    if (const std::string link = task->getDestUrl(); !link.empty())
      row.go = [this, link] {
        close();
        openLink(link);
      };
    rows.push_back(std::move(row));
  }
  _list->show(rows);
}

void ExchangeActivityMediator::enterWithData(const OpenActivity& data) {
  if (begin(data)) refresh();
}

void ExchangeActivityMediator::refresh() {
  Node& list = view().child<ScrollView>("main.list").content();
  // The old rows go first, otherwise each synchronization would add the whole list once more.
  list.removeChildren();
  for (const ExchangeActivity::Exchange* exchange :
       static_cast<const ExchangeActivity*>(activity())->getSortExchangeList()) {
    Node& row = list.add(child("exchange").clone());
    row.setName(exchange->id).setVisible(true);
    const auto costs = readFields<Amounts>((*exchange->config)["Cost"]);
    for (const Amount& cost : costs)
      row.child("costs").add(get<IconFactory>().createIcon(cost.id, cost.amount, {.size = 72}));
    get<IconFactory>().fill(row.child("rewards"),
                            world().get<RewardSystem>().getContent((*exchange->config)["Reward"].view()), {.size = 72});
    row.child<Label>("left").setText(text("Shop_Left", Value::map({{"num", exchange->amount}})));
    // With 0 left the button stays off, however much the bag holds.
    const bool possible = exchange->amount > 0 && world().get<Bag>().covers(costs);
    row.child<Button>("btn_swap").setEnabled(possible);
    onTap(row.child("btn_swap"), [this, id = exchange->id] {
      act(Value::map({{"doActivityType", kClaim}, {"exchangeId", id}}),
          [this](const Value& answer) { showRewardView(answer); });
    });
  }
}

}  // namespace qel
