#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "common/Value.h"

namespace qel {

class Server;

/// The latest fights that chat messages refer to, each under the id of its message. Fights are kept apart from the
/// messages, which everybody gets, because a fight is larger and seldom asked for.
class KeptFights {
 public:
  /// `prefix` begins the names of the server's secrets that hold the fights, such as "chat.fight.".
  KeptFights(Server& server, std::string prefix) : _server(server), _prefix(std::move(prefix)) {}

  void keep(std::int64_t messageId, Value fight);
  /// Null when the fight isn't kept any more.
  const Value& find(std::int64_t messageId) const;

 private:
  Server& _server;
  std::string _prefix;
};

}  // namespace qel
