#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <type_traits>
#include <vector>

#include "protocol/Ask.h"
#include "server/core/Server.h"

namespace qel {

/// Who has the hall open: a client says so every half minute, and hears at once what happens there. Nobody else is
/// loaded for a word about it.
class SeatAudience {
 public:
  explicit SeatAudience(Server& server) : _server(server) {}

  /// False when so long has passed since the last word that pushes went elsewhere: then everything is to be told anew.
  bool looks(const std::string& rid);
  /// Null for who doesn't look.
  PlayerData* find(const std::string& rid) const;
  /// Nobody has looked since the server began.
  bool isEmpty() const { return _heard.empty(); }
  std::vector<std::string> all() const;

  /// To everybody who looks, or those of a camp.
  template <class Data>
  void tell(const Push<Data>& push, const std::type_identity_t<Data>& data, int camp = 0) {
    if (const std::vector<PlayerData*> whom = ofCamp(camp); !whom.empty()) _server.tell(whom, push, data);
  }

 private:
  std::vector<PlayerData*> ofCamp(int camp);

  Server& _server;
  // Server ms, by role id.
  std::map<std::string, std::int64_t> _heard;
};

}  // namespace qel
