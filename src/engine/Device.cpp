/*
 * Answers questions about the machine and passes requests on to SDL, so that callers need no SDL
 * types. Two things are kept between calls: the rumble device, which is looked for once, and the
 * function that saves screenshots, which must be set before any can be saved.
 */
#include "engine/Device.h"

#include <SDL.h>

#include <algorithm>
#include <cctype>

#include "common/Log.h"

namespace qel::Device {

std::string platform() {
  std::string name = SDL_GetPlatform();
  // tolower() must not get a negative value, hence the unsigned sign.
  std::ranges::transform(name, name.begin(), [](unsigned char c) { return static_cast<char>(std::tolower(c)); });
  return name;
}

int batteryLevel() {
  int percent = -1;
  return SDL_GetPowerInfo(nullptr, &percent) == SDL_POWERSTATE_NO_BATTERY ? -1 : percent;
}

bool openUrl(const std::string& address) {
  // Addresses come from texts and the server; a file or a program must never be started by one.
  const bool web = address.starts_with("https://") || address.starts_with("http://");
  // Blanks, control signs and signs beyond ASCII are refused, so such signs must come
  // percent-encoded.
  const bool plain = std::ranges::all_of(address, [](char c) { return c > ' ' && c < 127; });
  if (!web || !plain) {
    Log("engine").warn("An address that is no web page is not opened");
    return false;
  }
  return SDL_OpenURL(address.c_str()) == 0;
}

void vibrate(float seconds) {
  if (SDL_InitSubSystem(SDL_INIT_HAPTIC) != 0) return;
  // Opened at the first call and kept until the program ends; a device plugged in later isn't
  // noticed.
  static SDL_Haptic* const haptic = SDL_NumHaptics() > 0 ? SDL_HapticOpen(0) : nullptr;
  if (haptic && SDL_HapticRumbleInit(haptic) == 0)
    SDL_HapticRumblePlay(haptic, 0.7f, static_cast<Uint32>(std::clamp(seconds, 0.0f, 5.0f) * 1000));
}

bool hasScreenKeyboard() { return SDL_HasScreenKeyboardSupport(); }

std::string clipboard() {
  char* text = SDL_GetClipboardText();
  std::string copy = text ? text : "";
  // SDL hands over the memory of the text, so it is freed once copied.
  SDL_free(text);
  return copy;
}

void setClipboard(const std::string& text) { SDL_SetClipboardText(text.c_str()); }

void leaveFullScreen() {
  if (SDL_Window* shown = SDL_GL_GetCurrentWindow()) SDL_SetWindowFullscreen(shown, 0);
}

void endComposing() {
  // Without this check the restart would switch on text input where none was active.
  if (!SDL_IsTextInputActive()) return;
  SDL_StopTextInput();
  SDL_StartTextInput();
}

bool shiftHeld() { return SDL_GetModState() & KMOD_SHIFT; }

bool controlHeld() { return SDL_GetModState() & (KMOD_CTRL | KMOD_GUI); }

namespace {
std::function<bool(const std::string& path)> screenshotSaver;
}

bool canSaveScreenshot() { return screenshotSaver != nullptr; }
bool saveScreenshot(const std::string& path) { return screenshotSaver && screenshotSaver(path); }
void setScreenshotSaver(std::function<bool(const std::string& path)> saver) { screenshotSaver = std::move(saver); }

}  // namespace qel::Device
