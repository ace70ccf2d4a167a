#pragma once

#include <source_location>

#include "protocol/campwar.h"
#include "protocol/develop.h"
#include "server/core/CallHandler.h"
#include "server/core/Goods.h"
#include "server/core/Server.h"
#include "server/features/campwar/SeatVisit.h"

namespace qel {

/// 0 for players who may enter the hall, which takes a camp; else the ResultCode to refuse with.
inline int whyNoVisit(PlayerData& player) {
  if (const int code = refuseLocked(player, "GroupBattle")) return code;
  return SeatHall::campOf(player.at("player.groupId").view()) ? 0 : int(protocol::campwar::kNoCamp);
}

/// Handles a request of the Seat War. All that is due happens before it, and afterwards everybody who has the hall open
/// hears what has changed. Handlers take (visit, asked), or the visit alone.
template <class Params, class Reply>
void handleVisit(Server& server, const Ask<Params, Reply>& ask, auto handler,
                 std::source_location owner = std::source_location::current()) {
  const auto answer = [&server, handler](PlayerData& player, const Params& asked) -> AnswerTo<Reply> {
    if (const int code = whyNoVisit(player)) return code;
    auto& war = server.get<CampWarHost>();
    // Most events that are due were run by server.beforeRequest. One that failed there fails here again, and refuses
    // the request.
    war.catchUp();
    SeatVisit visit{server, war, player};
    visit.beginSeasonIfNew();
    const AnswerTo<Reply> answered = callHandler(handler, asked, visit);
    war.updateHomeScreen(player);
    war.announce();
    return answered;
  };
  server.handle(ask, answer, owner);
  // After a long time without requests, weeks of fights may be due. They are kept even if the request is refused.
  server.beforeRequest(ask.opcode, [&server](PlayerData& player) {
    if (!whyNoVisit(player)) server.get<CampWarHost>().catchUp();
  });
}

// The parts of the Seat War, each with its own requests.
void seatArmies(Server& server);
void seatCamps(Server& server);

}  // namespace qel
