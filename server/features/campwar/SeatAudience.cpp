/*
 * Keeps the time at which each player was last heard from, and works out from it who counts as
 * looking at the hall now.
 */
#include "server/features/campwar/SeatAudience.h"

#include <cstdlib>
#include <utility>

#include "qel/gameplay/campwar/model/SeatHall.h"

namespace qel {
namespace {

/// True within 90 seconds, also when the clock has gone back. Clients come again within half a minute.
bool isRecent(std::int64_t heard, std::int64_t now) { return std::abs(now - heard) <= 90'000; }

}  // namespace

bool SeatAudience::noteLooking(const std::string& rid) {
  const std::int64_t now = _server.world().serverMillis();
  // Stores the new time but judges by the old one, so a player's first call, or one after a gap of
  // 100 seconds, gives false.
  return isRecent(std::exchange(_heard[rid], now), now);
}

PlayerData* SeatAudience::find(const std::string& rid) const {
  const auto heard = _heard.find(rid);
  const bool here = heard != _heard.end() && isRecent(heard->second, _server.world().serverMillis());
  return here ? _server.player(rid) : nullptr;
}

// May still name players who have stopped looking, until ofCamp() drops them.
std::vector<std::string> SeatAudience::all() const {
  std::vector<std::string> all;
  for (const auto& [rid, heard] : _heard) all.push_back(rid);
  return all;
}

std::vector<PlayerData*> SeatAudience::ofCamp(int camp) {
  const std::int64_t now = _server.world().serverMillis();
  // Changes no answer of find() or noteLooking(), which treat an outdated time like a missing one.
  std::erase_if(_heard, [&](const auto& one) { return !isRecent(one.second, now); });
  std::vector<PlayerData*> whom;
  // Camp 0 takes players of all camps.
  for (const auto& [rid, heard] : _heard)
    if (PlayerData* person = _server.player(rid))
      if (!camp || SeatHall::campOf(person->at("player.groupId").view()) == camp) whom.push_back(person);
  return whom;
}

}  // namespace qel
