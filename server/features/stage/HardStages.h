#pragma once

namespace qel {

class BaseStagePoint;
class PlayerData;
class Server;
class Value;

/// Points that take two teams, one after the other: the second goes in as soon as the first has won.
void hardStages(Server& server);
/// What such a point has ready, for the first victory and for all stars; other points have nothing of the kind.
void takeWhatIsReady(PlayerData& player, const BaseStagePoint& point, Value& rewards);

}  // namespace qel
