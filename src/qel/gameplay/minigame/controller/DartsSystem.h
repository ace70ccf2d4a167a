#pragma once

#include <memory>
#include <string>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/gameplay/minigame/model/darts/DartsStage.h"

namespace qel {

class MiniGameActivity;

/// What the visit of the darts says now: rounds, prices, and how much of the day's prizes is won. The hero piece is
/// what darts pay besides Sequins and Prisms.
class DartsData {
 public:
  DartsData(World& world, const MiniGameActivity& activity);

  int getMaxLevel() const { return static_cast<int>(_rules.stages.size()); }
  const DartsRules& getRules() const { return _rules; }
  const DartsStage& getLevelInfoBylevel(int level) const {
    return _rules.stages.at(static_cast<std::size_t>(level) - 1);
  }
  const std::string& getRewardHeroPieceId() const { return _piece; }
  std::int64_t dailyOf(std::string_view code) const { return _daily[code].integer(); }
  std::int64_t limitOf(std::string_view code) const { return _limits[code].integer(); }
  int getMaximumShow() const { return _maximumShow; }

 private:
  DartsRules _rules;
  std::string _piece;
  Value _daily, _limits;
  int _maximumShow;
};

/// Darts: the way in, and the day's prizes.
class DartsSystem : public Actor {
 public:
  using Actor::Actor;

  /// With the plays and prizes of now.
  void tryEnterByActivity(const OpenMiniGame& how);
  /// "" while no such game visits.
  std::string getActivityId() const;
  const MiniGameActivity* getActivity() const;
  /// Reads the visit anew. Only while there is one.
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
