#pragma once

#include <functional>
#include <string>

/// What a program may ask of the machine it runs on.
namespace qel::Device {

/// "linux", "android", "ios", "windows", "mac os x".
std::string platform();
/// 0 to 100; -1 where there is no battery.
int batteryLevel();
/// Opens a web page. Only http and https addresses are opened; false for others.
bool openUrl(const std::string& address);
/// Shakes the device; nothing happens where it can't.
void vibrate(float seconds);
/// A keyboard comes up over half the screen for whoever writes, so nobody shall begin without being asked.
bool writesOnScreen();
std::string clipboard();
void setClipboard(const std::string& text);
/// What stands on the screen now, as a PNG file. False where there is no screen, or no room for the file.
bool takePicture(const std::string& path);
bool canTakePicture();
/// Who can do that: the program that owns the window.
void setCamera(std::function<bool(const std::string& path)> camera);
/// Back to a window that others can stand beside.
void leaveFullScreen();
/// An input method forgets what it was about to write.
void endComposing();
/// Keys that change what others do.
bool shiftHeld();
bool controlHeld();

}  // namespace qel::Device
