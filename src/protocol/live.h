#pragma once

#include <cstdint>
#include <string_view>

/// What clients and the battle server say to each other around a live fight. The game server is the battle server, too:
/// its address is "" and its port 0.
///
/// The server fights, 30 frames a second, and waits for nobody. Clients play the same battle as far as it has said, so
/// nobody reports a result.
namespace qel::protocol::live {

enum Opcode : int {
  kRoom = 1001,          // {type: one of the kinds below} -> {}
  kJoin = 4001,          // {battleData: {ticket}, roomId} -> {}
  kPick = 4002,          // {heroId}: a row of "RTPKHeroBase" to choose, or to send home -> {}
  kReady = 4003,         // {waves: {"1": hero}, sub: {}} -> {}
  kPickTime = 4004,      // {} -> {passTime}: seconds of this step
  kEmbattleTime = 4005,  // {} -> {passTime}
  kPickStatus = 4006,    // {} -> what kBanpickStart says, as it is now
  kLeave = 4011,         // {} -> {}: gives up
  kCatchUp = 4012,       // {from: frame} -> {match: as kMatch, frames: LiveFrames from there on}
};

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
