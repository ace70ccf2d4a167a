#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "qel/gameplay/common/grid/BattleTeamWidget.h"

namespace qel {

class MythGame;
class World;

/// How cells show a fighter: a row of "MythEnemy". `hp`, from 0 to 1, only counts for enemies.
BattleFace mythFace(World& world, const std::string& fighterId, double hp = 1);
/// The ids of all fighters in the run, the strongest first; defeated ones come last.
std::vector<std::string> sortedFighters(MythGame& game);
BattleTeamWidget::Data mythTeam(World& world, std::function<void()> changed);
/// The enemies of a party by place, from {stageId, enemyStatus}. Defeated ones are left out.
std::map<int, BattleFace> mythParty(World& world, const Value& enemyData);

/// Animates a part of a screen that opens: after `wait` seconds it fades in, while it moves from the offset `from` to
/// its place. That takes `seconds`.
void slideAndFadeIn(Node& part, Vec2 from, float wait, float seconds);
/// Animates a part of a screen that opens: after `wait` seconds it grows to its size.
void growIn(Node& part, float wait);

/// Shows a hint once to every player, which `key` notes. `at` counts from the view's lower left corner.
void showMythHint(ScreenPart& screen, std::string_view key, std::string_view words, Vec2 at);

}  // namespace qel
