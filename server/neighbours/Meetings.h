#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"

namespace qel {

class PlayerData;
class Server;

/// The neighbours with whom a person had to do lately, and who of them would like to be friends because of it.
class Meetings {
 public:
  explicit Meetings(Server& server) : _server(server) {}

  /// Notes a meeting. `occasion` is a row of "ChatOccasion" by which the neighbour may ask to be friends: "AskDuel".
  void met(PlayerData& person, std::string_view neighbour, std::string_view occasion, Value facts = Value::map());

  struct Request {
    std::string roleId, words;
  };
  /// The request of the neighbour with the best reason; nothing when none may ask.
  std::optional<Request> whoAsks(PlayerData& person, const std::function<bool(std::string_view neighbour)>& mayAsk);

  /// Registers a function that adds what a feature knows of a person and a neighbour together: {"rank": 12, "places":
  /// 3}.
  void addFacts(std::function<void(PlayerData& person, const std::string& neighbour, Value& facts)> facts) {
    _factSources.push_back(std::move(facts));
  }

 private:
  Value sharedBy(PlayerData& person, const std::string& neighbour) const;
  Server& _server;
  std::vector<std::function<void(PlayerData&, const std::string&, Value&)>> _factSources;
};

}  // namespace qel
