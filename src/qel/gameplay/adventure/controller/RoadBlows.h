#pragma once

#include <optional>

#include "common/Value.h"

namespace qel {

/// The hits on the enemy who blocks the road, ahead of the server. They are shown at once and told a few at a time;
/// client and server work out the same from their numbers. Until the server has answered, the next ones aren't told.
class RoadBlows {
 public:
  /// Counts one more hit, by the player or by the heroes themselves. Returns its number among all hits on this enemy.
  int strike(const Value& enemy);
  int help(const Value& enemy);

  /// Hits that the server's numbers don't include yet.
  int strikesAhead() const { return _fresh.strikes + _told.strikes; }
  int helpsAhead() const { return _fresh.helps + _told.helps; }

  struct Count {
    int strikes = 0, helps = 0;
    bool any() const { return strikes + helps > 0; }
  };
  /// Some hits are still to be told.
  bool hasFresh() const { return _fresh.any(); }
  void pass(double seconds) { _sinceStrike += seconds; }
  /// It is time to tell the server: there are many new hits, or the player has paused.
  bool shouldReport() const;
  /// What to tell now; nothing when there is nothing new, or while an answer is missing.
  std::optional<Count> takeReport();
  /// Another request is under way, and the next report has to wait for its answer.
  void waitForAnswer() { _waiting = true; }
  void answered();
  bool isWaiting() const { return _waiting; }
  /// Drops the hits that were not told yet, because they don't matter any more.
  void forgetFresh() { _fresh = {}; }

 private:
  // Hits that were not told yet, and those that are under way to the server.
  Count _fresh, _told;
  bool _waiting = false;
  double _sinceStrike = 0;
};

}  // namespace qel
