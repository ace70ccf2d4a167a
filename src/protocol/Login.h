#pragma once

namespace qel {

/// The login service speaks JSON over HTTP. Refusals have a status of 400 or more and {"error": text}: 403 for a wrong
/// password, 409 when one address has made many accounts today, 429 when too many log in at once, 503 while the server
/// is closed, 507 when its disk is full.
///
///   GET  <version service>/version?version=dev&edition=1
///                                                {"data": {"webApiRoot": address, "version": number,
///                                                "password": whether accounts have one,
///                                                "players": names of accounts, the last that played first; only from
///                                                           a server on the player's own device,
///                                                "maintain": why nobody can play now, or nobody with this edition,
///                                                "update": newer data files, {"version", "edition", "force",
///                                                          "address", "files": [{"name", "size", "sha256"}]}}}
///   POST <webApiRoot>/login                      {"account", "password"} gives {"uid", "account", "nickname",
///                                                "ticket", "sec_list", "nextOpenServerTs", "channel"}. A new name
///                                                makes an account, but with "onlyKnown": true the answer is only
///                                                {"isNew": true}. A server on the player's own device also
///                                                finds accounts by their nickname; other servers answer with an
///                                                empty "nickname"
///   GET  <webApiRoot>/announce?openId=<account>  {"announce": text}
///   GET  <webApiRoot>/files/<name>               a file, such as a story or a picture
///
/// An entry of sec_list has "sec" (id), "name", "ip", "port", "state", "onlineFull" (1 when full), "version" and
/// "recommend" (1 for the server to start with).

/// The state of a game server, shown by the colour of a dot beside its name: closed (grey), or how full it is.
enum class ServerState { kGray = 0, kGreen = 1, kYellow = 2, kRed = 3 };

}  // namespace qel
