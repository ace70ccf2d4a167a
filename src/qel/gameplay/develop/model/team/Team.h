#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"

namespace qel {

/// A formation: waves of heroes at positions, and a bench. Positions and waves count from 1.
class Team {
 public:
  /// Replaces all heroes by those of {waves: [{"1": hero id}], sub: {"1": hero id}}. Waves may also come as a map by
  /// number.
  void sync(const Value& team);
  Value toValue() const;

  /// The hero at `position` of a wave, or "".
  const std::string& getMemberHeroId(int position, int wave = 1) const;
  int getOccupiedMemberCount(int wave) const;
  /// The heroes of all waves, without the bench.
  int getOccupiedMemberCount() const;
  int getOccupiedSupportCount() const { return static_cast<int>(_support.size()); }
  int getWaveCount() const { return static_cast<int>(_waves.size()); }
  /// Where a hero stands, in whichever wave; 0 for nowhere and for the bench.
  int getPosition(std::string_view heroId) const;
  /// Whether the hero is in a wave or on the bench.
  bool isInTeam(std::string_view heroId) const;
  bool empty() const { return getOccupiedMemberCount() == 0; }

  using Places = std::map<int, std::string>;
  const std::vector<Places>& getWaves() const { return _waves; }
  const Places& getSupport() const { return _support; }
  void setWaves(std::vector<Places> waves) { _waves = std::move(waves); }
  void setSupport(Places support) { _support = std::move(support); }

 private:
  std::vector<Places> _waves;
  Places _support;
};

}  // namespace qel
