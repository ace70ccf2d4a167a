#pragma once

#include <memory>
#include <string>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/gameplay/minigame/model/darts/DartsData.h"

namespace qel {

class MiniGameActivity;

/// Opens the darts, and knows what they have paid today.
class DartsSystem : public Actor {
 public:
  using Actor::Actor;

  /// Loads the activity's data first, so that plays and prizes are up to date.
  void tryEnterByActivity(const OpenMiniGame& how);
  /// The id of the darts activity; "" while it doesn't run.
  std::string getActivityId() const;
  const MiniGameActivity* getActivity() const;
  /// Reads the activity's data anew. When the activity has ended, the data that was read last stays.
  const DartsData& syncData();
  const DartsData& getDartsData() const { return *_dartsData; }

  /// What the player has won today, and the most that he can win: gold, diamonds and hero pieces, in this order.
  Amounts getGetCounts() const;
  Amounts getLimits() const;
  /// What today's limits still allow of `won`, in the same order.
  Amounts withinLimits(Amounts won) const;

 private:
  std::vector<std::string> rewardCodes() const;
  std::unique_ptr<DartsData> _dartsData;
};

}  // namespace qel
