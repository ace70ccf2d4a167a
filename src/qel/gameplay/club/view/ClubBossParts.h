#pragma once

#include <algorithm>
#include <string>

#include "engine/Node.h"
#include "engine/widgets/Label.h"
#include "qel/base/Actor.h"

/// What several screens of the club boss have in common.
namespace qel {

/// A boss's health as whole percent, from ten-thousandths: 6210 is "62". A boss who is not defeated has at least "1".
inline std::string bossPercent(int hpPct) { return std::to_string(hpPct > 0 ? std::max(hpPct / 100, 1) : 0); }

/// A boss's health in percent with one decimal, from ten-thousandths: 6210 is "62.1". Most fights take off less than
/// one percent.
inline std::string exactBossPercent(int hpPct) {
  const int tenths = hpPct > 0 ? std::max(hpPct / 10, 1) : 0;
  return std::to_string(tenths / 10) + (tenths % 10 > 0 ? "." + std::to_string(tenths % 10) : "");
}

/// Writes on a fight button how many fights the player has left today.
inline void showFightsLeft(const Actor& screen, Node& button, int times) {
  button.child("left").setVisible(times > 0);
  button.child<Label>("left").setText(screen.text("ClubBoss_Tickets", Value::map({{"num", times}})));
  button.setGray(times < 1);
}

}  // namespace qel
