#pragma once

#include <functional>
#include <string>

#include "engine/net/Network.h"
#include "qel/base/Actor.h"

namespace qel {

/// What a web address answered.
struct WebAnswer {
  // The HTTP status; 0 when nobody answered.
  int status = 0;
  // The other end has no valid certificate, so nothing was asked.
  bool hasInvalidCertificate = false;
  // The JSON map that came; null when it was something else.
  Value content;
  bool ok() const { return status == 200 && content.isMap(); }
};

/// Base of services that ask for JSON over HTTP, before and beside the game server. One request at a time: a new one
/// ends the one before. Addresses go into the log, bodies never, because they may hold private data.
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

/// Whether the text is "http://host..." or "https://host...", without blanks, quotes or other odd characters.
bool isWebAddress(std::string_view address);

}  // namespace qel
