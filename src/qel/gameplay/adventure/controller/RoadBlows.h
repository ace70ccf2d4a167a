#pragma once

#include <optional>

#include "common/Value.h"

namespace qel {

/// The blows on whoever blocks the road, ahead of the server. They are shown at once and told a few at a time; both
/// sides work out the same from their numbers. Until the server has answered, nothing else is asked of it.
class RoadBlows {
 public:
  /// One more, by the player or by the company itself. Gives its number among all that this enemy has got.
  int strike(const Value& enemy);
  int help(const Value& enemy);

  /// Those that the server's numbers don't hold yet.
  int strikesAhead() const { return _fresh.strikes + _told.strikes; }
  int helpsAhead() const { return _fresh.helps + _told.helps; }

  struct Count {
    int strikes = 0, helps = 0;
    bool any() const { return strikes + helps > 0; }
  };
  /// Some are still to be told.
  bool hasFresh() const { return _fresh.any(); }
  void pass(double seconds) { _sinceStrike += seconds; }
  /// They are many, or the player has paused.
  bool shouldReport() const;
  /// What to tell now; nothing when there is nothing new, or while an answer is missing.
  std::optional<Count> takeReport();
  /// Something else that the next report has to wait for.
  void waitForAnswer() { _waiting = true; }
  void answered();
  bool isWaiting() const { return _waiting; }
  /// Those that were not told don't matter any more.
  void forgetFresh() { _fresh = {}; }

 private:
  Count _fresh, _told;
  bool _waiting = false;
  double _sinceStrike = 0;
};

}  // namespace qel
