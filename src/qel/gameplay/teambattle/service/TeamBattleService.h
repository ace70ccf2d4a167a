#pragma once

#include "protocol/teambattle.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of Four Hands. protocol/teambattle.h says what each takes and gives.
class TeamBattleService : public Service {
 public:
  using Service::Service;
  void request(protocol::teambattle::Opcode opcode, Value params, Answered answered = {}, Failed failed = {}) {
    send(opcode, std::move(params), std::move(answered), std::move(failed));
  }
  void listenInvitations(Answered invited) { onPush(protocol::teambattle::kPushInvite, std::move(invited)); }
};

}  // namespace qel
