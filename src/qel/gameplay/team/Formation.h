#pragma once

#include <string>

#include "qel/gameplay/develop/model/team/Team.h"

namespace qel {

/// A team while the player moves it about. A spot is a cell of the field from 1, or a place on the bench from -1 down;
/// 0 is nowhere.
class Formation {
 public:
  struct Room {
    // On the field
    int cells = 6;
    // Of them so many may be taken.
    int members = 6;
    int bench = 0;
  };

  Formation() = default;
  /// What does not fit is left out.
  Formation(const Team& team, Room room);

  const Room& room() const { return _room; }
  /// "" where nobody stands.
  const std::string& at(int spot) const;
  int spotOf(const std::string& heroId) const;
  int members() const { return static_cast<int>(_field.size()); }
  int benched() const { return static_cast<int>(_bench.size()); }
  bool full() const { return members() >= _room.members && benched() >= _room.bench; }

  /// Whoever stood there goes where the hero came from. False when the field holds no more.
  bool put(const std::string& heroId, int spot);
  /// Guards to the front, the others behind them, then onto the bench. False when everything is taken.
  bool join(const std::string& heroId, bool guard);
  void leave(const std::string& heroId);

  Team team() const;
  bool operator==(const Formation& other) const { return _field == other._field && _bench == other._bench; }

 private:
  Room _room;
  Team::Places _field, _bench;
};

}  // namespace qel
