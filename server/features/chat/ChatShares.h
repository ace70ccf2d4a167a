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

/// What players show each other in the chat. The server looks it up among what the player owns, so nobody shows what he
/// doesn't have. A feature that keeps reports of fights lets players show them:
///
///   server.get<ChatShares>().reports(GameEnvType::kArena, {
///       .show = [](PlayerData& player, const Value& reportId) { return Value::map({{"names", ...}, {"won", true},
///                                                                                  {"fight", ...}}); },
///       .records = [](const Value& fight) { return replay(fight); }});
class ChatShares {
 public:
  explicit ChatShares(Server& server);

  struct Reports {
    /// {names: both sides', won: by the first, fight: all that it can be shown from again}; null for an unknown id.
    std::function<Value(PlayerData& player, const Value& reportId)> show;
    std::function<Value(const Value& fight)> records;
  };
  void reports(std::string_view gameEnv, Reports reports) { _reports[std::string(gameEnv)] = std::move(reports); }

  void newDay(PlayerData& player);
  /// 0, or the ResultCode to refuse with.
  int share(PlayerData& player, int roomType, int messageType, const Value& object);
  /// Records of a fight that somebody has shown; null when they are gone.
  Value records(const PlayerData& player, std::int64_t messageId) const;

 private:
  Value describe(PlayerData& player, int messageType, const Value& object);
  Server& _server;
  KeptFights _fights;
  std::map<std::string, Reports, std::less<>> _reports;
};

}  // namespace qel
