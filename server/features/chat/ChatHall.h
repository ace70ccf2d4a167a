#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>

#include "common/Value.h"
#include "protocol/chat.h"

namespace qel {

class PlayerData;
class Server;

/// The rooms in which people talk: who is in them, what was said last, and who hears it. Everybody has at most one room
/// of a kind; a feature with rooms of its own says which:
///
///   server.get<ChatHall>().open(ChatRoomType::kUnion, [](const PlayerData& player) { return clubOf(player); });
///
/// and puts its news there: hall.postNews(ChatRoomType::kUnion, club, "Club_NewMember", {{"name", name}}).
/// Messages are those of protocol/chat.h; what they look like to somebody is record()'s.
class ChatHall {
 public:
  explicit ChatHall(Server& server);
  ChatHall(const ChatHall&) = delete;
  ChatHall& operator=(const ChatHall&) = delete;

  struct Room {
    int type = 0;
    std::string id;
    bool operator==(const Room&) const = default;
  };

  /// Adds a kind of rooms. `roomOf` gives the id of the player's room; "" for none.
  void open(int roomType, std::function<std::string(const PlayerData&)> roomOf);
  std::string roomOf(int roomType, const PlayerData& player) const;
  /// Deletes those rooms of a kind whose members have parted for good.
  void close(int roomType, const std::function<bool(std::string_view roomId)>& isDisbanded);

  /// Puts a message, {type, sender, content, params ...}, into a room and tells whoever is there. Gives its id.
  std::int64_t post(const Room& room, Value message);
  /// Posts a text of the game: its key, and what fills it. When that has a `link`, "view://...", a tap on the message
  /// opens it. Players who ignore the `sender` don't get the message.
  std::int64_t postNews(int roomType, std::string_view roomId, std::string_view key, Value params,
                        std::string_view sender = {});
  /// Sends a message from one player to another. Both keep it.
  std::int64_t postPrivate(PlayerData& from, PlayerData& to, Value message);

  /// A line that a player typed. 0, or the ResultCode to refuse it with.
  int say(PlayerData& player, int roomType, const std::string& roomId, std::string_view typed);
  /// Nobody posts anything faster than people write, nor says the same twice in one place. 0, or the ResultCode to
  /// refuse with.
  int refusePost(PlayerData& player, std::string_view words = {}, std::string_view place = {});

  /// A message that the player can hear; null for any other. `found` gets its room.
  const Value& find(const PlayerData& player, std::int64_t id, Room* found = nullptr) const;
  /// A message of any room; null when it was forgotten.
  const Value& find(const Room& room, std::int64_t id) const;
  /// Whether somebody has written this where the player could read it, as far as the chat remembers.
  bool couldRead(const PlayerData& player, std::string_view writer, std::string_view words) const;
  /// Replaces the message with the same id, and everybody in the room sees the change.
  void change(const Room& room, Value message);

  /// What was said or changed after the number `since`, for somebody who comes, or comes back.
  protocol::chat::History history(const PlayerData& player, std::int64_t since) const;
  /// Notes the last message that the player has read. Shared rooms need no id, since a player has one of a kind at
  /// most. 0, or the ResultCode to refuse with.
  int markRead(PlayerData& player, int roomType, const std::string& roomId, std::int64_t id);
  /// Who somebody is, as messages show it.
  Value sender(std::string_view roleId) const;

  /// `heard` is called when a real player has just said something in a shared room.
  void onSaid(std::function<void(PlayerData& person, const Room& room, const std::string& line)> heard) {
    _heard.push_back(std::move(heard));
  }

  /// Notes whether the player has the chat open, and so gets all messages.
  void setOpen(const PlayerData& player, bool isOpen);
  /// Sends new messages to the players in their rooms.
  void poll();

 private:
  /// The server's owner has switched the chat off. Players can still read.
  bool isClosed() const;
  Value record(int roomType, const std::string& roomId, Value message) const;
  void forgetStrangers(const PlayerData& player, Value& partners) const;
  void announce(const Room& room, std::int64_t id);
  Value pushEntry(const Room& room, const Value& message) const;
  /// Returns how many players have got the messages.
  std::size_t sendLines(const Room& room, const std::set<std::int64_t>& messages, bool toOpenChats);
  std::int64_t nextNumber();
  std::int64_t stamp(Value& message);

  Server& _server;
  std::map<int, std::function<std::string(const PlayerData&)>> _roomOf;
  std::vector<std::function<void(PlayerData&, const Room&, const std::string&)>> _heard;
  struct Pace {
    // When the player's messages of the last minute came, ms.
    std::deque<std::int64_t> times;
    // What was said, and where.
    std::string last;
  };
  // Of players who have written in the last minute, by role id.
  std::map<std::string, Pace, std::less<>> _paces;
  /// Messages that players with the chat open, or those without, have not got yet.
  struct Unsent {
    Room room;
    std::set<std::int64_t> messages;
    // The next push comes no earlier, ms.
    std::int64_t notBefore = 0;
  };
  // By room, and whether it is for players with the chat open.
  std::map<std::pair<std::string, bool>, Unsent> _unsent;
  // Role ids of players who have the chat open.
  std::set<std::string, std::less<>> _open;
};

}  // namespace qel
