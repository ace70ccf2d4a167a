#pragma once

#include <string>

#include "common/Event.h"
#include "common/Value.h"
#include "qel/base/View.h"

namespace qel {

/// The Ladder, or another way to fight somebody who is there.
struct ShowLadder {
  // What has just happened.
  std::string tips;
  // 2 leads on to a room for a duel.
  int tabType = 1;
  FIELDS(tips, tabType)
};
inline constexpr View<ShowLadder> kRTPvpEntranceView{"RTPvpEntranceView"};

/// A live fight that the server has begun: both sides' data, and the chance that both share.
struct RTPVPMatch {
  std::string ticket;
  Value playerA, playerB;
  std::int64_t logicSeed = 0;
  // Protocol::live
  std::string battleType;
  // A row of "RTPKRule"
  std::string seasonRule;
  FIELDS(ticket, playerA, playerB, logicSeed, battleType, seasonRule)
};
struct RTPVPResult {
  std::string ticket, winner, reason;
  Value detail;
  FIELDS(ticket, winner, reason, detail)
};

/// The server fights from now on. Whoever leads to it shows it: RTPVPController::show.
inline constexpr Event<RTPVPMatch> EVT_RTPVP_BATTLE_MATCH{"EVT_RTPVP_BATTLE_MATCH"};
/// A match is over, fought or not.
inline constexpr Event<RTPVPResult> EVT_RTPVP_BATTLE_RESULT{"EVT_RTPVP_BATTLE_RESULT"};
inline constexpr Event<> EVT_RTPVP_CONN_SUCC{"EVT_RTPVP_CONN_SUCC"};
inline constexpr Event<> EVT_RTPVP_CONN_FAIL{"EVT_RTPVP_CONN_FAIL"};
/// The battle server does not know this match any more.
inline constexpr Event<> EVT_RTPVP_CONN_ERROR{"EVT_RTPVP_CONN_ERROR"};
/// The rival shows a picture.
struct RTPVPEmoji {
  std::string id, rid;
  FIELDS(id, rid)
};
inline constexpr Event<RTPVPEmoji> EVT_RTPVP_BATTLE_EMOJI{"EVT_RTPVP_BATTLE_EMOJI"};

}  // namespace qel
