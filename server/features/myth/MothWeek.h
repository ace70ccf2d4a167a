#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "server/core/Kept.h"

namespace qel {

struct ActivityRow;
class Neighbour;

/// The Moth Week between clubs: each member's best run counts for the club, and its tasks count what all members do. Of
/// people this is kept; a neighbour sets out once a week, and what he brings home follows from his strength.
class MothWeek {
 public:
  /// Somebody came home with so many points.
  static constexpr std::string_view kHome = "mothHome";

  explicit MothWeek(Server& server);

  // --- for makers. What they return is shown.
  /// So many members of so many clubs are home at once, those of the player's own among them.
  std::string sendOut(PlayerData& player, std::size_t clubs, std::size_t members);
  /// A club has caught nothing yet; "" is the player's own.
  std::string empty(PlayerData& player, std::string club);

 private:
  struct Catch {
    using Done = std::map<std::string, double>;
    // When it began, server ms.
    std::int64_t week = 0;
    // Of people, by role id.
    std::map<std::string, double> best;
    // By task
    Done done;
    // By week, for members long away.
    std::map<std::string, Done> weeksBefore;
    FIELDS(week, best, done, weeksBefore)
  };
  /// {club id: score}, or {role id: score}, the best first.
  using Table = std::vector<std::pair<std::string, double>>;

  Catch catchOf(const std::string& club, std::int64_t week) const;
  double bestRun(const Neighbour& one) const;
  /// Everybody of a club who has been out so far, by role id.
  Table playersOf(const std::string& club, std::int64_t week) const;
  /// The neighbours among them.
  std::vector<const Neighbour*> scouts(const std::string& club, std::int64_t week) const;
  const Table& table(std::int64_t week);
  /// Final once the week is over, whoever asks when.
  int placeOf(const std::string& club, std::int64_t week);

  void beginRanking(PlayerData& player, const std::string& path, const ActivityRow& row);
  void countRun(PlayerData& player, const std::string& path, const ActivityRow& row, const Deed& deed);
  void showRanking(PlayerData& player, const std::string& path, const ActivityRow& row);
  Answer showPlayers(PlayerData& player, const std::string& path, const Value& param);
  void payPlace(PlayerData& player, const std::string& path, const ActivityRow& row);
  void countTasks(PlayerData& player, const std::string& path, const ActivityRow& row, const Deed& deed);
  void showTasks(PlayerData& player, const std::string& path, const ActivityRow& row);

  Server& _server;
  Kept<Catch> _catches;
  Table _table;
  std::int64_t _tableWeek = 0, _tableAge = 0;
};

}  // namespace qel
