#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "common/Value.h"
#include "server/features/chat/KeptFights.h"

namespace qel {

class Hero;
class PlayerData;
class Server;
class World;

/// A hero with souls, potential and relations: the `params` of a kHero message.
Value heroCard(World& world, const Hero& hero);

/// What players show others in the chat: heroes, their souls, teams and fights. The server looks it up among what the
/// player owns, so nobody shows what he doesn't have. A feature that keeps reports of fights lets players show them:
///
///   server.get<ChatShares>().reports(GameEnvType::kArena, {
///       .show = [](PlayerData& player, const Value& reportId) { return Value::map({{"names", ...}, {"won", true},
///                                                                                  {"fight", ...}}); },
///       .records = [](const Value& fight) { return replay(fight); }});
class ChatShares {
 public:
  explicit ChatShares(Server& server);

  struct Reports {
    /// {names: of both players, won: by the first one, fight: what `records` needs}; null for an unknown report.
    std::function<Value(PlayerData& player, const Value& reportId)> show;
    /// The records to replay a `fight` that `show` has returned.
    std::function<Value(const Value& fight)> records;
  };
  void reports(std::string_view gameEnv, Reports reports) { _reports[std::string(gameEnv)] = std::move(reports); }

  /// Lets the player share things again.
  void newDay(PlayerData& player);
  /// Posts something of the player's, which `object` names as in protocol/chat.h. Returns 0, or the ResultCode to
  /// refuse with.
  int share(PlayerData& player, int roomType, int messageType, const Value& object);
  /// The records of a fight that a message shares; null when the server doesn't keep it any more.
  Value records(const PlayerData& player, std::int64_t messageId) const;

 private:
  /// The message's `params`, with `fight` besides for a report; null for what the player doesn't have.
  Value describe(PlayerData& player, int messageType, const Value& object);
  Server& _server;
  KeptFights _fights;
  std::map<std::string, Reports, std::less<>> _reports;
};

}  // namespace qel
