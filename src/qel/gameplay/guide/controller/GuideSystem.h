#pragma once

#include <set>
#include <string>
#include <vector>

#include "config/RowOf.h"
#include "qel/base/Actor.h"

namespace qel {

/// Begins tutorials when their time has come. The table "Guide" says for each what opens it and which entrance of the
/// home screen it needs; one whose screens aren't there never begins. A player who has already visited the place of a
/// tutorial isn't led there any more, and between two tutorials there is time to play.
class GuideSystem : public Actor {
 public:
  explicit GuideSystem(Client& client);
  /// The tutorials that are due now, in the order of the table "Guide", starting after the one that was begun last. So
  /// whoever left that one gets all others first.
  std::vector<std::string> checkLevelUpGuide() const;

 private:
  /// The tutorial is unlocked, and the player has neither seen it nor found out by himself.
  bool isOpen(RowOf<"Guide"> guide) const;
  bool canFollow(RowOf<"Guide"> guide) const;
  void beginDue();
  void beginFirstOpen(std::vector<std::string> due);
  void addShortcuts() const;
  void noteVisit(const std::string& signal);
  Connection _waiting;
  // The tutorials that were open when the player was last at home, whether or not there was time for them.
  std::vector<std::string> _openAtHome;
  // No tutorial begins before this time, in seconds of the client's clock. Unlike the calendar, that never goes back.
  double _pauseEndsAt = 0;
  // Tutorials whose place was closed when the player was last at home.
  std::set<std::string> _closed;
};

}  // namespace qel
