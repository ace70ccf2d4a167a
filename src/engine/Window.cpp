#include "engine/Window.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <string_view>
#include <vector>

#include "common/Log.h"
#include "engine/Design.h"
#include "engine/Device.h"
#include "engine/GlRenderer.h"
#include "engine/Pictures.h"
#include "engine/art/Icons.h"

namespace qel {
namespace {

// The size of the scenery, and so of the largest screen.
constexpr Size kLargest{1386, 852};
constexpr double kWidescreen = 1.7777777777777777;
// Seconds from one frame to the next
constexpr double kFrame = 1 / 30.0;

double now() {
  return static_cast<double>(SDL_GetPerformanceCounter()) / static_cast<double>(SDL_GetPerformanceFrequency());
}

bool startVideo() {
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_ALPHA_SIZE, 8);
  return true;
}

/// The size of a new window: a share of the desktop, which leaves room for the title bar.
SDL_Point firstSize(bool offscreen) {
  constexpr float kShare = 0.8f;
  SDL_Rect free{};
  float scale = 1;
  if (!offscreen && SDL_GetDisplayUsableBounds(0, &free) == 0)
    scale = kShare * std::min(static_cast<float>(free.w) / kDesign.width, static_cast<float>(free.h) / kDesign.height);
  return {static_cast<int>(kDesign.width * scale), static_cast<int>(kDesign.height * scale)};
}

/// The letter of a key. Where a keyboard layout has no Latin letters, the place of the key decides, so that Control and
/// A select everything there, too.
int letterOf(const SDL_Keysym& key) {
  constexpr int kBeyondLatin = 0x250;
  const bool isForeign = key.sym >= kBeyondLatin && !(key.sym & SDLK_SCANCODE_MASK);
  const int letter = key.scancode - SDL_SCANCODE_A;
  return isForeign && letter >= 0 && letter < 26 ? SDLK_a + letter : key.sym;
}

/// True when SDL delivers all input in the order in which it was written. SDL 2 does so when it runs on top of SDL 3,
/// which counts its versions from 50 on.
bool keepsOrder() {
  SDL_version used;
  SDL_GetVersion(&used);
  return used.patch >= 50;
}

/// The events since the last frame, in the order in which the player made them. SDL delivers all keys and taps first,
/// then the text of an input method. While a text is being composed, a key that reaches us has ended that, so the
/// finished text belongs before the key.
std::vector<SDL_Event> waitingEvents(bool composing) {
  struct Waiting {
    SDL_Event event;
    // The event comes from an input method.
    bool isByMethod;
  };
  std::vector<Waiting> waiting;
  bool afterLetter = false;
  for (SDL_Event event; SDL_PollEvent(&event);) {
    // Text that a key writes by itself comes right behind the key.
    const bool isSettled = event.type == SDL_TEXTINPUT && !afterLetter;
    waiting.push_back({event, isSettled || event.type == SDL_TEXTEDITING || event.type == SDL_TEXTEDITING_EXT});
    if (composing && isSettled && !keepsOrder()) std::ranges::stable_partition(waiting, &Waiting::isByMethod);
    const int key = event.type == SDL_KEYDOWN ? event.key.keysym.sym : 0;
    afterLetter = key >= SDLK_SPACE && !(key & SDLK_SCANCODE_MASK);
  }
  std::vector<SDL_Event> events;
  for (const Waiting& one : waiting) events.push_back(one.event);
  return events;
}

/// Sets the icon that taskbars show.
void setIcon(SDL_Window* window) {
  Bitmap icon = art::paintIcon("masks", 64, 1);
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(icon.pixels.data(), icon.width, icon.height, 32,
                                                            icon.width * 4, SDL_PIXELFORMAT_RGBA32);
  if (surface) SDL_SetWindowIcon(window, surface);
  SDL_FreeSurface(surface);
}

}  // namespace

ScreenFit ScreenFit::of(int windowWidth, int windowHeight) {
  const double width = std::max(windowWidth, 1), height = std::max(windowHeight, 1);
  ScreenFit fit;
  if (width / height < kWidescreen)
    fit.visible = {kDesign.width, static_cast<float>(kDesign.width * height / width)};
  else
    fit.visible = {static_cast<float>(kDesign.height * width / height), kDesign.height};
  fit.visible = {std::min(fit.visible.width, kLargest.width), std::min(fit.visible.height, kLargest.height)};
  const double scale = std::min(width / fit.visible.width, height / fit.visible.height);
  fit.width = std::min(windowWidth, static_cast<int>(std::lround(fit.visible.width * scale)));
  fit.height = std::min(windowHeight, static_cast<int>(std::lround(fit.visible.height * scale)));
  fit.x = (windowWidth - fit.width) / 2;
  fit.y = (windowHeight - fit.height) / 2;
  return fit;
}

