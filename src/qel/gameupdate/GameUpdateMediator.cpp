#include "qel/gameupdate/GameUpdateMediator.h"

#include <algorithm>
#include <cmath>

#include "common/Number.h"
#include "engine/Stage.h"
#include "engine/widgets/Bar.h"
#include "qel/gameplay/guide/api.h"
#include "qel/gameupdate/VersionService.h"
#include "qel/launch/api.h"

namespace qel {

namespace {

// Seconds that the curtains stay closed at most while the version service is asked.
constexpr float kBehindCurtain = 0.8f;

std::string megabytes(std::int64_t bytes) {
  return numberText(std::max(0.1, std::round(static_cast<double>(bytes) / 1e5) / 10));
}

}  // namespace

void GameUpdateMediator::enterWithData() {
  onTap("main.buttons.btn_fetch", [this] { _updater.fetch(); });
  onTap("main.buttons.btn_later", [this] { _updater.skip(); });
  mapEvent<UpdateRecord>(EVT_GAME_UPDATE_REFRESH, [this](const UpdateRecord& record) { refresh(record); });
  refresh({});
  _updater.run(bind([this] {
    // When the version service has a problem, the login tells of it before anybody plays the prologue for nothing.
    const bool opens = get<VersionService>().problem().empty() && wantsPrologue(client());
    switchView(opens ? kGuideNoticeView : kLoginView);
  }));
}

std::unique_ptr<Task> GameUpdateMediator::buildUIAssetsPreloadTask() {
  return std::make_unique<CustomTask>([this](Task& task) {
    const auto ready = [&task] {
      if (task.isRunning()) task.finish();
    };
    Scheduler& scheduler = client().stage().scheduler();
    // The task ends a frame later. By then the login screen was asked for, so it comes up without this one being seen.
    task.keep(world().events().on<UpdateRecord>(
        EVT_GAME_UPDATE_REFRESH,
        [&task, &scheduler, ready](const UpdateRecord&) { task.keep(scheduler.after(0, ready)); }));
    task.keep(scheduler.after(kBehindCurtain, ready));
    return false;
  });
}

void GameUpdateMediator::refresh(const UpdateRecord& record) {
  using Type = UpdateRecord::Type;
  const bool asks = record.type == Type::EnsureUpdate || record.type == Type::ForceUpdate;
  const bool failed = record.type == Type::DownloadError || record.type == Type::UpdateError;
  const char* key = record.type == Type::ForceUpdate     ? "Update_Forced"
                    : record.type == Type::EnsureUpdate  ? "Update_Ask"
                    : record.type == Type::DownloadError ? "Update_DownloadError"
                    : record.type == Type::UpdateError   ? "Update_StoreError"
                    : record.total > 0                   ? "Update_Running"
                                                         : "Login_Busy";
  setText("main.text", text(key, Value::map({{"size", megabytes(record.total)}})));
  const bool loading = record.type == Type::Downloading || record.type == Type::UpdateFinish;
  child("main.bar").setVisible(loading);
  view()
      .child<Bar>("main.bar")
      .setPercent(record.total > 0 ? static_cast<float>(100.0 * static_cast<double>(record.received) /
                                                        static_cast<double>(record.total))
                                   : 100);
  child("main.buttons").setVisible(asks || failed);
  child("main.buttons.btn_later").setVisible(!_updater.isForced());
  setText("main.buttons.btn_fetch", text(failed ? "Login_Again" : "Update_Fetch"));
}

}  // namespace qel
