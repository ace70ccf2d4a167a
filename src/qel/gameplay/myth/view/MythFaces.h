#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "qel/gameplay/common/grid/BattleTeamWidget.h"

namespace qel {

class MythGame;
class World;

/// One of the company, or of a party, as cells show them: by a row of "MythEnemy".
BattleFace mythFace(World& world, const std::string& fighterId, double hp = 1);
/// The company: who stands before who has folded, the strongest first.
std::vector<std::string> mythCompany(MythGame& game);
BattleTeamWidget::Data mythTeam(World& world, std::function<void()> changed);
/// A party by its places: {stageId, enemyStatus}. The folded are left out.
std::map<int, BattleFace> mythParty(World& world, const Value& enemyData);

/// A part of a screen that opens comes to its place after a while, from so far away and out of nothing: steadily, and
/// in a time of its own.
void driftIn(Node& part, Vec2 from, float wait, float seconds);
/// Another springs up where it belongs.
void popUp(Node& part, float wait);

/// Says something once to every player, at a place from the view's lower left corner. `key` notes that it was said.
void showMythHint(ScreenPart& screen, std::string_view key, std::string_view words, Vec2 at);

}  // namespace qel
