#pragma once

#include "protocol/ladder.h"
#include "qel/gameplay/ladder/service/MatchNewsService.h"

namespace qel {

/// The requests and messages of the Ladder. protocol/ladder.h says what each takes and gives.
class LadderService : public MatchNewsService {
 public:
  using MatchNewsService::MatchNewsService;
  void listenMatch(Answered came) { listen(protocol::ladder::kMatched, std::move(came)); }
  void listenMatchFail(Answered came) { listen(protocol::ladder::kMatchFailed, std::move(came)); }
};

}  // namespace qel
