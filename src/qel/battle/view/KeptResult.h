#pragma once

#include <functional>
#include <string>

#include "common/Owner.h"
#include "common/Value.h"
#include "qel/base/Service.h"

namespace qel {

class Client;

/// How a fight or a game ended, on this device until it is forgotten: a lost line or a closed game loses nothing.
/// Whoever reports a result forgets it when the player knows what came of it, and reports what is left the next time
/// the player is here.
class KeptResult : public Owner {
 public:
  using Send = std::function<void(const Value& params, Service::Answered answered, Service::Failed failed)>;
  /// `name` tells it from those of other modes.
  KeptResult(Client& client, const std::string& name, Send send)
      : _client(client), _note("_" + name), _send(std::move(send)) {}

  /// Keeps it, and sends it.
  void report(const Value& params, Service::Answered answered, Service::Failed failed = {});
  /// What an earlier visit has left; null while a report is under way, and without a server to send it to.
  Value left() const;
  /// Leaves a newer one alone.
  void forget(const Value& params);

 private:
  std::string ownNote() const;
  std::string kept() const;

  Client& _client;
  // As earlier versions wrote it, for whatever theatre.
  const std::string _note;
  const Send _send;
  bool _reporting = false;
};

}  // namespace qel
