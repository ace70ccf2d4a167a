#pragma once

#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "qel/base/Actor.h"

namespace qel {

/// Shows what an answer of the map asks for, one after the other, as long as the mode's screen is on top.
///
/// Tips, goods and stories it shows by itself. A mode adds what only it knows:
///
///   _effects.on(MythEffectType::kBattle, [this](const Value& effect, EffectPlayback::Next next) { ...; next(); });
///
/// Every handler calls `next` once, when its effect has been seen; until then the others wait. One that outlives its
/// screen may leave it to whoever closes: checkDisplayList() does the same.
class EffectPlayback : public Actor {
 public:
  using Next = std::function<void()>;
  using Handler = std::function<void(const Value& effect, Next next)>;

  struct Mode {
    // Its screen can show something now.
    std::function<bool()> onTop;
    /// Whoever joins comes along at once; otherwise he waits at the side.
    std::function<bool(const std::string& fighter)> isInTeam;
    std::function<void(const std::vector<std::string>& names, Next ended)> stories;
  };
  EffectPlayback(Client& client, Mode mode);

  void on(std::string type, Handler handler) { _handlers[std::move(type)] = std::move(handler); }

  /// An answer's "display". What still waits is shown after it.
  void add(const Value& display);
  /// What was being shown is over: the next one, as soon as the screen is there.
  void checkDisplayList();
  bool busy() const { return _doingAction; }
  bool waiting() const { return !_displayList.empty(); }
  /// Another game, another player.
  void clear();

 private:
  void runCurEffect();
  void addOwn();

  const Mode _mode;
  std::map<std::string, Handler> _handlers;
  std::deque<Value> _displayList;
  bool _doingAction = false;
  // The number of the effect on the screen: an older one can't end it.
  int _shown = 0;
  Connection _checkDisplayList;
};

}  // namespace qel
