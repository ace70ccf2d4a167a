#pragma once

#include <string>

#include "qel/gameplay/develop/model/team/Team.h"

namespace qel {

/// A team while the player moves it about. A spot is a cell of the field from 1, or a place on the bench from -1 down;
/// 0 is nowhere.
class Formation {
 public:
  struct Room {
    // Cells of the field.
    int cells = 6;
    // How many heroes may stand on the field.
    int members = 6;
    int bench = 0;
  };

  Formation() = default;
  /// Heroes that don't fit into `room` are left out.
  Formation(const Team& team, Room room);

  const Room& room() const { return _room; }
  /// "" where nobody stands.
  const std::string& at(int spot) const;
  int spotOf(const std::string& heroId) const;
  int members() const { return static_cast<int>(_field.size()); }
  int benched() const { return static_cast<int>(_bench.size()); }
  bool full() const { return members() >= _room.members && benched() >= _room.bench; }

  /// Puts a hero on a spot; one who stood there goes to where this one came from. False when the field holds no more.
  bool put(const std::string& heroId, int spot);
  /// Puts a hero on the best free cell (TeamRules::freeCell), else on the bench. False when everything is taken.
  bool join(const std::string& heroId, bool guard);
  void leave(const std::string& heroId);

  Team team() const;
  bool operator==(const Formation& other) const { return _field == other._field && _bench == other._bench; }

 private:
  Room _room;
  Team::Places _field, _bench;
};

}  // namespace qel
