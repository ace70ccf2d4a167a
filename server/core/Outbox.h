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

/// What clients get from us. Answers and pushes are stored with what they tell of, until the client has them: one that
/// loses its line asks again, or finds them when it comes back. What is told is for who is here now.
class Outbox {
 public:
  Outbox(Database& database, Sessions& sessions);

  // --- stored, inside the transaction of the changes that they tell of
  void keepAnswer(const Session& session, std::uint32_t number, const Value& body);
  void push(PlayerRecord& player, int op, Value content);
  /// The whole data goes out: older answers and changes are pointless.
  void forget(const PlayerRecord& player);

  void tell(std::vector<PlayerData*> whom, int op, const Value& content);
  /// All changes were stored, or undone. Then nobody hears of them.
  void sendOrDrop(bool stored);

  /// Once a poll.
  void send();
  /// A client has come, or has come back: what it has not seen.
  void sendAll(Session& session);
  /// Until the client has seen it, or its line ends: an answer that changed nothing is stored nowhere else.
  static void remember(Session& session, std::uint32_t number, std::string answer);
  /// Whether that request was dealt with before. Then it has its answer.
  bool answerAgain(Session& session, std::uint32_t number);
  /// The client has all pushes up to the envelope's number, and the answers to all requests before its `opcode`.
  void seen(Session& session, const Envelope& envelope);
  /// Some of what clients have. False while there is more.
  bool forgetSeen();

 private:
  struct Letter {
    std::vector<PlayerData*> whom;
    // 0 for what is only told.
    std::int64_t id = 0;
    int op = 0;
    Value content;
  };
  struct Seen {
    std::string session;
    std::int64_t push = 0, answer = 0;
  };
  /// Told to everybody at once, or to a crowd one after the other, over several polls.
  struct Told {
    std::vector<PlayerData*> whom;
    int op = 0;
    // Written once for all of them.
    std::string frame;
  };
  using AllSeen = std::map<std::string, Seen, std::less<>>;
  void send(Session& session, std::int64_t id, int op, const Value& content);
  /// To so many of them at most. Gives how many there were.
  std::size_t tell(Told& told, std::size_t most);
  AllSeen::iterator forgetSeen(AllSeen::iterator one);

  Database& _database;
  Sessions& _sessions;
  // With changes that are not stored yet.
  std::vector<Letter> _written;
  std::vector<Letter> _due;
  std::deque<Told> _crowds;
  // By role, to be forgotten together.
  AllSeen _seen;
};

}  // namespace qel
