#pragma once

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
std::string clipboard();
void setClipboard(const std::string& text);
/// Keys that change what others do.
bool shiftHeld();
bool controlHeld();

}  // namespace qel::Device
