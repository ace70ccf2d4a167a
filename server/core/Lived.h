#pragma once

#include <cstdint>
#include <string>

#include "common/Value.h"

namespace qel {

class PlayerData;

// The clock may be set back by days and forward again, and nothing that a day brings may come twice. So a secret keeps
// which moments were lived already. Moments are numbers that grow with time, such as days or seconds.

/// Seconds. A clock that goes back by less was only put right, so days, weeks and seasons that have begun stay begun.
inline constexpr std::int64_t kClockCorrection = 3600;

/// The moment up to which everything was dealt with. When it is `moment` or later, nothing is due: `moment` was lived
/// before, or one at most `near` after it. Else it is the latest lived moment before `moment`; 0 when there is none.
std::int64_t livedUpTo(const Value& lived, std::int64_t moment, std::int64_t near);

/// Adds `moment` to the lived ones. The oldest are forgotten, and so is one between two moments that are at most
/// `near` apart.
void markLived(Value& lived, std::int64_t moment, std::int64_t near = 0);

/// True when `moment` is lived for the first time, and marks it as lived. For what a week or a season brings a player
/// once, such as prizes; `lived` is a secret of the player.
bool markIfNew(Value& lived, std::int64_t moment);

/// True when this player is paid for `moment` for the first time, and notes that. For prizes that go out to many,
/// online or not; `paid` is a secret of the server. Players are asked for one by one, because somebody may earn a prize
/// only after a wrong date has already shown the end of the week.
///
///   if (markIfUnpaid(_server.secret("derby.paidWeeks"), week, rid)) sendMail(...);
///
/// Only the last few moments are remembered, each with those who were paid, so `paid` doesn't grow with the years.
bool markIfUnpaid(Value& paid, std::int64_t moment, const std::string& roleId);

/// Until when a store that fills with time was filled already, in server seconds: time before that must not fill it
/// again. Call it before each look at what the store holds. `filled` is a secret of this store alone.
///
///   since = std::max(since, filledUntil(player.secret("adventure.filled"), now));
///
/// The result is 0 as long as the clock only goes on, and never later than `now`.
std::int64_t filledUntil(Value& filled, std::int64_t now);

/// The moment that was lived last; 0 when there is none.
std::int64_t lastLived(const Value& lived);

/// A player's secret: the days that have begun for him.
inline constexpr const char* kLivedDays = "core.day";
/// The number of the day that began last for the player. It stays while the clock goes over days that were lived
/// before. So whoever compares it with the number of last time does once what a day brings.
std::int64_t livedDay(const PlayerData& player);

/// When something began that goes on for good, such as the town; server milliseconds. `stored` is a secret of its own.
/// If the clock shows a time before the beginning, the beginning moves there, since the later date may have been wrong.
/// If the clock then leaps forward again, the earlier date was the wrong one, and the first beginning counts again.
std::int64_t updateBeginning(Value& stored, std::int64_t now);

// What a date has begun, such as the house of a month, goes on when the clock comes back to that date. So a secret
// keeps what was left behind, by the moment when it began.

/// Keeps `what`, which began at `begun`. Only the last few are kept, because a wrong date doesn't last.
void keepInterrupted(Value& interrupted, std::int64_t begun, Value what);
/// Takes out what keepInterrupted() was given for `begun`; null when there is nothing.
Value takeInterrupted(Value& interrupted, std::int64_t begun);

}  // namespace qel
