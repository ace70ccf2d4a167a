#pragma once

#include <functional>
#include <string>

#include "common/Owner.h"
#include "common/Value.h"
#include "qel/base/Service.h"

namespace qel {

class Client;

/// Keeps the result of a fight or a game on this device until it is forgotten, so that a lost connection or a closed
/// game loses nothing. The owner reports a result, and forgets it when the player knows what came of it. When the
/// player is online again, the owner reports what unreported() answers.
class KeptResult : public Owner {
 public:
  using Send = std::function<void(const Value& params, Service::Answered answered, Service::Failed failed)>;
  /// `name` tells this result from those of other modes.
  KeptResult(Client& client, const std::string& name, Send send)
      : _client(client), _note("_" + name), _send(std::move(send)) {}

  /// Keeps the result on this device, and sends it.
  void report(const Value& params, Service::Answered answered, Service::Failed failed = {});
  /// The kept result, if it has to be reported once more; null while a report is under way, and without a connection.
  Value unreported() const;
  /// Forgets the kept result, unless that is a newer one.
  void forget(const Value& params);

 private:
  std::string keyWithCreateTime() const;
  /// The result as JSON; empty if none is kept.
  std::string kept() const;

  Client& _client;
  // The key under which earlier versions kept the result, the same for all servers.
  const std::string _note;
  const Send _send;
  bool _reporting = false;
};

}  // namespace qel
