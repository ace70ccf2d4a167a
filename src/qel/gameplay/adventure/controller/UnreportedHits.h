#pragma once

#include <optional>

#include "common/Value.h"

namespace qel {

/// Counts the hits on the Road Show's enemy that the server doesn't know of yet. The screen shows each hit at once and
/// reports several of them together. Client and server work out the same damage from the numbers of the hits. Only one
/// report is under way at a time.
class UnreportedHits {
 public:
  /// Adds a hit by the player, or an automatic hit by the heroes. Returns its number among all such hits on this enemy,
  /// from 0. `enemy` is the enemy in the player's data.
  int addPlayerHit(const Value& enemy);
  int addAutoHit(const Value& enemy);

  /// Hits that the player's data doesn't include yet.
  int playerHitsAhead() const { return _unsent.playerHits + _sent.playerHits; }
  int autoHitsAhead() const { return _unsent.autoHits + _sent.autoHits; }

  struct Count {
    int playerHits = 0, autoHits = 0;
    bool any() const { return playerHits + autoHits > 0; }
  };
  bool hasUnsent() const { return _unsent.any(); }
  void addTime(double seconds) { _sincePlayerHit += seconds; }
  /// Whether to send a report now: there are many new hits, or the player has paused.
  bool shouldReport() const;
  /// The hits to report now; empty when there are no new ones, or while an answer is missing.
  std::optional<Count> takeReport();
  /// Another request is under way, and the next report has to wait for its answer.
  void waitForAnswer() { _waiting = true; }
  /// The server has answered the last report, so the player's data now includes its hits.
  void answered();
  bool isWaiting() const { return _waiting; }
  /// Forgets the hits that were not reported yet.
  void dropUnsent() { _unsent = {}; }

 private:
  // Hits that were not reported yet, and those in the report that waits for an answer.
  Count _unsent, _sent;
  bool _waiting = false;
  // Seconds since the player's last hit.
  double _sincePlayerHit = 0;
};

}  // namespace qel
