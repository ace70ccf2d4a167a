#pragma once

#include <cstdint>
#include <string>

#include "common/Value.h"
#include "server/core/Kept.h"
#include "server/features/campwar/SeatWeek.h"

namespace qel {

/// Letters of the Seat War. Whoever is here has them at once, everybody else when they come: nobody is loaded for a
/// letter.
class SeatPosts {
 public:
  SeatPosts(Server& server, Kept<CampWarMember>& members);

  /// To a whole camp.
  void write(int camp, const std::string& author, const std::string& text, std::int64_t now);
  /// The season's last letter. What waits in the can goes with it, and turns to Glass once its reader is here.
  void sayFarewell(const std::string& rid, const Value& about);
  /// What has come since the last time.
  void deliver(PlayerData& reader);
  /// What is left of a season's goods, in the can and in the bag, becomes something that lasts: reward entries.
  Value exchange(PlayerData& player);

 private:
  /// The season's goods that wait in the can are gone from there.
  std::int64_t emptyCan(const std::string& rid);
  Value exchange(PlayerData& player, std::int64_t sum);

  Server& _server;
  Kept<CampWarMember>& _members;
  Kept<SeatPost> _posts;
  Kept<SeatFarewell> _farewells;
};

}  // namespace qel
