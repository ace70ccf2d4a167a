#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "common/Value.h"
#include "qel/gameplay/minigame/model/darts/DartsStage.h"

namespace qel {

class MiniGameActivity;
class World;

/// What the darts activity says at the moment: its rounds, and how much of the day's prizes the player has won. The
/// hero piece is what darts pay besides gold and diamonds.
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
  /// Today's prizes are won, here or at other games.
  bool isGetRewardLimit() const { return _isGetRewardLimit; }
  /// How many places the ranking shows.
  int getMaximumShow() const { return _maximumShow; }

 private:
  DartsRules _rules;
  std::string _piece;
  Value _daily, _limits;
  int _maximumShow;
  bool _isGetRewardLimit;
};

}  // namespace qel
