#pragma once

namespace qel {

class BaseStagePoint;
class PlayerData;
class Server;
class Value;

/// Adds the requests for the fights of the hard campaign. Two teams fight there one after the other: the second team
/// begins as soon as the first has won.
void hardStages(Server& server);
/// Gives the rewards that are ready at a hard point, for the first victory and for all stars, and adds them to
/// `rewards`. Does nothing for points of other campaigns.
void takeHardRewards(PlayerData& player, const BaseStagePoint& point, Value& rewards);

}  // namespace qel
