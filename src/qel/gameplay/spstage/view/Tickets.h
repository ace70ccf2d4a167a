#pragma once

#include "engine/Node.h"

namespace qel {

/// Fills a row with a ticket for each fight of the day. Used tickets are grey.
inline void showTickets(Node& row, const Node& ticket, int left, int most) {
  row.removeChildren();
  for (int i = 0; i < most; ++i) {
    Node& one = row.add(ticket.clone());
    one.setVisible(true).setGray(i >= left).setOpacity(i < left ? 255 : 90);
  }
}

}  // namespace qel
