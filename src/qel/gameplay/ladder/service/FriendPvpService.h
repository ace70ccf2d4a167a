#pragma once

#include "qel/gameplay/ladder/service/MatchNewsService.h"

namespace qel {

class FriendPvpService : public MatchNewsService {
 public:
  using MatchNewsService::MatchNewsService;
};

}  // namespace qel
