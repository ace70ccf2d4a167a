#pragma once

#include <functional>
#include <string>

#include "engine/net/Network.h"
#include "qel/base/Actor.h"

namespace qel {

/// What a web address answered.
struct WebAnswer {
  // 0: nobody answered
  int status = 0;
  // For it has no valid certificate.
  bool isUnproven = false;
  // A map, or null when it made no sense.
  Value content;
  bool ok() const { return status == 200 && content.isMap(); }
};

/// Base of what asks for JSON over HTTP, before and beside the game server. One request at a time: a new one ends the
/// one before. Addresses go into the log, bodies never: they may hold what is nobody's business.
class WebService : public Actor {
 public:
  using Actor::Actor;
  /// What to tell the player about an answer that is not ok.
  std::string problemOf(const WebAnswer& answer, const std::string& address) const;

 protected:
  void ask(HttpRequest request, std::function<void(const WebAnswer&)> answered);
  void stopAsking();

 private:
  Connection _request, _deadline;
};

/// "http://host..." or "https://host...", and nothing that could hide in one.
bool isWebAddress(std::string_view address);

}  // namespace qel
