#pragma once

#include <string>
#include <string_view>

namespace qel {

class BaseStagePoint;
class PlayerData;

/// A field of what the player's data says of a point.
std::string pathOf(const BaseStagePoint& point, std::string_view field);

/// What a won point leaves behind, whatever kind it is: the best stars so far, and with the first victory a box that
/// can be opened and the keepsakes that were waiting for it. True for the first victory.
bool notePassed(PlayerData& player, const BaseStagePoint& point, int stars);
/// Whoever counts victories hears of one.
void tellWin(PlayerData& player, const BaseStagePoint& point);
/// Keepsakes that the player has just earned.
void takeBadges(PlayerData& player);

}  // namespace qel