struct Window::System {
  SDL_Window* window = nullptr;
  SDL_GLContext context = nullptr;
  // The GL library was loaded here and has to be unloaded.
  bool hasDriver = false;

  ~System() {
    if (context) SDL_GL_DeleteContext(context);
    if (window) SDL_DestroyWindow(window);
    if (hasDriver) SDL_GL_UnloadLibrary();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }
  void open(const Options& options);
};

void Window::System::open(const Options& options) {
  const auto fail = [](WindowError::Reason reason, const char* what) {
    throw WindowError(reason, std::string(what) + ": " + SDL_GetError());
  };
  if (!startVideo()) fail(WindowError::kNoScreen, "There is no display");
  // When no display answers, SDL takes the offscreen driver unasked, and the game would play on unseen.
  if (!SDL_GetHint(SDL_HINT_VIDEODRIVER) && SDL_GetCurrentVideoDriver() == std::string_view("offscreen"))
    throw WindowError(WindowError::kNoScreen, "No display answers");
  hasDriver = SDL_GL_LoadLibrary(nullptr) == 0;
  if (!hasDriver) {
    // SDL uses GLX by itself, which some displays don't have.
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    if (!startVideo()) fail(WindowError::kNoScreen, "There is no display");
  }
  unsigned flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
  if (options.fullscreen) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
  const SDL_Point size = options.width > 0 ? SDL_Point{options.width, options.height} : firstSize(options.offscreen);
  window =
      SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y, flags);
  if (!window) fail(WindowError::kNoDriver, "The window can't be opened");
  SDL_SetWindowMinimumSize(window, 568, 320);
  if (!options.offscreen) setIcon(window);
  context = SDL_GL_CreateContext(window);
  if (!context) fail(WindowError::kNoDriver, "The window can't be drawn in");
}

Window::Window(const Options& options) : _options(options), _system(std::make_unique<System>()) {
  // The offscreen driver must be asked for by name; a display that is there would win otherwise, or SDL_VIDEODRIVER.
  if (options.offscreen) SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
  // A long text that is being composed comes as a whole then.
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
  // The screen may go dark while nobody plays.
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
  // Some desktops would take away all shadows and transparency while the window is open.
  SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
  try {
    _system->open(options);
  } catch (const WindowError& error) {
    if (error.reason != WindowError::kNoDriver) throw;
    Log("window").warn("The processor draws, because the graphics card can't: {}", error.what());
    setenv("LIBGL_ALWAYS_SOFTWARE", "1", 1);
    _system = std::make_unique<System>();
    _system->open(options);
    // A browser that the game opens may use the graphics card.
    unsetenv("LIBGL_ALWAYS_SOFTWARE");
  }
  // waitForFrame keeps the pace.
  SDL_GL_SetSwapInterval(0);
  _renderer = std::make_unique<GlRenderer>(!options.offscreen);
  SDL_StopTextInput();
}

Window::~Window() = default;

void Window::fit(Stage& stage) {
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(_system->window, &width, &height);
  _fit = ScreenFit::of(width, height);
  Pictures::setScreenScale(static_cast<float>(_fit.height) / _fit.visible.height);
  const Size visible = _fit.visible;
  stage.resize(visible,
               {_options.insetLeft, 0, visible.width - _options.insetLeft - _options.insetRight, visible.height});
}

Vec2 Window::toDesign(float x, float y) const {
  int width = 0, height = 0;
  SDL_GetWindowSize(_system->window, &width, &height);
  int pixelWidth = 0, pixelHeight = 0;
  SDL_GL_GetDrawableSize(_system->window, &pixelWidth, &pixelHeight);
  const float density = width > 0 ? static_cast<float>(pixelWidth) / static_cast<float>(width) : 1;
  const float scale = static_cast<float>(_fit.height) / _fit.visible.height;
  return {(x * density - static_cast<float>(_fit.x)) / scale,
          (static_cast<float>(pixelHeight) - y * density - static_cast<float>(_fit.y)) / scale};
}

