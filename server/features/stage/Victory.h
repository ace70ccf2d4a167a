#pragma once

#include <string>
#include <string_view>

namespace qel {

class BaseStagePoint;
class PlayerData;

/// The path of a field in the player's data about a point.
std::string pathOf(const BaseStagePoint& point, std::string_view field);

/// Notes that a point of any campaign was won: its best stars so far, and at the first victory also its box and new
/// badges. Returns whether it was the first victory.
bool notePassed(PlayerData& player, const BaseStagePoint& point, int stars);
/// Counts this victory for tasks and everything else that asks for victories.
void countVictory(PlayerData& player, const BaseStagePoint& point);
/// Gives the player all badges whose conditions are fulfilled by now.
void giveBadges(PlayerData& player);

}  // namespace qel
