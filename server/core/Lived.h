#pragma once

#include <cstdint>
#include <string>

#include "common/Value.h"

namespace qel {

class PlayerData;

// A clock may be set back by days, and forward again, and nothing that a day brings comes twice. So a secret keeps
// which moments there were already: numbers that grow with time, such as days or seconds.

/// Seconds by which a clock is put right while people play: days, weeks and seasons that it has begun stay.
inline constexpr std::int64_t kPutRight = 3600;

/// Up to where everything was dealt with. `moment` or more means that nothing is due: it was there before, or one of
/// the next `near` was. Else it is the latest one before; 0 when there is none.
std::int64_t livedUpTo(const Value& lived, std::int64_t moment, std::int64_t near);

/// Now it was there. Those of long ago are forgotten, and so is one between two others that lie `near` each other.
void markLived(Value& lived, std::int64_t moment, std::int64_t near = 0);

/// For what a week or a season brings a player once, such as prizes, with a secret of his own.
bool livesFirst(Value& lived, std::int64_t moment);

/// The same where prizes go out to many, whoever is there, with one secret of the server's. Each is asked for alone:
/// somebody may earn his only after a wrong date has shown the end.
///
///   if (paysFirst(_server.secret("derby.paidWeeks"), week, rid)) sendMail(...);
///
/// The last few weeks are remembered, by who was paid in them, so it doesn't grow with the years.
bool paysFirst(Value& paid, std::int64_t moment, const std::string& roleId);

/// For what fills while time passes, such as a store. Call it before each look at what lies there, in server seconds,
/// with a secret of the store's own: time before the result has filled it already, and doesn't once more.
///
///   since = std::max(since, filledUntil(player.secret("adventure.filled"), now));
///
/// 0 as long as the clock only goes on, and never later than now.
std::int64_t filledUntil(Value& filled, std::int64_t now);

/// The one that was there last.
std::int64_t lastLived(const Value& lived);

/// A player's secret: the days that have begun for him.
inline constexpr const char* kLivedDays = "core.day";
/// The number of the last one. It stays while the clock goes over days that were there before, so who compares it with
/// that of the last time does once what a day brings.
std::int64_t livedDay(const PlayerData& player);

/// When something began that goes on for good, such as the town, with a secret of its own; server milliseconds. Before
/// its beginning it begins anew, since that may have been on a wrong date. But when the clock leaps back to where it
/// was, the wrong date was the other one, and nothing has grown older by the years between.
std::int64_t beganBy(Value& life, std::int64_t now);

// What a date has begun, such as the house of a month, goes on when the clock comes back to it. So a secret keeps what
// was left, by the moment when it began.

/// Those that were left long ago are forgotten: a wrong date doesn't last.
void keepLeft(Value& left, std::int64_t begun, Value what);
/// Null when it was not left there.
Value takeLeft(Value& left, std::int64_t begun);

}  // namespace qel
