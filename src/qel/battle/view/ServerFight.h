#pragma once

#include <functional>
#include <string>

#include "qel/base/Actor.h"
#include "qel/base/Service.h"
#include "qel/battle/core/BattleSetup.h"
#include "qel/battle/view/api.h"

namespace qel {

/// A fight against the computer whose worth the server decides, from its curtain to its result: the part that all modes
/// have in common. The player's speed and automatic are those of the campaign.
struct ServerFight {
  BattleSetup setup;
  BattleSeeds seeds;
  std::string config;      // a row of "BattleConfig": speeds, skipping
  std::string background;  // a row of "Background"
  std::string title;
  bool mayBeSkipped = true;
  Route back;        // where the fight was entered
  std::string lost;  // a text key: what a player hears when nobody knows the result

  /// Sends {battle, resultData}, with whatever else the mode's request takes.
  std::function<void(Value params, Service::Answered answered, Service::Failed failed)> finish;
  /// The server has answered, and the last bow was seen. Leads `back` when the player has seen enough.
  std::function<void(const Value& data, std::function<void()> leave)> done;
};

/// Callbacks end with `mode`.
void playServerFight(Actor& mode, ServerFight fight);

}  // namespace qel
