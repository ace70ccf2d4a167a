#pragma once

#include "qel/gameplay/ladder/service/MatchNewsService.h"

namespace qel {

/// Speaks to the server of duels.
class FriendPvpService : public MatchNewsService {
 public:
  using MatchNewsService::MatchNewsService;
};

}  // namespace qel
