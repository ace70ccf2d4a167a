/*
 * Keeps fights in a ring of numbered secrets beside a running count, and finds one by comparing
 * the message id in slot after slot.
 */
#include "server/features/chat/KeptFights.h"

#include <utility>

#include "server/core/Server.h"

namespace qel {
namespace {

constexpr std::int64_t kMostFights = 60;

}  // namespace

void KeptFights::keep(std::int64_t messageId, Value fight) {
  const std::string count = _prefix + "count";
  const std::int64_t number = std::as_const(_server).secret(count).integer();
  // With a count of 61, the fight goes to slot 1 and replaces the one kept 60 calls before.
  _server.secret(_prefix + std::to_string(number % kMostFights)) =
      Value::map({{"id", messageId}, {"fight", std::move(fight)}});
  _server.secret(count) = number + 1;
}

const Value& KeptFights::find(std::int64_t messageId) const {
  static const Value kNone;
  if (messageId <= 0) return kNone;
  for (std::int64_t i = 0; i < kMostFights; ++i) {
    const Value& kept = std::as_const(_server).secret(_prefix + std::to_string(i));
    if (kept["id"].integer() == messageId) return kept["fight"];
  }
  return kNone;
}

}  // namespace qel
