#pragma once

#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "qel/base/Actor.h"

namespace qel {

/// Shows the effects that the server's answers list under "display", one after the other. Each waits until the mode's
/// screen is on top.
///
/// This class has handlers for tips, rewards and stories. A mode adds handlers for its own effects:
///
///   _effects.on(MythEffectType::kBattle, [this](const Value& effect, EffectPlayback::Next next) { ...; next(); });
///
/// Every handler calls `next` once, when the player has seen its effect; until then the others wait. A screen that a
/// handler has opened may call checkDisplayList() instead when it closes.
class EffectPlayback : public Actor {
 public:
  using Next = std::function<void()>;
  using Handler = std::function<void(const Value& effect, Next next)>;

  struct Mode {
    // Whether the mode's screen can show something now.
    std::function<bool()> isOnTop;
    /// Whether a new fighter is in the team at once, or only in the list of heroes.
    std::function<bool(const std::string& fighter)> isInTeam;
    /// Plays the stories with these names, then calls `ended`.
    std::function<void(const std::vector<std::string>& names, Next ended)> playStories;
  };
  EffectPlayback(Client& client, Mode mode);

  void on(std::string type, Handler handler) { _handlers[std::move(type)] = std::move(handler); }

  /// Adds the effects of an answer's "display". Effects that wait from earlier answers are shown after them.
  void add(const Value& display);
  /// The current effect is over. The next one comes as soon as the mode's screen is on top.
  void checkDisplayList();
  /// Whether an effect is on the screen.
  bool busy() const { return _doingAction; }
  /// Whether more effects wait.
  bool waiting() const { return !_displayList.empty(); }
  /// Forgets all effects, for another run or another player.
  void clear();

 private:
  void runCurEffect();
  void addCommonHandlers();

  const Mode _mode;
  std::map<std::string, Handler> _handlers;
  std::deque<Value> _displayList;
  bool _doingAction = false;
  // The number of the last effect that was shown. It keeps a late `next` of an earlier effect from ending this one.
  int _shown = 0;
  Connection _checkDisplayList;
};

}  // namespace qel
