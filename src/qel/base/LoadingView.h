#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "qel/base/View.h"
#include "timesharding/Task.h"

namespace qel {

class World;

/// Long work behind a bar that shows how far it is:
///
///   switchView(kLoadingView, {.loadingTask = {{0.8, [&] { return heroes(); }}, {0.2, [&] { return pictures(); }}},
///                             .onCompleted = [&client] { client.switchScene("mainScene"); }});
struct Loading {
  struct Part {
    double weight = 1;
    /// Called when the part's turn comes. Without a task, or with null, the part is done at once.
    std::function<std::unique_ptr<Task>()> task;
  };
  std::vector<Part> loadingTask;
  /// Runs once, a frame after everything is done. It leads on to another view or scene.
  std::function<void()> onCompleted;
  /// Seconds that the screen stays at least, so that its text can be read.
  double minLoadingDuration = 0;
  /// A row of "Loading": the hero who is shown, and his tips.
  std::string screen = "Loading_Prompter";
};
inline constexpr View<Loading> kLoadingView{"loadingView"};

/// Picks one of these rows of "Loading" at random; "" when there are none.
std::string randomLoadingScreen(World& world, const Value& screens);
/// Seconds that the loading screen of this row stays at least.
double loadingSeconds(World& world, std::string_view screen);

}  // namespace qel
