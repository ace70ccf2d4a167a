#pragma once

#include <optional>

#include "common/Value.h"

namespace qel {

/// The hits on the enemy who blocks the road, ahead of the server. They are shown at once and told a few at a time;
/// client and server work out the same from their numbers. Until the server has answered, the next ones aren't told.
class UnreportedHits {
 public:
  /// Counts one more hit, by the player or by the heroes themselves. Returns its number among all hits on this enemy.
  int addPlayerHit(const Value& enemy);
  int addAutoHit(const Value& enemy);

  /// Hits that the server's numbers don't include yet.
  int playerHitsAhead() const { return _unsent.playerHits + _sent.playerHits; }
  int autoHitsAhead() const { return _unsent.autoHits + _sent.autoHits; }

  struct Count {
    int playerHits = 0, autoHits = 0;
    bool any() const { return playerHits + autoHits > 0; }
  };
  /// Some hits are still to be told.
  bool hasUnsent() const { return _unsent.any(); }
  void addTime(double seconds) { _sincePlayerHit += seconds; }
  /// It is time to tell the server: there are many new hits, or the player has paused.
  bool shouldReport() const;
  /// What to tell now; nothing when there is nothing new, or while an answer is missing.
  std::optional<Count> takeReport();
  /// Another request is under way, and the next report has to wait for its answer.
  void waitForAnswer() { _waiting = true; }
  void answered();
  bool isWaiting() const { return _waiting; }
  /// Drops the hits that were not told yet, because they don't matter any more.
  void dropUnsent() { _unsent = {}; }

 private:
  // Hits that were not told yet, and those that are under way to the server.
  Count _unsent, _sent;
  bool _waiting = false;
  double _sincePlayerHit = 0;
};

}  // namespace qel
