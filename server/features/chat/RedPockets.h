#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "common/Value.h"
#include "server/core/Beat.h"
#include "server/features/chat/ChatHall.h"

namespace qel {

/// Gifts of gold in the chat: so many may reach in, each once, and luck decides who finds how much. What nobody took
/// within a day goes back.
class RedPockets {
 public:
  explicit RedPockets(Server& server) : _server(server) {}

  /// Hands an item of the player's over to the chat that it is for. 0, or the ResultCode to refuse with.
  int send(PlayerData& player, std::string_view itemId);
  /// {message}: as it is now, whether or not there was something left.
  Value open(PlayerData& player, std::int64_t id);
  /// Neighbours give one in the evening, and reach in when people had their minute.
  void give(std::string_view neighbour);
  void poll();

 private:
  std::int64_t post(const ChatHall::Room& room, std::string_view sender, std::string_view itemId, int shares,
                    std::int64_t gold);
  /// What is found: {type, code, amount} entries. Null when nothing is left or they had theirs.
  Value reachIn(const ChatHall::Room& room, std::int64_t id, std::string_view roleId);
  void close(std::int64_t id);
  /// A neighbour reaches in, or it closes.
  void lookAfter(std::int64_t id, const Value& pocket);
  void say(const ChatHall::Room& room, std::string_view neighbour, const std::string& key);
  Server& _server;
  Beat _beat{20'000};
};

}  // namespace qel
