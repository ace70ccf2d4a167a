#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "qel/base/Actor.h"

namespace qel {

/// The way into a contest: a door on the screen with all contests. Each contest adds its own:
///
///   client.get<ContestDoors>().add({.id = "crossArena", .order = 10, .unlock = "CrossArena",
///                                   .closeSwitch = "closeCrossArena", .icon = "worldStage", .scene = "harbour",
///                                   .hero = "H046", .state = ..., .open = [&client] { ... }});
struct ContestDoor {
  std::string id;
  // Doors with small numbers come first. Locked doors come last.
  int order = 0;
  // A row of "UnlockSystem". The door shows its name, and what unlocks it.
  std::string unlock;
  // A key of GameConfigs that hides the door.
  std::string closeSwitch;
  // A text key for the door's name; "" for the name of the UnlockSystem row.
  std::string name = {};
  std::string icon, scene, hero;
  // Another condition for showing the door.
  std::function<bool()> canShow = {};
  // What the door says of today: the tries left, as in triesText(), or when the contest begins.
  std::function<std::string()> state;
  std::function<std::string()> rank = {};
  // Asks the server for what the door shows.
  std::function<void(std::function<void()> done)> ask = {};
  // The server time in seconds at which `ask` has to run again.
  std::function<std::int64_t()> ends = {};
  // A text about something that happens in the contest right now; "" for nothing. The first door with such a text is
  // golden.
  std::function<std::string()> now = {};
  // A row of "Reward": what can be won, shown while a finger is held on the door.
  std::function<std::string()> reward = {};
  // A text key, shown with the reward.
  std::string desc = {};
  std::function<bool()> hasNew = {};
  // Whether taps on the door are reported to the statistics.
  bool counted = true;
  std::function<void()> open;
};

class QelAreaViewMediator;

/// All doors to contests, and the way back to the screen with them.
class ContestDoors : public Actor {
 public:
  using Actor::Actor;
  void add(ContestDoor door);
  /// The doors that the player may see, in their order.
  std::vector<const ContestDoor*> shown() const;
  bool isUnlock(const ContestDoor& door) const;
  bool hasRedPoint() const;
  /// How many tries are left today: "3/5 tries". A player who has bought some may have more than `usual`.
  std::string triesText(int left, int usual) const;
  /// Leaves a contest: to where it was opened from, or after a fight to the screen with all doors.
  void leave(QelAreaViewMediator& contest);

 private:
  std::vector<std::unique_ptr<ContestDoor>> _doors;
};

}  // namespace qel
