#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace qel {

class PlayerData;
class Server;

/// Milliseconds of a clock that never jumps, also when the date of the device changes. For players who wait for each
/// other.
std::int64_t steadyMillis(Server& server);

/// The players who wait for a match on the Ladder, and who meets whom: a real player of about the same grade, after a
/// while one of any grade, and in the end a neighbour.
class LadderQueue {
 public:
  explicit LadderQueue(Server& server) : _server(server) {}

  /// Puts a player at the end of the queue, also one who waits already.
  void join(const std::string& rid, int grade);
  void leave(std::string_view rid);
  bool contains(std::string_view rid) const;
  /// Notes that a player is still there. Players who are silent are forgotten.
  void noteSignOfLife(std::string_view rid);
  /// Notes that a player's connection has ended. Until noteSignOfLife() he meets only neighbours, so that nobody waits
  /// for him in vain.
  void noteDisconnected(std::string_view rid);
  /// Takes two players who suit each other out of the queue. The second may be a neighbour.
  std::optional<std::pair<std::string, std::string>> findRivals();
  /// Notes that a player has missed a match, perhaps by a broken connection. After the second time in a day such a
  /// player meets neighbours alone, so that nobody waits in vain again and again.
  void noteMissed(const std::string& absent, const std::string& rival);
  /// Notes that a player has fought, which makes up for a missed match.
  void noteFought(const std::string& rid);

 private:
  struct Waiting {
    std::string rid;
    int grade;
    std::int64_t since, heard;
    // Milliseconds after which the player meets a neighbour, if no real player was found.
    std::int64_t patience;
    bool isConnected = true;
  };
  std::int64_t now() const;
  int randomBetween(int from, int to) const;
  /// Milliseconds in which only real players are looked for.
  std::int64_t peopleTime() const;
  std::string findNeighbour(PlayerData& player, int grade);

  Server& _server;
  std::vector<Waiting> _waiting;
  // Players with the neighbours whom they have met, such as "1_1 n12_1", the latest last.
  std::vector<std::string> _met;
  // People who have met since five in the morning, each pair in the order of their ids.
  std::set<std::pair<std::string, std::string>> _metToday;
  // Players who have missed a match since five in the morning, once for each match that they have not made up for.
  std::multiset<std::string> _missedToday;
  // The game day to which _metToday and _missedToday belong.
  std::int64_t _today = 0;
};

}  // namespace qel
