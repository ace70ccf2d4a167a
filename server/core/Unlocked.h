#pragma once

#include <string_view>
#include <utility>

#include "server/core/Goods.h"

namespace qel {

/// Handles a request of a function that has to be unlocked first. While it is locked, the player reads what unlocks it.
///
///   handleUnlocked(server, "InfiniteTower", kTeamUp, saveTeam);
template <class Params, class Reply, class Work>
void handleUnlocked(Server& server, std::string_view function, const Ask<Params, Reply>& ask, Work work,
                    std::source_location owner = std::source_location::current()) {
  const auto checked = [function, work = std::move(work)](PlayerData& player, const Params& asked) -> AnswerTo<Reply> {
    if (const int code = refuseLocked(player, function)) return code;
    return work(player, asked);
  };
  server.handle(ask, checked, owner);
}

}  // namespace qel
