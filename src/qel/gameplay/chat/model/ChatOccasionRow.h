#pragma once

#include <string>
#include <vector>

#include "config/Rows.h"

namespace qel {

/// A row of "ChatOccasion": when neighbours have something to say.
struct ChatOccasionRow {
  static const RowKind kTable;
  std::string id;
  // The kind of occasion: "news", "day", "town", "talk", "person" or "ask".
  std::string from;
  std::string room;
  // Facts that have to be known, and in `fits` their values: {name: [from, to]} or {name: choice of words}.
  std::vector<std::string> facts;
  Value fits;
  // How likely this occasion is chosen, compared with others.
  double weight = 0;
  // Minutes until the occasion may be talked of again, and for how many minutes it is news.
  int pause = 0, fresh = 0;
  // How often another neighbour answers, in percent.
  double answer = 0;
  // Days until a neighbour may use the same words again.
  int rest = 0;

  template <class F>
  void fields(F& f) {
    f("Id", id), f("From", from), f("Room", room), f("Facts", facts), f("If", fits), f("Weight", weight);
    f("Pause", pause), f("Fresh", fresh), f("Answer", answer), f("Rest", rest);
  }
};

}  // namespace qel
