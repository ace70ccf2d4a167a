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

/// Milliseconds that go on evenly, whatever becomes of the date: for whoever waits for somebody.
std::int64_t evenMillis(Server& server);

/// Who waits for a match on the Ladder, and who meets whom: somebody of about the own grade, after a while anybody, and
/// in the end a neighbour.
class LadderQueue {
 public:
  explicit LadderQueue(Server& server) : _server(server) {}

  /// At its end, also for who waits already.
  void join(const std::string& rid, int grade);
  void leave(std::string_view rid);
  bool contains(std::string_view rid) const;
  /// Somebody is still there: whoever was silent is forgotten.
  void hear(std::string_view rid);
  /// His line has ended. Until he is heard again he meets neighbours alone: people would wait for him.
  void lose(std::string_view rid);
  /// Two who have found each other, and wait no more. The second may be a neighbour.
  std::optional<std::pair<std::string, std::string>> findRivals();
  /// Somebody did not come to his match: a line may break. After the second time in a day he meets neighbours alone, so
  /// that nobody waits for him in vain again and again.
  void missed(const std::string& absent, const std::string& rival);
  /// Somebody came, and fought: that makes up for a match that he has missed.
  void fought(const std::string& rid);

 private:
  struct Waiting {
    std::string rid;
    int grade;
    std::int64_t since, heard;
    // Until a neighbour will do.
    std::int64_t patience;
    bool here = true;
  };
  std::int64_t now() const;
  int lot(int from, int to) const;
  /// Milliseconds in which only people will do.
  std::int64_t peopleTime() const;
  std::string findNeighbour(PlayerData& player, int grade);

  Server& _server;
  std::vector<Waiting> _waiting;
  // "1_1 n12_1", the latest last.
  std::vector<std::string> _met;
  // People who have met since five in the morning, each pair in the order of their ids.
  std::set<std::pair<std::string, std::string>> _metToday;
  // Whoever has let people wait since then, once for each time that he has not made up for yet.
  std::multiset<std::string> _missedToday;
  std::int64_t _today = 0;
};

}  // namespace qel
