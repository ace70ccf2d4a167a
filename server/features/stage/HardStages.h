#pragma once

namespace qel {

class BaseStagePoint;
class PlayerData;
class Server;
class Value;

/// Points that take two teams, one after the other: the second goes in as soon as the first has won.
void hardStages(Server& server);
/// Gives what such a point has ready, for the first victory and for all stars, and adds it to the rewards. Other points
/// have nothing of the kind.
void takeHardRewards(PlayerData& player, const BaseStagePoint& point, Value& rewards);

}  // namespace qel
