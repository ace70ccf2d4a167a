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
  /// The season's last letter, with which it ends for the player.
  void sayFarewell(const std::string& rid, const Value& about);
  /// Only a wrong date had ended it.
  void takeBackFarewell(const std::string& rid) { _farewells.erase(rid); }
  /// What has come since the last time.
  void deliver(PlayerData& reader);

 private:
  Server& _server;
  Kept<CampWarMember>& _members;
  Kept<SeatPost> _posts;
  Kept<SeatFarewell> _farewells;
};

}  // namespace qel
