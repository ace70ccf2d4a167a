#pragma once

#include <string>

#include "common/Value.h"

namespace qel {

class Client;

/// How a fight ended, on this device until the server has answered it: a lost line or a closed game loses nothing.
/// Whoever reports a result keeps it first, and sends what is left the next time the player is here.
class KeptResult {
 public:
  /// `name` tells it from those of other modes.
  KeptResult(Client& client, std::string name) : _client(client), _name(std::move(name)) {}

  void keep(const Value& params);
  void forget();
  /// What had no answer; null when there is none, or no server to send it to.
  Value left() const;

 private:
  std::string place() const;

  Client& _client;
  const std::string _name;
};

}  // namespace qel
