#pragma once

/// How players read a date, for TimeUtil's localDate and remoteDate.
namespace qel::dates {

// 25.12.
inline constexpr const char* kDay = "%d.%m.";
// 25.12. 14:30
inline constexpr const char* kMoment = "%d.%m. %H:%M";
// 25.12. 14:30:05, where it matters who was first
inline constexpr const char* kSecond = "%d.%m. %H:%M:%S";
// 25.12.2026
inline constexpr const char* kDate = "%d.%m.%Y";

}  // namespace qel::dates
