#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "common/Value.h"
#include "server/core/Interval.h"
#include "server/features/chat/ChatHall.h"

namespace qel {

/// Red pockets: gifts of gold in the chat. A few players may open one, each once, and luck decides how much each finds.
/// What is left after a day goes back to the sender.
class RedPockets {
 public:
  explicit RedPockets(Server& server) : _server(server) {}

  /// Posts a red pocket, one of the player's items, in the room that it is for. Returns 0, or the ResultCode to refuse
  /// with.
  int send(PlayerData& player, std::string_view itemId);
  /// Opens a red pocket for the player. Returns {message}, the red pocket as it is afterwards, even if nothing was
  /// left.
  Value open(PlayerData& player, std::int64_t id);
  /// Sends a neighbour's red pocket to everybody.
  void sendAsNeighbour(std::string_view neighbour);
  void poll();

 private:
  std::int64_t post(const ChatHall::Room& room, std::string_view sender, std::string_view itemId, int shares,
                    std::int64_t gold);
  /// Takes somebody's share of a red pocket, as {type, code, amount} entries. Null when none is left, or when this role
  /// has had one.
  Value takeShare(const ChatHall::Room& room, std::int64_t id, std::string_view roleId);
  /// Ends a red pocket, and returns the gold in it to its sender.
  void close(std::int64_t id);
  /// A neighbour who may open a red pocket in this room: anybody of the town, or a member of the club. "" for none.
  std::string drawNeighbour(const ChatHall::Room& room) const;
  /// How many real players may open a red pocket in this room: in the town those who are online, in a club also those
  /// who come later in the day.
  std::int64_t countPeople(const ChatHall::Room& room) const;
  /// Lets a neighbour open the red pocket when real players had their time, or closes it after a day.
  void checkPocket(std::int64_t id, const Value& pocket);
  void postLine(const ChatHall::Room& room, std::string_view neighbour, const std::string& key);
  Server& _server;
  Interval _interval{20'000};
};

}  // namespace qel
