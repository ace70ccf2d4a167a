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
  // One of the kinds below.
  std::string type;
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
  // A row of "RTPKHeroBase" to choose, or to send home.
  std::string heroId;
  FIELDS(heroId)
};
inline constexpr Ask<HeroPick> kPick{4002};

struct Lineup {
  // Heroes by cell, from "1"
  std::map<std::string, std::string> waves;
  // Nobody waits behind the stage here.
  std::optional<Value> sub;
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
  // The first frame that is missed; 0 begins anew.
  int from = 0;
  FIELDS(from)
};
struct CaughtUp {
  Written<LiveFrames> frames;
  // For who begins anew.
  std::optional<Written<RTPVPMatch>> match;
  FIELDS(frames, match)
};
inline constexpr Ask<From, CaughtUp> kCatchUp{4012};

/// What is said of a match and of a room is about this moment: a push of that kind has the server's time in "at", and a
/// client that starts anew leaves out what is older than this. Milliseconds.
inline constexpr std::int64_t kNews = 60'000;

/// Stored until they arrive.
enum : int {
  // {step, ban, pick, seconds, heroes, picks: {rid: heroes}, out: heroes, done: [rid]}
  kBanpickStart = 5001,
  // The same, whenever something of it has changed.
  kConfirmPick = 5002,
  // {seconds, picks}
  kTeamupStart = 5003,
  // {ready: [rid]}
  kEmbattleReady = 5004,
  // {ticket, playerA, playerB, logicSeed, battleType, seasonRule}
  kMatch = 5005,
  // {resultData: {ticket, winner: rid, reason, detail}}
  kResult = 5007,
};

/// Said once, and lost with the line.
// {at: frame, id, input}
inline constexpr int kTap = 4013;
// {frame, check}, each second.
inline constexpr int kHere = 4014;
// {id: a row of "Emoji"}; to the rival {id, rid}
inline constexpr int kEmoji = 4015;
// LiveFrames
inline constexpr int kFrames = 5006;

/// The battleType of a kMatch.
inline constexpr std::string_view kLadderPvp = "ladder";
inline constexpr std::string_view kFriendPvp = "FriendPvp";
inline constexpr std::string_view kDateBattle = "DateBattle";

}  // namespace qel::protocol::live
