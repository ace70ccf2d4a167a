#pragma once

#include <string_view>

namespace qel {

/// The games of the Fairground, as tables name them.
struct MiniGameType {
  static constexpr std::string_view kPlaneWar = "PLANEWAR";
  static constexpr std::string_view kJump = "JUMP";
  static constexpr std::string_view kDarts = "DARTS";
  static constexpr std::string_view kProposal = "PROPOSAL";
  static constexpr std::string_view kBreakout = "BREAKOUT";
  static constexpr std::string_view kPlumber = "PLUMBER";
  static constexpr std::string_view kSarvik = "SARVIK";
  static constexpr std::string_view kCircus = "CIRCUS";
  static constexpr std::string_view kRfCard = "RFCARD";  // one pick a day, and no plays
};

/// Whether a game is always there, with a ranking of the player's club, or runs for some days as an activity.
enum class MiniGameEvn { kClub, kActivity };

}  // namespace qel
