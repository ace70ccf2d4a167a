#pragma once

#include <memory>
#include <string_view>

namespace qel {

class BattleSession;
class World;
struct BattleOptions;

/// A battle of the campaign without costs and rewards, with the player's own team. An unknown point is the first one.
/// Null when nobody can fight.
std::shared_ptr<BattleSession> rehearse(World& world, std::string_view point, BattleOptions& options);

/// The same battle with new random seeds.
std::shared_ptr<BattleSession> again(const BattleSession& session, World& world);

}  // namespace qel
