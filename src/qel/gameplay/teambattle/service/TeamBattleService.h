#pragma once

#include "protocol/teambattle.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of Four Hands. protocol/teambattle.h says what each takes and gives.
class TeamBattleService : public Service {
 public:
  using Service::Service;
  void listenInvitations(Answered invited) { onPush(protocol::teambattle::kPushInvite, std::move(invited)); }
};

}  // namespace qel
