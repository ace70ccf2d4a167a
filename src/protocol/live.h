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

/// What clients and server say to each other around a live fight between two players. There is no separate battle
/// server, so the address in a match is "" and the port 0.
///
/// The server plays the fight at 30 frames a second and waits for no client. Clients play the same battle up to the
/// last frame that the server has told them, so no client reports a result.
namespace qel::protocol::live {

struct RoomKind {
  // One of the battle types at the end of this file.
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
  // A row of "RTPKHeroBase": the hero to choose, or to ban.
  std::string heroId;
  FIELDS(heroId)
};
inline constexpr Ask<HeroPick> kPick{4002};

struct Lineup {
  // {cell from "1": hero id}
  std::map<std::string, std::string> waves;
  // Ignored, because these fights have no substitutes.
  std::optional<Value> sub;
  FIELDS(waves, sub)
};
inline constexpr Ask<Lineup> kReady{4003};

/// Seconds that have passed since the current step began.
struct StepTime {
  std::int64_t passTime = 0;
  FIELDS(passTime)
};
inline constexpr Ask<Nothing, StepTime> kPickTime{4004}, kEmbattleTime{4005};
/// The content of a kBanpickStart, as it is now.
inline constexpr Ask<Nothing, Written<LadderChoice>> kPickStatus{4006};
/// Gives up the match or the fight.
inline constexpr Ask<> kLeave{4011};

struct From {
  // The first frame that the client is missing. 0 also asks for `match`, to build the battle anew.
  int from = 0;
  FIELDS(from)
};
struct CaughtUp {
  Written<LiveFrames> frames;
  // Only when `from` was 0.
  std::optional<Written<RTPVPMatch>> match;
  FIELDS(frames, match)
};
/// Sends the frames of the running fight that the client has missed.
inline constexpr Ask<From, CaughtUp> kCatchUp{4012};

/// Milliseconds. Pushes about matches and rooms have the server's time as "at". Clients ignore those that are older
/// than this, because the match or room is over by then.
inline constexpr std::int64_t kNewsLifetime = 60'000;

/// Pushes that the server stores until the client has received them.
enum : int {
  // {step, ban, pick, seconds, heroes, picks: {rid: heroes}, out: heroes, done: [rid]}
  kBanpickStart = 5001,
  // The same as kBanpickStart, whenever something in it has changed.
  kConfirmPick = 5002,
  // {seconds, picks}
  kTeamupStart = 5003,
  // {ready: [rid]}
  kEmbattleReady = 5004,
  // {ticket, playerA, playerB, logicSeed, battleType, seasonRule}: the fight begins.
  kMatch = 5005,
  // {resultData: {ticket, winner: rid, reason, detail}}
  kResult = 5007,
};

/// Messages that are sent once, and lost when the connection is.
// {at: the frame in which the input shall count, id, input}
inline constexpr int kTap = 4013;
// {frame, check}: sent each second, so that the server sees whether the client plays the same battle.
inline constexpr int kSignOfLife = 4014;
// {id: a row of "Emoji"}. The rival gets it as {id, rid}.
inline constexpr int kEmoji = 4015;
// What has happened in the fight: a LiveFrames.
inline constexpr int kFrames = 5006;

/// The battleType of a kMatch.
inline constexpr std::string_view kLadderPvp = "ladder";
inline constexpr std::string_view kFriendPvp = "FriendPvp";
inline constexpr std::string_view kDateBattle = "DateBattle";

}  // namespace qel::protocol::live
