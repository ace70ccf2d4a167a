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
  // Because nothing of the kind is there.
  bool refused = false;
};
inline constexpr bool kRefused = true;

/// What a feature's requests need to find, and its screens to show something. Ann, who is "1_1", is far into the game;
/// Bob, "2_1", plays, too.
struct HonestNeeds {
  std::function<void(PlayerData& ann)> player = {};
  // Made anew after every request that has changed something.
  std::function<void(Server& server)> server = {};
  // For screens alone: too much work for every request.
  std::function<void(Server& server)> screens = {};
};

/// One sensible request of each kind that a feature answers, in tests/<feature>/requests.cpp. All of them are asked and
/// then attacked: changed in every place, for a player who has much and for one who has nothing.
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
