#pragma once

namespace qel {

/// The codes that every service knows; features add their own beside their handlers. A code's text has the code as key.
inline constexpr int GS_SUCCESS = 0;
inline constexpr int GS_BATTLE_VERIFY_ERROR1 = 1004;
inline constexpr int GS_BATTLE_VERIFY_ERROR2 = 1005;
inline constexpr int GS_VERSION_NOMATCH = 1009;
inline constexpr int GS_BATTLE_VERIFY_ERROR3 = 1102;
inline constexpr int GS_KickOut = 10163;
inline constexpr int GS_ClubBossKilled = 12704;
inline constexpr int GS_CLUBBOSS_TEAM_ERROR = 12715;

// What the server's core refuses with.
inline constexpr int GS_UNKNOWN_OPCODE = 1001;
// A handler failed; nothing was changed.
inline constexpr int GS_SERVER_ERROR = 1003;
// No valid ticket, or a role of another account.
inline constexpr int GS_NOT_LOGGED_IN = 1006;
// Something the client should not have sent.
inline constexpr int GS_BAD_REQUEST = 20001;

/// Asks for the player's whole data: {} gives {player, extra: {timeOffset}} and whatever stands beside "player".
inline constexpr int kRequestPlayerInfo = 10001;

/// A push that tells of changed data alone ("d", "del").
inline constexpr int kPushPlayerData = 1000;

/// Client data kept on the server: {} gives {data: {key: value}}; {data: {key: value}} adds; {keys: [...]} deletes.
inline constexpr int kRequestGetCustomData = 10010;
inline constexpr int kRequestSaveCustomData = 10011;
inline constexpr int kRequestDeleteCustomData = 10012;

}  // namespace qel
