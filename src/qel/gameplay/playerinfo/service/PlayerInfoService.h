#pragma once

#include "protocol/playerinfo.h"
#include "qel/base/Service.h"

namespace qel {

/// Asks for the cards of players, and likes them.
class PlayerInfoService : public Service {
 public:
  using Service::Service;
  void request(protocol::playerinfo::Opcode opcode, Value params, Answered answered) {
    send(opcode, std::move(params), std::move(answered));
  }
};

}  // namespace qel
