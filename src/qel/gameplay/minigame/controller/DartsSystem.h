#pragma once

#include <memory>
#include <string>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/gameplay/minigame/model/darts/DartsData.h"

namespace qel {

class MiniGameActivity;

/// Darts: the way in, and the day's prizes.
class DartsSystem : public Actor {
 public:
  using Actor::Actor;

  /// With the plays and prizes of now.
  void tryEnterByActivity(const OpenMiniGame& how);
  /// "" while no such game visits.
  std::string getActivityId() const;
  const MiniGameActivity* getActivity() const;
  /// Reads the visit anew; once it has ended, what was read last stays.
  const DartsData& syncData();
  const DartsData& getDartsData() const { return *_dartsData; }

  /// Today's gains in the order in which screens tell them, and what they can be at most.
  Amounts getGetCounts() const;
  Amounts getLimits() const;
  /// Of such gains only what the day still gives.
  Amounts withinLimits(Amounts won) const;

 private:
  std::vector<std::string> codes() const;
  std::unique_ptr<DartsData> _dartsData;
};

}  // namespace qel
