#pragma once

#include <algorithm>
#include <string>

#include "engine/Node.h"

/// What several screens of the Giant show alike.
namespace qel {

/// Ten-thousandths as players read them: 6,210 is 62%, and what is left is never nothing.
inline std::string giantPercent(int hpPct) { return std::to_string(hpPct > 0 ? std::max(hpPct / 100, 1) : 0); }

/// The tries that are left lie on the button.
inline void showTickets(Node& button, int times) {
  button.child("ticket1").setVisible(times > 0);
  button.child("ticket2").setVisible(times > 1);
  button.setGray(times < 1);
}

}  // namespace qel
