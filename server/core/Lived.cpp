#include "server/core/Lived.h"

#include <algorithm>
#include <string>
#include <utility>

#include "common/Tree.h"
#include "legs/TimeUtil.h"
#include "server/core/Server.h"

namespace qel {
namespace {

// How many moments a secret remembers, and how many entries markIfUnpaid() and keepInterrupted() keep.
constexpr std::size_t kKeptMoments = 60, kKeptEntries = 3;
constexpr const char* kEverybody = "all";

/// The moments in the order in which they were lived. Earlier versions kept only the last one, as a plain number.
Value momentsOf(const Value& lived) { return lived.isList() || lived.isNull() ? lived : Value::list({lived}); }

}  // namespace

std::int64_t livedUpTo(const Value& lived, std::int64_t moment, std::int64_t near) {
  const Value moments = momentsOf(lived);
  std::int64_t before = 0;
  for (const Value& one : moments.items()) {
    const std::int64_t other = one.integer();
    if (other >= moment && other - moment <= near) return other;
    if (other < moment) before = std::max(before, other);
  }
  return before;
}

void markLived(Value& lived, std::int64_t moment, std::int64_t near) {
  const Value before = momentsOf(lived);
  std::size_t count = before.size();
  if (count > 1) {
    const std::int64_t first = before.at(count - 2).integer(), last = before.at(count - 1).integer();
    if (first <= last && last <= moment && moment - first <= near) --count;
  }
  Value kept = Value::list();
  for (std::size_t i = count < kKeptMoments ? 0 : count - kKeptMoments + 1; i < count; ++i) kept.push(before.at(i));
  kept.push(moment);
  lived = std::move(kept);
}

bool markIfNew(Value& lived, std::int64_t moment) {
  if (livedUpTo(lived, moment, 0) == moment) return false;
  markLived(lived, moment);
  return true;
}

bool markIfUnpaid(Value& paid, std::int64_t moment, const std::string& roleId) {
  if (paid.isList()) {
    // Earlier versions kept the moments alone, so everybody counts as paid for them.
    Value moments = Value::map();
    for (const Value& one : std::as_const(paid).items()) moments.set(std::to_string(one.integer()), kEverybody);
    paid = std::move(moments);
  }
  Value& people = paid.edit(std::to_string(moment));
  if (people == kEverybody || people.contains(roleId)) return false;
  people.set(roleId, 1);
  tree::keepLast(paid, kKeptEntries);
  return true;
}

std::int64_t filledUntil(Value& filled, std::int64_t now) {
  // Seconds. For a player who looks again within this time the store fills, even in hours that a wrong clock has shown
  // before.
  constexpr std::int64_t kSameVisit = 3600;
  const std::int64_t last = lastLived(filled);
  const bool goesOn = last <= now && now - last <= kSameVisit;
  const std::int64_t before = goesOn ? last : livedUpTo(filled, now, TimeUtil::kDaySeconds);
  markLived(filled, now, TimeUtil::kDaySeconds);
  return before == last && last <= now ? 0 : std::min(before, now);
}

std::int64_t lastLived(const Value& lived) {
  const Value moments = momentsOf(lived);
  return moments.empty() ? 0 : moments.at(moments.size() - 1).integer();
}

std::int64_t livedDay(const PlayerData& player) { return lastLived(player.secret(kLivedDays)); }

/// `stored` is {began, later: the beginning that was known before the clock went back behind it, seen: when this was
/// last asked since then}.
std::int64_t updateBeginning(Value& stored, std::int64_t now) {
  constexpr std::int64_t kHour = 3'600'000;
  const Value known = stored;
  const std::int64_t began = known["began"].integer(now), later = known["later"].integer(began);
  const std::int64_t seen = known["seen"].integer(began);
  if (known["began"].isNull() || now < began) stored.set("began", now);
  if (now < began) stored.set("later", later);
  if (now < later) {
    if (now < seen || now - seen >= kHour) stored.set("seen", now);
    return std::min(began, now);
  }
  if (later == began) return began;
  // Now the clock is past `later` again. If it has jumped there, the early date was wrong and `later` counts; if time
  // has gone by, `began` counts. A jump skips more than half of the time between both: from the 1st to the 20th, a week
  // without a visit is a pause, but 18 days are a jump.
  const bool leaps = 2 * (now - seen) > later - began;
  if (leaps) stored.set("began", later);
  for (const char* settled : {"later", "seen"}) stored.erase(settled);
  return leaps ? later : began;
}

void keepInterrupted(Value& interrupted, std::int64_t begun, Value what) {
  interrupted.erase(std::to_string(begun));
  interrupted.set(std::to_string(begun), std::move(what));
  tree::keepLast(interrupted, kKeptEntries);
}

Value takeInterrupted(Value& interrupted, std::int64_t begun) {
  const std::string moment = std::to_string(begun);
  Value what = std::as_const(interrupted)[moment];
  if (!what.isNull()) interrupted.erase(moment);
  return what;
}

}  // namespace qel
