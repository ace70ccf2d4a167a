#pragma once

#include <set>
#include <string>
#include <vector>

#include "config/RowOf.h"
#include "qel/base/Actor.h"

namespace qel {

/// Begins tutorials on the home screen when they are due. The table "Guide" says what unlocks each tutorial, and which
/// entrance of the home screen it needs. A player who has already visited the screen of a tutorial isn't led there any
/// more, and between two tutorials there is a pause.
class GuideSystem : public Actor {
 public:
  explicit GuideSystem(Client& client);
  /// The tutorials that are due now, in the order of the table "Guide", starting after the one that was begun last. So
  /// a tutorial that the player has left comes again only after all others.
  std::vector<std::string> checkLevelUpGuide() const;

 private:
  /// Whether the tutorial is unlocked, and the player has neither seen it nor already done what it teaches.
  bool isOpen(RowOf<"Guide"> guide) const;
  bool canFollow(RowOf<"Guide"> guide) const;
  void beginDue();
  void beginFirstOpen(std::vector<std::string> due);
  void addShortcuts() const;
  void noteVisit(const std::string& signal);
  Connection _waiting;
  // The tutorials for which isOpen() was true when the player was last at home.
  std::vector<std::string> _openAtHome;
  // No tutorial begins before this time, in seconds of the client's clock. Unlike the device's time, this clock never
  // goes back.
  double _pauseEndsAt = 0;
  // Tutorials whose screen was closed when the player was last at home.
  std::set<std::string> _closed;
};

}  // namespace qel
