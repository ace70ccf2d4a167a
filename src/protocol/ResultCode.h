#pragma once

namespace qel {

/// Result codes that belong to no single feature. Features have their own in their headers of src/protocol. The text
/// that players read has the code as its key.
inline constexpr int GS_SUCCESS = 0;
// The reported battle is not the one that is open, or the report has no usable inputs.
inline constexpr int GS_BATTLE_VERIFY_ERROR1 = 1004;
// The server has played the reported battle again, with another result.
inline constexpr int GS_BATTLE_VERIFY_ERROR2 = 1005;
// Client and server have different versions of the game.
inline constexpr int GS_VERSION_NOMATCH = 1009;
// Handled like GS_BATTLE_VERIFY_ERROR2; the local server never sends it.
inline constexpr int GS_BATTLE_VERIFY_ERROR3 = 1102;
// What this client shows is out of date, mostly because another client of the player has played on.
inline constexpr int GS_KickOut = 10163;
inline constexpr int GS_ClubBossKilled = 12704;
// The player's team for the club boss is empty.
inline constexpr int GS_CLUBBOSS_TEAM_ERROR = 12715;

// Codes with which the server's core refuses a request.
inline constexpr int GS_UNKNOWN_OPCODE = 1001;
// A handler failed; nothing was changed.
inline constexpr int GS_SERVER_ERROR = 1003;
// No valid ticket, or a role of another account.
inline constexpr int GS_NOT_LOGGED_IN = 1006;
// The client should not have sent this request, or not with these parameters.
inline constexpr int GS_BAD_REQUEST = 20001;

/// Asks for the player's whole data. The reply is {player, extra: {timeOffset}}, and any branches beside "player".
inline constexpr int kRequestPlayerInfo = 10001;

/// The push that carries changes of the player's data ("d", "del") and nothing else.
inline constexpr int kPushPlayerData = 1000;

/// Client data kept on the server: {} gives {data: {key: value}}; {data: {key: value}} adds; {keys: [...]} deletes.
inline constexpr int kRequestGetCustomData = 10010;
inline constexpr int kRequestSaveCustomData = 10011;
inline constexpr int kRequestDeleteCustomData = 10012;

}  // namespace qel
