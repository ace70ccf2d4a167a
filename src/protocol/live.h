#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "protocol/Ask.h"
#include "protocol/ladder.h"

namespace qel {
struct LadderChoice;
struct LiveFrames;
struct RTPVPMatch;
}  // namespace qel

/// What clients and the battle server say to each other around a live fight. The game server is the battle server, too:
/// its address is "" and its port 0.
///
/// The server fights, 30 frames a second, and waits for nobody. Clients play the same battle as far as it has said, so
/// nobody reports a result.
namespace qel::protocol::live {

struct RoomKind {
  std::string type;  // one of the kinds below
  FIELDS(type)
};
inline constexpr Ask<RoomKind> kRoom{1001};

struct Join {
  ladder::Ticket battleData;
  std::string roomId;
  FIELDS(battleData, roomId)
};
inline constexpr Ask<Join> kJoin{4001};

struct HeroPick {
  std::string heroId;  // a row of "RTPKHeroBase" to choose, or to send home
  FIELDS(heroId)
};
inline constexpr Ask<HeroPick> kPick{4002};

struct Lineup {
  std::map<std::string, std::string> waves;  // heroes by cell, from "1"
  std::optional<Value> sub;                  // nobody waits behind the stage here
  FIELDS(waves, sub)
};
inline constexpr Ask<Lineup> kReady{4003};

/// Seconds of this step that have gone by.
struct StepTime {
  std::int64_t passTime = 0;
  FIELDS(passTime)
};
inline constexpr Ask<Nothing, StepTime> kPickTime{4004}, kEmbattleTime{4005};
/// What kBanpickStart says, as it is now.
inline constexpr Ask<Nothing, Written<LadderChoice>> kPickStatus{4006};
/// Gives up.
inline constexpr Ask<> kLeave{4011};

struct From {
  int from = 0;  // the first frame that is missed; 0 begins anew
  FIELDS(from)
};
struct CaughtUp {
  Written<LiveFrames> frames;
  std::optional<Written<RTPVPMatch>> match;  // for who begins anew
  FIELDS(frames, match)
};
inline constexpr Ask<From, CaughtUp> kCatchUp{4012};

/// What is said of a match and of a room is about this moment: a push of that kind has the server's time in "at", and a
/// client that starts anew leaves out what is older than this. Milliseconds.
inline constexpr std::int64_t kNews = 60'000;

/// Stored until they arrive.
enum Push : int {
  kBanpickStart = 5001,   // {step, ban, pick, seconds, heroes, picks: {rid: heroes}, out: heroes, done: [rid]}
  kConfirmPick = 5002,    // the same, whenever something of it has changed
  kTeamupStart = 5003,    // {seconds, picks}
  kEmbattleReady = 5004,  // {ready: [rid]}
  kMatch = 5005,          // {ticket, playerA, playerB, logicSeed, battleType, seasonRule}
  kResult = 5007,         // {resultData: {ticket, winner: rid, reason, detail}}
};

/// Said once, and lost with the line.
inline constexpr int kTap = 4013;     // {at: frame, id, input}
inline constexpr int kHere = 4014;    // {frame, check}, each second
inline constexpr int kEmoji = 4015;   // {id: a row of "Emoji"}; to the rival {id, rid}
inline constexpr int kFrames = 5006;  // LiveFrames

/// kRTBattleType
inline constexpr std::string_view kLadderPvp = "ladder";
inline constexpr std::string_view kFriendPvp = "FriendPvp";
inline constexpr std::string_view kDateBattle = "DateBattle";

}  // namespace qel::protocol::live
