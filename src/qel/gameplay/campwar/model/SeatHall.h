#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "config/ConfigReader.h"

namespace qel {

/// The hall of a row of "GBCMap": its seats and the ways between them, the same for client and server. Who holds what
/// is the caller's: a camp's number for each place, 0 for none.
///
/// A place counts through the seats from 0; a key, 1000 x + y, is what tables and requests call it.
class SeatHall {
 public:
  struct Seat {
    int key = 0;
    // of "GBCPoint"
    std::string id;
    // What it is; what it earns.
    std::string type, shows;
    int level = 1, room = 1, amount = 0;
    // The camp that lives there.
    int home = 0;
    // Places that one can walk to.
    std::vector<int> next;
  };
  using Owners = std::vector<int>;
  static constexpr int kCamps = 4;

  SeatHall(ConfigReader& config, std::string_view mapId);

  const std::vector<Seat>& seats() const { return _seats; }
  const Seat& seat(int place) const { return _seats.at(static_cast<std::size_t>(place)); }
  /// Seats along each edge: every hall is a square.
  int dimension() const { return _width; }
  /// -1 for a key that the hall lacks.
  int placeOf(std::int64_t key) const;
  /// Places of cells as tables mark them, [x, y] from 1.
  std::vector<int> marked(const Value& points) const;
  int homeOf(int camp) const { return _homes.at(static_cast<std::size_t>(camp)); }
  /// Nobody sits anywhere but at home.
  Owners empty() const;

  /// Armies walk over seats of their camp; the last step may lead to anybody's but another one's home. The places from
  /// the first step to the goal; none when there is no way.
  std::vector<int> way(const Owners& owners, int camp, int from, int to) const;
  /// Which seats of the camp can walk home: only they earn something.
  std::vector<bool> connected(const Owners& owners, int camp) const;

  // "Group_3" is 3; 0 for none.
  static int campOf(std::string_view groupId);
  static std::string groupOf(int camp) { return camp ? "Group_" + std::to_string(camp) : std::string(); }

 private:
  /// From where each place is reached first; -1 where nobody gets.
  std::vector<int> spread(const Owners& owners, int camp, int from, bool beyond) const;

  int _width = 0, _height = 0;
  std::vector<Seat> _seats;
  std::vector<int> _homes;
};

/// Turns the hall by quarters until the camp's own home lies at (width - 1, 0), next to the player.
struct SeatPosition {
  int x = 0, y = 0;
  bool operator==(const SeatPosition&) const = default;
};
SeatPosition CampWarChangeShowPosData(int x, int y, std::string_view campCode, int dimension);
/// The way back: a shown position as the server has it.
SeatPosition campWarServerPosition(int x, int y, std::string_view campCode, int dimension);

}  // namespace qel
