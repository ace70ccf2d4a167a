/*
 * Puts an error that stops the game into words for the player and shows them in a window of their
 * own. startProblem() chooses the text by the type of the error and its reason. showProblem()
 * builds a new window and stage, fills a layout with the text and runs its own small loop until
 * the player confirms or closes the window.
 */
#include "app/StartProblem.h"

#include "app/Options.h"
#include "config/Strings.h"
#include "config/TextTemplate.h"
#include "engine/Backdrop.h"
#include "engine/Layout.h"
#include "engine/Window.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RichText.h"
#include "server/core/Database.h"

namespace qel {
namespace {

// Not among the texts: those may be what is broken.
constexpr const char* kBroken =
    "Something of the game itself is missing or broken, so it had to stop. Your play is safe. Install Lampside anew. "
    "What it says: ";

}  // namespace

// An error that is neither of the window nor of the database gets the fixed text with its own
// message behind it, without a look into `strings`.
std::string startProblem(const Strings& strings, const std::exception& error, const std::string& folder) {
  if (const auto* ofWindow = dynamic_cast<const WindowError*>(&error))
    return strings.get(ofWindow->reason == WindowError::kNoScreen ? "Start_NoScreen" : "Start_NoDriver");
  const auto* ofData = dynamic_cast<const DatabaseError*>(&error);
  if (!ofData) return kBroken + std::string(error.what());
  const DatabaseError::Reason reason = ofData->reason;
  // A reason that is not listed ends at Start_Trouble, so a new one needs a line here only if it
  // has its own text.
  const char* key = reason == DatabaseError::kInUse      ? "Start_Twice"
                    : reason == DatabaseError::kNoAccess ? "Start_ReadOnly"
                    : reason == DatabaseError::kFull     ? "Start_DiskFull"
                    : reason == DatabaseError::kNewer    ? "Start_Newer"
                    // Only this text tells the player to put the file away, so it is only for damaged ones.
                    : reason == DatabaseError::kDamaged ? "Start_Damaged"
                                                        : "Start_Trouble";
  return strings.get(key, Value::map({{"folder", folder}}));
}

void showProblem(const std::string& problem, const Options& options, const Strings& strings) {
  setLayoutTexts([&strings](std::string_view key) { return strings.get(key); });
  Window window({.width = options.width, .height = options.height, .fullscreen = options.fullscreen});
  Stage stage;
  window.fit(stage);
  stage.root().make<Backdrop>("court", Backdrop::View::Dialogue).setAnchor({0, 0}).setSize(stage.size());
  Node& view = stage.root().add(loadLayout("asset/ui/AlertView.csb"));
  view.setSize(stage.size());
  // The title has a fallback, because this window also has to appear when the texts are
  // incomplete.
  view.child<Label>("main.title").setText(strings.find("Start_Title").value_or("Lampside"));
  // The problem may contain a path or an error's message, whose characters must not be read as
  // markup.
  view.child<RichText>("main.content_text").setText(escapeMarkup(problem));
  for (const char* other : {"main.close_btn", "main.btn_close"}) view.child(other).setVisible(false);
  bool read = false;
  const Connection tapped = view.child("main.ok_btn").tapped().connect([&read] { read = true; });
  // A tap that arrives with the events still lets this frame finish; the loop ends at the next
  // check.
  while (!read && window.handleEvents(stage)) {
    stage.step(window.waitForFrame());
    window.draw(stage);
  }
  // Takes back the function that refers to `strings`, which belongs to the caller and may be gone
  // later.
  setLayoutTexts({});
}

}  // namespace qel
