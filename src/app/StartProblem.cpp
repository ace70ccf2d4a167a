#include "app/StartProblem.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>

#include "app/Options.h"
#include "config/Strings.h"
#include "config/TextTemplate.h"
#include "engine/Layout.h"
#include "engine/Place.h"
#include "engine/Window.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RichText.h"

namespace qel {

OwnFolder::OwnFolder(const std::string& path) {
  std::error_code error;
  std::filesystem::create_directories(path, error);
  const std::string file = path + "lock";
  _lock = open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  if (_lock < 0) throw StartProblem(errno == ENOSPC ? "Start_DiskFull" : "Start_ReadOnly", path);
  const bool taken = flock(_lock, LOCK_EX | LOCK_NB) != 0;
  // As much as the first start of a new player writes.
  constexpr off_t kRoom = 2 << 20;
  const bool full = !taken && posix_fallocate(_lock, 0, kRoom) == ENOSPC;
  if (!taken && ftruncate(_lock, 0) != 0) error = std::make_error_code(std::errc::io_error);
  if (!taken && !full) return;
  close(_lock);
  throw StartProblem(taken ? "Start_Twice" : "Start_DiskFull", path);
}

OwnFolder::~OwnFolder() { close(_lock); }

void showProblem(const StartProblem& problem, const Options& options, const Strings& strings) {
  setLayoutTexts([&strings](std::string_view key) { return strings.get(key); });
  Window window({.width = options.width, .height = options.height, .fullscreen = options.fullscreen});
  Stage stage;
  window.fit(stage);
  stage.root().add(std::make_unique<Place>("court", Place::View::Dialogue)).setAnchor({0, 0}).setSize(stage.size());
  Node& view = stage.root().add(loadLayout("asset/ui/AlertView.csb"));
  view.setSize(stage.size());
  view.child<Label>("main.title").setText(strings.get("Start_Title"));
  view.child<RichText>("main.content_text")
      .setText(escapeMarkup(strings.get(problem.what(), Value::map({{"file", problem.file}}))));
  for (const char* other : {"main.close_btn", "main.btn_close"}) view.child(other).setVisible(false);
  bool read = false;
  const Connection tapped = view.child("main.ok_btn").tapped().connect([&read] { read = true; });
  while (!read && window.handleEvents(stage)) {
    stage.step(window.waitForFrame());
    window.draw(stage);
  }
  setLayoutTexts({});
}

}  // namespace qel
