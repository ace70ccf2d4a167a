#pragma once

#include <functional>
#include <initializer_list>
#include <string_view>
#include <utility>
#include <vector>

#include "common/Json.h"
#include "server/core/Server.h"

namespace qel {

/// A sensible request, as a client would send it.
struct HonestRequest {
  int opcode;
  const char* params;
  // The server refuses the request, because what it asks for isn't there.
  bool refused = false;
};
inline constexpr bool kRefused = true;

/// What a feature's requests and screens need to find. Ann, whose role is "1_1", has played for long; Bob, "2_1", is
/// another player.
struct HonestNeeds {
  // Changes Ann's data.
  std::function<void(PlayerData& ann)> player = {};
  // Changes the server. Called again after every request that has changed something.
  std::function<void(Server& server)> server = {};
  // More for the screens alone, because it takes too long to repeat for every request.
  std::function<void(Server& server)> screens = {};
};

/// One sensible request of each kind that a feature answers; they stand in tests/<feature>/requests.cpp. CheaterTest
/// sends each one as it is, and then with hostile values in every place, for a player who has much and for one who has
/// nothing. The tests of tests/fuzz damage them at random.
struct HonestRequests {
  HonestRequests(std::initializer_list<HonestRequest> list, HonestNeeds what = {})
      : requests(list), needs(std::move(what)) {
    all().push_back(this);
  }
  HonestRequests(const HonestRequests&) = delete;

  std::vector<HonestRequest> requests;
  HonestNeeds needs;

  static std::vector<const HonestRequests*>& all() {
    static std::vector<const HonestRequests*> list;
    return list;
  }
};

inline Value json(std::string_view text) { return parseJson(text).value; }

}  // namespace qel
