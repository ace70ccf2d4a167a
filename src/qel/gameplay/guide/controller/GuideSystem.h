#pragma once

#include <set>
#include <string>
#include <vector>

#include "config/RowOf.h"
#include "qel/base/Actor.h"

namespace qel {

/// Begins tutorials when their time has come. The table "Guide" says for each what opens it and which entrance of the
/// home screen it needs; one whose screens aren't there never begins. Whoever has found the way behind a door alone is
/// not led there any more, and between two tutorials there is time to play.
class GuideSystem : public Actor {
 public:
  explicit GuideSystem(Client& client);
  /// Those that are due now, in the order of the table, which goes round: the one that was begun last stands at the
  /// end. Whoever left it hears of all others first.
  std::vector<std::string> checkLevelUpGuide() const;

 private:
  /// Still to come, once the player can follow it.
  bool isOpen(RowOf<"Guide"> guide) const;
  bool canFollow(RowOf<"Guide"> guide) const;
  void begin();
  void lead(std::vector<std::string> due);
  void pointAtDetours() const;
  void noteVisit(const std::string& signal);
  Connection _waiting;
  // When the player was last at home, whether there was time for them or not.
  std::vector<std::string> _openAtHome;
  // Until then nobody is led anywhere. By the clock that never goes back, as a calendar may.
  double _restsUntil = 0;
  // Led nowhere when the player was last at home.
  std::set<std::string> _closed;
};

}  // namespace qel
