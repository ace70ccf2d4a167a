#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "config/ConfigReader.h"

namespace qel {

/// The hall of a row of "GBCMap": its seats and the ways between them, for client and server alike. It doesn't know who
/// holds which seat; callers pass that as Owners: the number of a camp for each place, 0 for none.
///
/// A seat has two numbers: its place counts all seats from 0; its key, 1000 x + y, is what tables and requests use.
class SeatHall {
 public:
  struct Seat {
    int key = 0;
    // A row of "GBCPoint".
    std::string id;
    // The kind of seat, such as "KING", and the item that it earns.
    std::string type, earnedItem;
    // `room` is the number of armies that can sit there, `amount` what the seat earns in an hour.
    int level = 1, room = 1, amount = 0;
    // The camp whose home it is; 0 for none.
    int home = 0;
    // The places of the neighbouring seats to which an army can walk.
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
  /// The owners at the beginning, when each camp has only its home.
  Owners firstOwners() const;

  /// The places that an army passes, from the first step to the goal; empty when there is no way. It crosses only seats
  /// of its camp. The goal can be any seat except another camp's home.
  std::vector<int> way(const Owners& owners, int camp, int from, int to) const;
  /// For each place, whether the camp has a way from there to its home. Only such seats earn something.
  std::vector<bool> connected(const Owners& owners, int camp) const;

  /// The number of a camp, such as 3 for "Group_3"; 0 for none.
  static int campOf(std::string_view groupId);
  static std::string groupOf(int camp) { return camp ? "Group_" + std::to_string(camp) : std::string(); }

 private:
  /// For each place the one before it on the way from `from`; -1 for places that can't be reached. `beyond` includes
  /// seats next to the camp's own that it doesn't hold.
  std::vector<int> spread(const Owners& owners, int camp, int from, bool beyond) const;

  int _width = 0, _height = 0;
  std::vector<Seat> _seats;
  std::vector<int> _homes;
};

/// Column and row of a seat.
struct SeatPosition {
  int x = 0, y = 0;
  bool operator==(const SeatPosition&) const = default;
};
/// Turns a position of the server into the one that a player of the camp sees: his own home is always at (dimension -
/// 1, 0), next to him.
SeatPosition CampWarChangeShowPosData(int x, int y, std::string_view campCode, int dimension);
/// The reverse: turns a position that the player sees into the server's.
SeatPosition campWarServerPosition(int x, int y, std::string_view campCode, int dimension);

}  // namespace qel
