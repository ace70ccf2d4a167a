#pragma once

#include <string>

#include "common/Event.h"
#include "common/Value.h"
#include "qel/base/View.h"

namespace qel {

class Client;

/// The Ladder's main screen.
struct ShowLadder {
  // A message to show first, such as why a match has ended; "" for none.
  std::string tips;
  // 2 also opens a room for a duel.
  int tabType = 1;
  FIELDS(tips, tabType)
};
inline constexpr View<ShowLadder> kRTPvpEntranceView{"RTPvpEntranceView"};

/// Whether the player is in a match of the Ladder, from the search for a rival to the result.
bool isInLadderMatch(Client& client);

/// A live fight that the server has begun: both sides' data, and the random seed that both clients use.
struct RTPVPMatch {
  std::string ticket;
  Value playerA, playerB;
  std::int64_t logicSeed = 0;
  // A type from protocol::live, such as kLadderPvp.
  std::string battleType;
  // A row of "RTPKRule"
  std::string seasonRule;
  FIELDS(ticket, playerA, playerB, logicSeed, battleType, seasonRule)
};
/// How a live fight has ended, as the server tells both players.
struct RTPVPResult {
  std::string ticket, winner, reason;
  // How the loser has left the fight, "disconnect" or "surrender"; null when he has fought to the end.
  Value detail;
  FIELDS(ticket, winner, reason, detail)
};

/// The server has begun a live fight. The mode to which it belongs shows it with RTPVPController::show().
inline constexpr Event<RTPVPMatch> EVT_RTPVP_BATTLE_MATCH{"EVT_RTPVP_BATTLE_MATCH"};
/// A match is over, fought or not.
inline constexpr Event<RTPVPResult> EVT_RTPVP_BATTLE_RESULT{"EVT_RTPVP_BATTLE_RESULT"};
inline constexpr Event<> EVT_RTPVP_CONN_SUCC{"EVT_RTPVP_CONN_SUCC"};
inline constexpr Event<> EVT_RTPVP_CONN_FAIL{"EVT_RTPVP_CONN_FAIL"};
/// The battle server does not know this match any more.
inline constexpr Event<> EVT_RTPVP_CONN_ERROR{"EVT_RTPVP_CONN_ERROR"};
/// The rival has sent an emoji.
struct RTPVPEmoji {
  std::string id, rid;
  FIELDS(id, rid)
};
inline constexpr Event<RTPVPEmoji> EVT_RTPVP_BATTLE_EMOJI{"EVT_RTPVP_BATTLE_EMOJI"};

}  // namespace qel
