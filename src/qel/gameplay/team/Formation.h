#pragma once

#include <string>

#include "qel/gameplay/develop/model/team/Team.h"

namespace qel {

/// A team while the player moves it about. A spot is a cell of the field from 1, or a place on the bench from -1 down;
/// 0 is nowhere.
class Formation {
 public:
  struct Room {
    // How many cells the field has.
    int cells = 6;
    // How many heroes may stand on the field.
    int members = 6;
    // How many places the bench has.
    int bench = 0;
  };

  Formation() = default;
  /// Heroes that don't fit into `room` are left out.
  Formation(const Team& team, Room room);

  const Room& room() const { return _room; }
  /// The id of the hero on a spot; "" for a free spot.
  const std::string& at(int spot) const;
  /// 0 for a hero who isn't in the team.
  int spotOf(const std::string& heroId) const;
  /// How many heroes are on the field.
  int members() const { return static_cast<int>(_field.size()); }
  int benchCount() const { return static_cast<int>(_bench.size()); }
  bool full() const { return members() >= _room.members && benchCount() >= _room.bench; }

  /// Puts a hero on a spot. A hero who stood there takes the spot that the new one leaves. False when the spot doesn't
  /// exist or the field is full.
  bool put(const std::string& heroId, int spot);
  /// Puts a hero on the best free cell (TeamRules::freeCell), else on the bench. `guard`: the hero is a tank and
  /// belongs into the first row. False when everything is taken.
  bool join(const std::string& heroId, bool guard);
  void leave(const std::string& heroId);

  Team team() const;
  bool operator==(const Formation& other) const { return _field == other._field && _bench == other._bench; }

 private:
  Room _room;
  Team::Places _field, _bench;
};

}  // namespace qel
