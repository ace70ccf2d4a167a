#pragma once

#include <memory>
#include <stdexcept>
#include <string>

#include "common/Owner.h"
#include "engine/Picture.h"
#include "engine/Stage.h"

union SDL_Event;

namespace qel {

class GlRenderer;

/// How the design area lies on a window: the whole height of 640 when the window is at least 16 : 9, else the whole
/// width of 1136. What is narrower than 4 : 3 or wider than the scenery gets dark bars.
struct ScreenFit {
  // In design pixels
  Size visible;
  // In the window's pixels, from the lower left.
  int x = 0, y = 0, width = 0, height = 0;

  static ScreenFit of(int windowWidth, int windowHeight);
};

/// What the system tells a program about itself.
enum class Lifecycle { ResignActive, BecomeActive, Background, Foreground, LowMemory, Terminate };

/// Why there can be no window.
struct WindowError : std::runtime_error {
  enum Reason { kNoScreen, kNoDriver };
  WindowError(Reason reason, const std::string& message) : std::runtime_error(message), reason(reason) {}
  Reason reason;
};

/// The window of the program, or a picture in memory when there is no display. Brings input to a stage and shows it.
class Window {
 public:
  struct Options {
    std::string title = "Lampside";
    /// 0 takes what suits the desktop.
    int width = 0, height = 0;
    /// Draws without a display; screenshot() shows what would be seen.
    bool offscreen = false;
    bool fullscreen = false;
    /// What a camera or rounded corners cover on the left and right, in design pixels.
    float insetLeft = 0, insetRight = 0;
  };

  explicit Window(const Options& options);
  ~Window();

  /// Gives the stage the size of the window.
  void fit(Stage& stage);
  /// Hands all waiting input to the stage and fits it to the window. False once the player has closed the window.
  bool handleEvents(Stage& stage);
  void draw(Stage& stage);
  /// The picture that draw() has drawn last.
  Bitmap screenshot();
  /// Sleeps until the next frame is due, 30 times a second at most. Returns the seconds since the last call.
  float waitForFrame();

  GlRenderer& renderer() { return *_renderer; }
  Signal<Lifecycle>& lifecycle() { return _lifecycle; }

 private:
  struct System;
  void handleTyping(const Stage& stage);
  void handleMouse(Stage& stage, const SDL_Event& event);
  void handleFinger(Stage& stage, const SDL_Event& event, Touch::Phase phase);
  void handleWindow(Stage& stage, const SDL_Event& event);
  void handleKey(Stage& stage, int key, unsigned modifiers, bool repeated);
  Vec2 toDesign(float x, float y) const;

  Options _options;
  std::unique_ptr<System> _system;
  std::unique_ptr<GlRenderer> _renderer;
  ScreenFit _fit;
  Signal<Lifecycle> _lifecycle;
  bool _typing = false;
  // An input method is still composing a text.
  bool _composing = false;
  // Control is held, so letters are no text.
  bool _commanding = false;
  // The window may have lost its picture, so the next frame is shown even when nothing has changed.
  bool _uncovered = true;
  double _lastFrame = 0;
};

}  // namespace qel
