#include "qel/base/LoadingMediator.h"

#include <algorithm>

#include "common/Log.h"
#include "common/Number.h"
#include "engine/Stage.h"
#include "engine/widgets/Bar.h"
#include "qel/base/AlertView.h"

namespace qel {

namespace {
constexpr int kTips = 16;  // Loading_Tip1 ...
}

void LoadingMediator::enterWithData(const Loading& data) {
  _data = data;
  for (const Loading::Part& part : _data.loadingTask) _total += part.weight;
  _startedAt = client().clock().seconds();
  setText("main.tip",
          data.tip.empty() ? text("Loading_Tip" + std::to_string(world().random().random(kTips))) : data.tip);
  showProgress(0);
}

void LoadingMediator::next() {
  _task.reset();
  if (_place == _data.loadingTask.size()) return finish();
  const Loading::Part& part = _data.loadingTask[_place++];
  const double weight = part.weight;
  if (part.task) _task = part.task();
  const auto ended = [this, weight] {
    _done += weight;
    showProgress(0);
    after(0, [this] { next(); });  // the task that has just ended may still be on the stack
  };
  if (!_task) return ended();

  Task::Listener listener;
  listener.onProgress = [this, weight](Task&, double progress) { showProgress(progress * weight); };
  listener.onError = [](Task& task, const std::string& error, TaskErrorLevel level) {
    Log("loading").warn("{}", error);
    if (level <= TaskErrorLevel::Warning) task.recoveryFromError();
  };
  listener.onCompleted = [ended](Task&) { ended(); };
  listener.onAbort = [this](Task&) {
    popup(kAlertView,
          {.title = text("Loading_Title"), .content = text("Loading_Failed"), .sureBtn = true, .notMaskClose = true},
          [this](const AlertAnswer&) { client().reboot(); });
  };
  _task->setTaskListener(std::move(listener));
  _task->start(client().stage().scheduler());
}

void LoadingMediator::showProgress(double ofPart) {
  const double share = _total > 0 ? std::clamp((_done + ofPart) / _total, 0.0, 1.0) : 1;
  view().child<Bar>("main.bar").setPercent(static_cast<float>(share * 100));
  setText("main.percent", numberText(floorFixed(share * 100)) + "%");
}

void LoadingMediator::finish() {
  showProgress(0);
  const double shown = client().clock().seconds() - _startedAt;
  after(static_cast<float>(std::max(0.0, _data.minLoadingDuration - shown)), [this] {
    if (const auto completed = std::exchange(_data.onCompleted, {})) completed();
  });
}

}  // namespace qel
