#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <type_traits>
#include <vector>

#include "protocol/Ask.h"
#include "server/core/Server.h"

namespace qel {

/// The players who have the hall open. Their clients say so every half minute, and hear at once what happens there. No
/// other player's data is loaded to tell of it.
class SeatAudience {
 public:
  explicit SeatAudience(Server& server) : _server(server) {}

  /// Notes that the player has the hall open. False after a pause in which the client has missed pushes.
  bool noteLooking(const std::string& rid);
  /// Null for players who don't have the hall open.
  PlayerData* find(const std::string& rid) const;
  /// True when nobody has the hall open. Players who have left count until the next tell().
  bool isEmpty() const { return _heard.empty(); }
  std::vector<std::string> all() const;

  /// Tells all players who have the hall open, or only those of a camp.
  template <class Data>
  void tell(const Push<Data>& push, const std::type_identity_t<Data>& data, int camp = 0) {
    if (const std::vector<PlayerData*> whom = ofCamp(camp); !whom.empty()) _server.tell(whom, push, data);
  }

 private:
  std::vector<PlayerData*> ofCamp(int camp);

  Server& _server;
  // When each player's client last said that the hall is open: server milliseconds by role id.
  std::map<std::string, std::int64_t> _heard;
};

}  // namespace qel
