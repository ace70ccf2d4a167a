#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "common/Value.h"

namespace qel {

class Server;

/// The last fights that the chat speaks of, each under the id of its message. They are kept apart from the messages,
/// which everybody gets: a fight is larger, and seldom asked for.
class KeptFights {
 public:
  /// `place` is where they lie among the server's secrets: "chat.fight."
  KeptFights(Server& server, std::string prefix) : _server(server), _prefix(std::move(prefix)) {}

  void keep(std::int64_t messageId, Value fight);
  /// Null for one that was forgotten.
  const Value& find(std::int64_t messageId) const;

 private:
  Server& _server;
  std::string _prefix;
};

}  // namespace qel
