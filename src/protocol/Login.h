#pragma once

namespace qel {

/// The login service speaks JSON over HTTP. Refusals have a status of 400 or more and {"error": text}: 403 for a wrong
/// password, 409 when one address has made many accounts today, 429 when many want to log in, 503 while the house is
/// closed, 507 when its disk is full.
///
///   GET  <version service>/version?version=dev&edition=1
///                                                {"data": {"webApiRoot": address, "version": number,
///                                                "password": whether accounts have one,
///                                                "players": names of accounts, the last that played first; told by a
///                                                           server on the player's own device alone,
///                                                "maintain": why nobody can play now, or nobody with this edition,
///                                                "update": newer data files, {"version", "edition", "force",
///                                                          "address", "files": [{"name", "size", "sha256"}]}}}
///   POST <webApiRoot>/login                      {"account", "password"} gives {"uid", "account", "nickname",
///                                                "ticket", "sec_list", "nextOpenServerTs", "channel"}. A new name
///                                                makes an account, but with "onlyKnown": true the answer is only
///                                                {"isNew": true}. On the player's own device a nickname leads to its
///                                                account, and only there the answer has one
///   GET  <webApiRoot>/announce?openId=<account>  {"announce": text}
///   GET  <webApiRoot>/files/<name>               a file, such as a story or a picture
///
/// An entry of sec_list has "sec" (id), "name", "ip", "port", "state", "onlineFull" (1 when full), "version" and
/// "recommend" (1 for the server to start with).

/// The state of a game server, as the lamp beside its name shows it.
enum class ServerState { kGray = 0, kGreen = 1, kYellow = 2, kRed = 3 };

}  // namespace qel
