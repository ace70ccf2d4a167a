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

/// The rooms of the chat: who is in them, their latest messages, and who gets new ones. A player has at most one room
/// of each type. A feature with rooms of its own tells which one that is:
///
///   server.get<ChatHall>().open(ChatRoomType::kUnion, [](const PlayerData& player) { return clubOf(player); });
///
/// and posts its news there: hall.postNews(ChatRoomType::kUnion, club, "Club_NewMember", {{"name", name}}).
///
/// Messages are stored as protocol/chat.h describes them. Only `channelIds` are added when they are sent.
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

  /// Adds a room type. `roomOf` returns the id of the player's room; "" for none.
  void open(int roomType, std::function<std::string(const PlayerData&)> roomOf);
  std::string roomOf(int roomType, const PlayerData& player) const;
  /// Deletes the rooms of a type whose club or team exists no more.
  void close(int roomType, const std::function<bool(std::string_view roomId)>& isDisbanded);

  /// Posts a message, {type, sender, content, params ...}, in a room, and returns its id. Players get it with poll().
  std::int64_t post(const Room& room, Value message);
  /// Posts a text of the game: its key, and the params that fill it. If these have a `link`, "view://...", a tap on the
  /// message opens that view. Players who ignore the `sender` don't get the message.
  std::int64_t postNews(int roomType, std::string_view roomId, std::string_view key, Value params,
                        std::string_view sender = {});
  /// Sends a message from one player to another. Both keep it.
  std::int64_t postPrivate(PlayerData& from, PlayerData& to, Value message);

  /// Posts what a player has typed. Returns 0, or the ResultCode to refuse it with.
  int say(PlayerData& player, int roomType, const std::string& roomId, std::string_view typed);
  /// Counts a message that the player is about to post. Returns 0, or the ResultCode to refuse it with: when the player
  /// can't write, posts faster than people type, or repeats the last `words` in the same `place`.
  int refusePost(PlayerData& player, std::string_view words = {}, std::string_view place = {});

  /// A message in one of the rooms that the player shares with others; null for any other. `found` gets the room.
  const Value& find(const PlayerData& player, std::int64_t id, Room* found = nullptr) const;
  /// A message of any room; null when the room doesn't keep it any more.
  const Value& find(const Room& room, std::int64_t id) const;
  /// Whether `writer` has written these words where the player could read them, as far as the chat still has them.
  bool couldRead(const PlayerData& player, std::string_view writer, std::string_view words) const;
  /// Replaces the message with the same id, and everybody in the room sees the change.
  void change(const Room& room, Value message);

  /// The messages for the player that were posted or changed after the number `since`, with all that a client needs.
  protocol::chat::History history(const PlayerData& player, std::int64_t since) const;
  /// Notes the last message that the player has read in a room. Only private rooms have a `roomId`. Returns 0, or the
  /// ResultCode to refuse with.
  int markRead(PlayerData& player, int roomType, const std::string& roomId, std::int64_t id);
  /// The sender of a message, as protocol/chat.h describes one; null for an unknown role id.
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
  /// A stored message with the ids of the channels that show it.
  Value record(int roomType, const std::string& roomId, Value message) const;
  void forgetStrangers(const PlayerData& player, Value& partners) const;
  /// Lets poll() send a message to the players in its room.
  void announce(const Room& room, std::int64_t id);
  /// A message as one of the `lines` of NewMessages.
  Value pushEntry(const Room& room, const Value& message) const;
  /// Sends messages to the players in a room who have the chat open, or to the others. Returns how many got all of
  /// them.
  std::size_t sendLines(const Room& room, const std::set<std::int64_t>& messages, bool toOpenChats);
  /// A number that no message has had yet. Each new message takes one as its id, and each later change of it another,
  /// so that clients can ask for what they have not seen.
  std::int64_t nextNumber();
  /// Gives a new message its id and time, and returns the id.
  std::int64_t stamp(Value& message);

  Server& _server;
  std::map<int, std::function<std::string(const PlayerData&)>> _roomOf;
  std::vector<std::function<void(PlayerData&, const Room&, const std::string&)>> _heard;
  struct Pace {
    // When the player has posted the messages of the last minute, ms.
    std::deque<std::int64_t> times;
    // The place and the words of the last message.
    std::string last;
  };
  // How fast players write: of those who have written in the last minute, by role id.
  std::map<std::string, Pace, std::less<>> _paces;
  /// New or changed messages of a room that have not been sent yet, either to players with the chat open or to others.
  struct Unsent {
    Room room;
    std::set<std::int64_t> messages;
    // The earliest time for the next push, ms.
    std::int64_t notBefore = 0;
  };
  // By the room's key, and whether the messages are for players with the chat open.
  std::map<std::pair<std::string, bool>, Unsent> _unsent;
  // Role ids of players who have the chat open.
  std::set<std::string, std::less<>> _open;
};

}  // namespace qel
