#include "server/core/Lived.h"

#include <algorithm>
#include <string>
#include <utility>

#include "common/Tree.h"
#include "legs/TimeUtil.h"
#include "server/core/Server.h"

namespace qel {
namespace {

// How many moments a secret remembers, and how many entries markIfUnpaid() and keepLeft() keep.
constexpr std::size_t kKept = 60, kLeft = 3;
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
  for (std::size_t i = count < kKept ? 0 : count - kKept + 1; i < count; ++i) kept.push(before.at(i));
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
  tree::keepLast(paid, kLeft);
  return true;
}

std::int64_t filledUntil(Value& filled, std::int64_t now) {
  // Seconds. Who looks again within this time sees the store fill, even in hours that a wrong clock has shown before.
  constexpr std::int64_t kStays = 3600;
  const std::int64_t last = lastLived(filled);
  const bool goesOn = last <= now && now - last <= kStays;
  const std::int64_t before = goesOn ? last : livedUpTo(filled, now, TimeUtil::kDaySeconds);
  markLived(filled, now, TimeUtil::kDaySeconds);
  return before == last && last <= now ? 0 : std::min(before, now);
}

std::int64_t lastLived(const Value& lived) {
  const Value moments = momentsOf(lived);
  return moments.empty() ? 0 : moments.at(moments.size() - 1).integer();
}

std::int64_t livedDay(const PlayerData& player) { return lastLived(player.secret(kLivedDays)); }

/// `life` is {began, later: the beginning that was known before the clock went back behind it, seen: when this was last
/// asked since then}.
std::int64_t beganBy(Value& life, std::int64_t now) {
  constexpr std::int64_t kHour = 3'600'000;
  const Value known = life;
  const std::int64_t began = known["began"].integer(now), later = known["later"].integer(began);
  const std::int64_t seen = known["seen"].integer(began);
  if (known["began"].isNull() || now < began) life.set("began", now);
  if (now < began) life.set("later", later);
  if (now < later) {
    if (now < seen || now - seen >= kHour) life.set("seen", now);
    return std::min(began, now);
  }
  if (later == began) return began;
  // Now the clock is past `later` again. If it has jumped there, the early date was wrong and `later` counts; if time
  // has gone by, `began` counts. A jump skips more than half of the time between both: from the 1st to the 20th, a week
  // without a visit is a pause, but 18 days are a jump.
  const bool leaps = 2 * (now - seen) > later - began;
  if (leaps) life.set("began", later);
  for (const char* settled : {"later", "seen"}) life.erase(settled);
  return leaps ? later : began;
}

void keepLeft(Value& left, std::int64_t begun, Value what) {
  left.erase(std::to_string(begun));
  left.set(std::to_string(begun), std::move(what));
  tree::keepLast(left, kLeft);
}

Value takeLeft(Value& left, std::int64_t begun) {
  const std::string moment = std::to_string(begun);
  Value what = std::as_const(left)[moment];
  if (!what.isNull()) left.erase(moment);
  return what;
}

}  // namespace qel
