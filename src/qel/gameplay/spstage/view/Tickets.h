#pragma once

#include "engine/Node.h"

namespace qel {

/// Shows the tries of the day as a row of tickets: `left` of `most` are bright, the used ones are grey.
inline void showTickets(Node& row, const Node& ticket, int left, int most) {
  row.removeChildren();
  for (int i = 0; i < most; ++i) {
    Node& one = row.add(ticket.clone());
    one.setVisible(true).setGray(i >= left).setOpacity(i < left ? 255 : 90);
  }
}

}  // namespace qel
