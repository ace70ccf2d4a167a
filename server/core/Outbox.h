#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <string>
#include <vector>

#include "common/Value.h"
#include "protocol/Frame.h"
#include "server/core/Database.h"
#include "server/core/PlayerRecord.h"

namespace qel {

class Sessions;
struct Session;

/// The messages to clients. Answers and pushes are stored with the changes that they tell of, until the client has
/// them: one that loses its connection asks again, or gets them when it comes back. Messages of tell() aren't stored
/// and go only to clients that are connected now.
class Outbox {
 public:
  Outbox(Database& database, Sessions& sessions);

  // --- stored, inside the transaction of the changes that they tell of
  void keepAnswer(const Session& session, std::uint32_t number, const Value& body);
  void push(PlayerRecord& player, int op, Value content);
  /// Drops the player's stored answers and data changes. The client gets the whole data instead.
  void forget(const PlayerRecord& player);

  void tell(std::vector<PlayerData*> whom, int op, const Value& content);
  /// Call it when all changes were stored, or undone. If they were undone, the messages about them are dropped.
  void sendOrDrop(bool stored);

  /// Sends the messages about changes that are stored. Call it once a poll.
  void send();
  /// Sends all pushes that the client hasn't seen, when it has connected.
  void sendAll(Session& session);
  /// Keeps an answer in memory until the client has seen it or disconnects: one that changed nothing isn't stored.
  static void remember(Session& session, std::uint32_t number, std::string answer);
  /// Whether the request was dealt with before. If so, its answer is sent again.
  bool answerAgain(Session& session, std::uint32_t number);
  /// Notes that the client has all pushes up to the envelope's number, and all answers before request `opcode`.
  void noteSeen(Session& session, const Envelope& envelope);
  /// Deletes some of the messages that clients have. False while there are more.
  bool deleteSeen();

 private:
  struct PendingMessage {
    std::vector<PlayerData*> whom;
    // The message's row in the table "push"; 0 for one of tell().
    std::int64_t id = 0;
    int op = 0;
    Value content;
  };
  // A client has all pushes up to `push`, and the answers to all requests before `answer`.
  struct Seen {
    std::string session;
    std::int64_t push = 0, answer = 0;
  };
  /// A message of tell() on its way. Many players get it one after the other, over several polls.
  struct Broadcast {
    std::vector<PlayerData*> whom;
    int op = 0;
    // The encoded message, the same for all.
    std::string frame;
  };
  using AllSeen = std::map<std::string, Seen, std::less<>>;
  void send(Session& session, std::int64_t id, int op, const Value& content);
  /// Sends the message to at most `most` players, and returns to how many.
  std::size_t sendToSome(Broadcast& broadcast, std::size_t most);
  AllSeen::iterator deleteSeen(AllSeen::iterator one);

  Database& _database;
  Sessions& _sessions;
  // Messages about changes that are not stored yet.
  std::vector<PendingMessage> _written;
  // Messages about stored changes, for the next send().
  std::vector<PendingMessage> _due;
  // Broadcasts that some of their players haven't got yet.
  std::deque<Broadcast> _broadcasts;
  // What clients have, by role. deleteSeen() deletes it from the database, many rows at a time.
  AllSeen _seen;
};

}  // namespace qel
