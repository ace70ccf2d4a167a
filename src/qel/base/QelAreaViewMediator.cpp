#include "qel/base/QelAreaViewMediator.h"

#include "common/Log.h"
#include "config/ConfigReader.h"
#include "engine/Backdrop.h"
#include "engine/Stage.h"
#include "qel/base/QelSceneMediator.h"
#include "timesharding/TaskBuilder.h"

namespace qel {

void QelAreaViewMediator::dismiss(Payload result) { client().scene().popView(*this, std::move(result)); }

void QelAreaViewMediator::adjustLayout(const ViewFrame& frame) {
  BaseViewMediator::adjustLayout(frame);
  adaptBackground(view().find("backgroundBG"));
}

std::string QelAreaViewMediator::getMusicId() const {
  return world().config().row<"ViewMusic">(getViewName())["Music"].text();
}

void QelAreaViewMediator::addBackdrop() {
  const std::string place = getBackdrop();
  if (place.empty() || view().find("backgroundBG")) return;
  Node& backdrop = view().add(std::make_unique<Backdrop>(place, Backdrop::View::Dialogue), -1000);
  backdrop.setName("backgroundBG").setTouchable(false);
  // A little darker, so that the cards before it stand out.
  backdrop.setColorTransform({.mults = {0.78f, 0.78f, 0.82f, 1}});
  adaptBackground(&backdrop);
}

void QelAreaViewMediator::launch(std::function<void()> ready) {
  const auto build = [this, ready = std::move(ready)] {
    setupUIViewHierarchy();
    ready();
  };
  std::unique_ptr<Task> preload = buildUIAssetsPreloadTask();
  if (!preload) return build();
  // A failed task never ends by itself. As a part of a composite task it counts as ended, so that the work goes on.
  _preload = TaskBuilder::buildParalelTask(0, [&](TaskBuilder& work) { work.ADD_TASK(1, std::move(preload)); });
  // A picture that is missing never keeps a screen closed: whatever goes wrong, the view is built, and built once.
  Task::Listener listener;
  listener.onError = [](Task& task, const std::string& error, TaskErrorLevel level) {
    Log("view").warn("Loading error: {}", error);
    if (level <= TaskErrorLevel::Warning) task.recoveryFromError();
  };
  listener.onCompleted = bind([build](Task&) { build(); });
  listener.onAbort = listener.onCompleted;
  _preload->setTaskListener(std::move(listener));
  _preload->start(client().stage().scheduler());
}

}  // namespace qel
