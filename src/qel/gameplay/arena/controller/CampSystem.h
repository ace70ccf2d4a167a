#pragma once

#include <functional>
#include <string>
#include <vector>

#include "protocol/arena.h"
#include "qel/base/Actor.h"

namespace qel {

/// The choice of a camp: once, and for good.
class CampSystem : public Actor {
 public:
  using Actor::Actor;
  using Camp = protocol::arena::Camp;
  /// Whether the player has no camp yet, and the level to choose one.
  bool canChoose() const;
  void requestQueryCampInfo(std::function<void(std::vector<Camp> camps, const std::string& recommended)> done);
  /// Who joined lately: "Hazel is a Tarvik now."
  void requestQueryBroadCast(std::function<void(const std::string& news)> done);
  void requestEnterCamp(const std::string& campId, std::function<void()> done);
};

}  // namespace qel
