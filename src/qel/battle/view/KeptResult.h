#pragma once

#include <functional>
#include <string>

#include "common/Owner.h"
#include "common/Value.h"
#include "qel/base/Service.h"

namespace qel {

class Client;

/// How a fight ended, on this device until the server has answered it: a lost line or a closed game loses nothing.
/// Whoever reports a result keeps it first, and sends what is left the next time the player is here.
class KeptResult : public Owner {
 public:
  using Send = std::function<void(const Value& params, Service::Answered answered, Service::Failed failed)>;
  /// `name` tells it from those of other modes. `send` is the request for report() and sendLeft().
  KeptResult(Client& client, std::string name, Send send = {})
      : _client(client), _name(std::move(name)), _send(std::move(send)) {}

  /// Keeps it until the server has answered.
  void report(const Value& params, Service::Answered answered = {}, Service::Failed failed = {});
  /// Reports what an earlier visit has left; nothing while a report is under way.
  void sendLeft(Service::Answered answered = {});

  void keep(const Value& params);
  void forget();
  /// What had no answer; null when there is none, or no server to send it to.
  Value left() const;

 private:
  std::string place() const;

  Client& _client;
  const std::string _name;
  const Send _send;
  bool _reporting = false;
};

}  // namespace qel
