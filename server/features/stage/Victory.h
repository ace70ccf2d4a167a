#pragma once

#include <string>
#include <string_view>

namespace qel {

class BaseStagePoint;
class PlayerData;

/// A field of what the player's data says of a point.
std::string pathOf(const BaseStagePoint& point, std::string_view field);

/// Notes that any kind of point is won: the best stars so far, and with the first victory the point's box and new
/// badges. True for the first victory.
bool notePassed(PlayerData& player, const BaseStagePoint& point, int stars);
/// Tells tasks, and all others that count victories, of this one.
void countVictory(PlayerData& player, const BaseStagePoint& point);
/// Gives the player all badges whose conditions are fulfilled by now.
void giveBadges(PlayerData& player);

}  // namespace qel
