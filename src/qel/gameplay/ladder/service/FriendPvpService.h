#pragma once

#include "qel/gameplay/ladder/service/MatchNewsService.h"

namespace qel {

/// The requests and messages of duels. protocol/duel.h says what each takes and gives.
class FriendPvpService : public MatchNewsService {
 public:
  using MatchNewsService::MatchNewsService;
};

}  // namespace qel
