#pragma once

#include <functional>
#include <string>

/// What a program may ask of the machine it runs on.
namespace qel::Device {

/// The system: "linux", "android", "ios", "windows" or "mac os x".
std::string platform();
/// How full the battery is, from 0 to 100; -1 where there is none.
int batteryLevel();
/// Opens a web page. Only http and https addresses are opened; false for others.
bool openUrl(const std::string& address);
/// Shakes the device; nothing happens where it can't.
void vibrate(float seconds);
/// True where a keyboard covers half the screen as soon as a text field has the focus. No field may take the focus by
/// itself there.
bool hasScreenKeyboard();
std::string clipboard();
void setClipboard(const std::string& text);
/// Saves what stands on the screen now as a PNG file. False where there is no screen, or no room for the file.
bool saveScreenshot(const std::string& path);
bool canSaveScreenshot();
/// Sets the function behind saveScreenshot(). The program that owns the window does so.
void setScreenshotSaver(std::function<bool(const std::string& path)> saver);
/// Turns a full screen back into a window that others can stand beside.
void leaveFullScreen();
/// Makes the input method forget the text that it is still composing.
void endComposing();
/// Whether Shift is held now, and whether Control (or the Command key) is.
bool shiftHeld();
bool controlHeld();

}  // namespace qel::Device