bool Window::handleEvents(Stage& stage) {
  fit(stage);
  handleTyping(stage);
  for (const SDL_Event& event : waitingEvents(_composing)) {
    switch (event.type) {
      case SDL_QUIT:
        _lifecycle(Lifecycle::Terminate);
        return false;
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
      case SDL_MOUSEMOTION:
      case SDL_MOUSEWHEEL:
        handleMouse(stage, event);
        break;
      case SDL_FINGERDOWN:
        handleFinger(stage, event, Touch::Phase::Began);
        break;
      case SDL_FINGERMOTION:
        handleFinger(stage, event, Touch::Phase::Moved);
        break;
      case SDL_FINGERUP:
        handleFinger(stage, event, Touch::Phase::Ended);
        break;
      case SDL_TEXTINPUT:
        // Some keyboard layouts write a letter even while Control is held.
        if (!_commanding) stage.text(event.text.text);
        break;
      case SDL_TEXTEDITING:
        _composing = *event.edit.text != 0;
        stage.composition(event.edit.text);
        break;
      case SDL_TEXTEDITING_EXT:
        _composing = true;
        stage.composition(event.editExt.text);
        SDL_free(event.editExt.text);
        break;
      case SDL_KEYUP:
      case SDL_KEYDOWN:
        // Control together with Alt writes letters on some systems.
        _commanding = (event.key.keysym.mod & (KMOD_CTRL | KMOD_GUI)) && !(event.key.keysym.mod & KMOD_ALT);
        if (event.type == SDL_KEYDOWN)
          handleKey(stage, letterOf(event.key.keysym), event.key.keysym.mod, event.key.repeat != 0);
        break;
      case SDL_WINDOWEVENT:
        handleWindow(stage, event);
        break;
      case SDL_APP_DIDENTERBACKGROUND:
        _lifecycle(Lifecycle::Background);
        break;
      case SDL_APP_WILLENTERFOREGROUND:
        _lifecycle(Lifecycle::Foreground);
        break;
      case SDL_APP_LOWMEMORY:
        _lifecycle(Lifecycle::LowMemory);
        break;
      default:
        break;
    }
  }
  return true;
}

/// Turns text input on and off, and tells the input method where the text stands, so that its proposals appear beside
/// it. A keyboard on the screen comes up only while a field takes text; any other is always heard.
void Window::handleTyping(const Stage& stage) {
  if (const bool typing = stage.textReceiver() || !Device::hasScreenKeyboard(); typing != _typing) {
    _typing = typing;
    typing ? SDL_StartTextInput() : SDL_StopTextInput();
  }
  if (!stage.textReceiver()) return;
  const Rect area = stage.textArea();
  // Undoes toDesign(), so the result is right for every scale and all bars of the window.
  const Vec2 corner = toDesign(0, 0), step = toDesign(1, 1) - corner;
  const SDL_Rect box{static_cast<int>((area.x - corner.x) / step.x), static_cast<int>((area.top() - corner.y) / step.y),
                     static_cast<int>(area.width / step.x), static_cast<int>(-area.height / step.y)};
  SDL_SetTextInputRect(&box);
}

void Window::handleMouse(Stage& stage, const SDL_Event& event) {
  const auto at = [this](int x, int y) { return toDesign(static_cast<float>(x), static_cast<float>(y)); };
  if (event.type == SDL_MOUSEMOTION) {
    const Vec2 point = at(event.motion.x, event.motion.y);
    if (event.motion.state & SDL_BUTTON_LMASK)
      stage.touch({Touch::kMouse, Touch::Phase::Moved, point});
    else if (event.motion.which != SDL_TOUCH_MOUSEID)
      stage.hover(point);
  } else if (event.type == SDL_MOUSEWHEEL) {
    int x = 0, y = 0;
    SDL_GetMouseState(&x, &y);
    stage.wheel(at(x, y), {event.wheel.preciseX, event.wheel.preciseY});
  } else if (event.button.button == SDL_BUTTON_LEFT) {
    const bool pressed = event.type == SDL_MOUSEBUTTONDOWN;
    stage.touch(
        {Touch::kMouse, pressed ? Touch::Phase::Began : Touch::Phase::Ended, at(event.button.x, event.button.y)});
  }
}

void Window::handleFinger(Stage& stage, const SDL_Event& event, Touch::Phase phase) {
  int width = 0, height = 0;
  SDL_GetWindowSize(_system->window, &width, &height);
  const SDL_TouchFingerEvent& finger = event.tfinger;
  stage.touch({static_cast<int>(finger.fingerId & 0x7FFFFFFF), phase,
               toDesign(finger.x * static_cast<float>(width), finger.y * static_cast<float>(height))});
}

