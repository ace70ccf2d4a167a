#pragma once

#include <algorithm>
#include <string>

#include "engine/Node.h"
#include "engine/widgets/Label.h"
#include "qel/base/Actor.h"

/// What several screens of the Giant show alike.
namespace qel {

/// Ten-thousandths as players read them: 6,210 is 62%, and what is left is never nothing.
inline std::string giantPercent(int hpPct) { return std::to_string(hpPct > 0 ? std::max(hpPct / 100, 1) : 0); }

/// The same of the own Giant, to a tenth as blows are told: most take off less than one percent.
inline std::string giantLeft(int hpPct) {
  const int tenths = hpPct > 0 ? std::max(hpPct / 10, 1) : 0;
  return std::to_string(tenths / 10) + (tenths % 10 > 0 ? "." + std::to_string(tenths % 10) : "");
}

/// The tries that are left stand on the button.
inline void showTickets(const Actor& screen, Node& button, int times) {
  button.child("left").setVisible(times > 0);
  button.child<Label>("left").setText(screen.text("ClubBoss_Tickets", Value::map({{"num", times}})));
  button.setGray(times < 1);
}

}  // namespace qel
