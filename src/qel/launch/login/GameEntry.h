#pragma once

#include <functional>
#include <string>

#include "common/Value.h"
#include "engine/net/GameLink.h"
#include "qel/base/Actor.h"

namespace qel {

struct ServerInfo;

/// The way from the login screen into the game: connects to the chosen server, takes the player's data, loads what the
/// home screen needs. Lives longer than the login screen, which goes when loading begins.
class GameEntry : public Actor {
 public:
  explicit GameEntry(Client& client);

  /// Why the player can't enter this server now, in words; empty when nothing stands against it.
  std::string refusal(const ServerInfo& server) const;
  /// `failed` runs when it came to nothing and the player may try again.
  void enter(const ServerInfo& server, std::function<void()> failed);

 private:
  void connected();
  void fail();
  void load(const Value& playerInfo);

  std::function<void()> _failed;
  Connection _watching;
  int _failures = 0;        // in a row
  double _lockedUntil = 0;  // the door stays shut for a while after many failures
};

}  // namespace qel
