#pragma once

namespace qel {

/// The codes that every service knows; features add their own beside their handlers. A code's text has the code as key.
enum ResultCode : int {
  GS_SUCCESS = 0,
  GS_BATTLE_VERIFY_ERROR1 = 1004,
  GS_BATTLE_VERIFY_ERROR2 = 1005,
  GS_VERSION_NOMATCH = 1009,
  GS_BATTLE_VERIFY_ERROR3 = 1102,
  GS_KickOut = 10163,
  GS_ClubBossKilled = 12704,
  GS_CLUBBOSS_TEAM_ERROR = 12715,

  // What the server's core refuses with.
  GS_UNKNOWN_OPCODE = 1001,
  GS_BAD_REQUEST = 1002,     // the frame or its parameters make no sense
  GS_SERVER_ERROR = 1003,    // a handler failed; nothing was changed
  GS_NOT_LOGGED_IN = 1006,   // no valid ticket, or a role of another account
};

/// Asks for the player's whole data: {} gives {player, extra: {timeOffset}} and whatever stands beside "player".
inline constexpr int kRequestPlayerInfo = 10001;

/// Client data kept on the server.
inline constexpr int kRequestGetCustomData = 10010;
inline constexpr int kRequestSaveCustomData = 10011;
inline constexpr int kRequestDeleteCustomData = 10012;

}  // namespace qel
