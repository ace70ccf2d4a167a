#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "qel/base/Actor.h"

namespace qel {

/// One door of the contests' house. Each contest adds its own:
///
///   client.get<ContestDoors>().add({.id = "crossArena", .order = 10, .unlock = "CrossArena",
///                                   .closeSwitch = "closeCrossArena", .icon = "worldStage", .scene = "harbour",
///                                   .hero = "H046", .state = ..., .open = [&client] { ... }});
struct ContestDoor {
  std::string id;
  // Small ones first, locked ones behind all others.
  int order = 0;
  // A row of "UnlockSystem": its name stands on the plate, and what opens it.
  std::string unlock;
  // of GameConfigs: takes the door away.
  std::string closeSwitch;
  // A text key, in place of the function's own.
  std::string name = {};
  std::string icon, scene, hero;
  // What else it takes.
  std::function<bool()> canShow = {};
  // What is left today, as triesText() says it, or when it begins.
  std::function<std::string()> state;
  std::function<std::string()> rank = {};
  // The server, for what the plate tells.
  std::function<void(std::function<void()> done)> ask = {};
  // Until when that holds, in server seconds; then the server is asked once more.
  std::function<std::int64_t()> ends = {};
  // What happens right now, if anything: the one golden door.
  std::function<std::string()> now = {};
  // A row of "Reward": what is to be had, shown while the door is held.
  std::function<std::string()> reward = {};
  // A text key, with it.
  std::string desc = {};
  std::function<bool()> hasNew = {};
  // Whether the statistics hear of a tap.
  bool counted = true;
  std::function<void()> open;
};

class QelAreaViewMediator;

/// All doors of that house, and the way back to them.
class ContestDoors : public Actor {
 public:
  using Actor::Actor;
  void add(ContestDoor door);
  /// Those that the player may see, as they stand in a row.
  std::vector<const ContestDoor*> shown() const;
  bool isUnlock(const ContestDoor& door) const;
  bool hasRedPoint() const;
  /// What a plate says of the day's tries: "3/5 tries". Who has bought some may have more than usual.
  std::string triesText(int left, int usual) const;
  /// Out of a contest: to where it was opened from, or to the doors for whoever comes from a fight.
  void leave(QelAreaViewMediator& contest);

 private:
  std::vector<std::unique_ptr<ContestDoor>> _doors;
};

}  // namespace qel