void Window::handleWindow(Stage& stage, const SDL_Event& event) {
  // Every window event may mean that the window has lost its picture.
  _uncovered = true;
  switch (event.window.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED:
      return fit(stage);
    case SDL_WINDOWEVENT_FOCUS_LOST:
      // The end of the touches would never arrive.
      stage.cancelTouches();
      return _lifecycle(Lifecycle::ResignActive);
    case SDL_WINDOWEVENT_FOCUS_GAINED:
      return _lifecycle(Lifecycle::BecomeActive);
    case SDL_WINDOWEVENT_MINIMIZED:
      return _lifecycle(Lifecycle::Background);
    case SDL_WINDOWEVENT_RESTORED:
      return _lifecycle(Lifecycle::Foreground);
    default:
      return;
  }
}

void Window::handleKey(Stage& stage, int key, unsigned modifiers, bool repeated) {
  constexpr struct {
    int code;
    Key key;
    bool withControl = false;
  } kKeys[] = {
      {SDLK_ESCAPE, Key::Back},         {SDLK_AC_BACK, Key::Back},  {SDLK_RETURN, Key::Enter},
      {SDLK_KP_ENTER, Key::Enter},      {SDLK_SPACE, Key::Space},   {SDLK_TAB, Key::Tab},
      {SDLK_BACKSPACE, Key::Backspace}, {SDLK_DELETE, Key::Delete}, {SDLK_LEFT, Key::Left},
      {SDLK_RIGHT, Key::Right},         {SDLK_UP, Key::Up},         {SDLK_DOWN, Key::Down},
      {SDLK_HOME, Key::Home},           {SDLK_END, Key::End},       {SDLK_x, Key::Delete, true},
      {SDLK_c, Key::Copy, true},        {SDLK_v, Key::Paste, true}, {SDLK_a, Key::SelectAll, true},
  };
  if (key == SDLK_RETURN && (modifiers & KMOD_ALT)) {
    const bool full = SDL_GetWindowFlags(_system->window) & SDL_WINDOW_FULLSCREEN_DESKTOP;
    if (!repeated) SDL_SetWindowFullscreen(_system->window, full ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
    return;
  }
  // Control and X arrive as Delete with Control held, which cuts.
  const bool control = modifiers & (KMOD_CTRL | KMOD_GUI);
  for (const auto& known : kKeys) {
    if (known.code != key || (known.withControl && !control)) continue;
    // A button is pressed once, however long its key is held.
    if (repeated && !stage.textReceiver()) return;
    // Shift may have been let go since the key was pressed, so the modifiers are set back to what they were then.
    const SDL_Keymod now = SDL_GetModState();
    SDL_SetModState(static_cast<SDL_Keymod>(modifiers));
    stage.key(known.key);
    return SDL_SetModState(now);
  }
}

void Window::draw(Stage& stage) {
  const bool hidden = SDL_GetWindowFlags(_system->window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN);
  if (hidden && !_options.offscreen) return;
  if (_fit.width == 0) fit(stage);
  using SlowTextures = DrawList::SlowTextures;
  const SlowTextures slowTextures = !stage.isWatched()  ? SlowTextures::PaintAtOnce
                                    : stage.isCovered() ? SlowTextures::ShowNothing
                                                        : SlowTextures::ShowSketch;
  const bool changed = _renderer->draw(
      _fit.visible, {_fit.x, _fit.y, _fit.width, _fit.height}, [&](Renderer& renderer) { stage.draw(renderer); },
      slowTextures);
  if (_options.offscreen || !(changed || _uncovered)) return;
  _uncovered = false;
  _renderer->show();
  SDL_GL_SwapWindow(_system->window);
}

Bitmap Window::screenshot() { return _renderer->read(); }

float Window::waitForFrame() {
  const double due = _lastFrame + kFrame;
  for (double left = due - now(); left > 0; left = due - now())
    SDL_Delay(static_cast<Uint32>(std::max(1.0, left * 1000)));
  const double before = _lastFrame;
  _lastFrame = now();
  // A long pause, such as a window that was dragged, is no time that has passed in the game.
  return before == 0 ? static_cast<float>(kFrame) : static_cast<float>(std::min(_lastFrame - before, 0.1));
}

}  // namespace qel
