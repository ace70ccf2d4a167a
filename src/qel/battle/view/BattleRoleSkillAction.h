#pragma once

#include <algorithm>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "qel/battle/core/BattleTypes.h"
#include "qel/battle/view/PaperScraps.h"

namespace qel {

/// One run of a skill as the screen sees it, from its beginning until it has ended: who plays it, and what others are
/// to it.
class BattleRoleSkillAction {
 public:
  std::string actor;
  int cost = 0;
  // That fly off
  SkillPapers papers;
  // It began with one, and the stage is dark.
  bool entrance = false;
  // Who keeps its blows off.
  std::set<std::string, std::less<>> blocking;

  /// "target" for those who are struck, other names for others. Nobody has a flag twice.
  void addFlagForRole(const std::string& role, const std::string& flag) {
    std::vector<std::string>& flags = _targets[role];
    if (std::ranges::find(flags, flag) == flags.end()) flags.push_back(flag);
  }
  void delFlagForRole(std::string_view role, std::string_view flag) {
    const auto found = _targets.find(role);
    if (found == _targets.end()) return;
    std::erase(found->second, flag);
    if (found->second.empty()) _targets.erase(found);
  }
  bool hasFlagWithRole(std::string_view role, std::string_view flag) const {
    const auto found = _targets.find(role);
    return found != _targets.end() && std::ranges::find(found->second, flag) != found->second.end();
  }
  using Targets = std::map<std::string, std::vector<std::string>, std::less<>>;
  const Targets& targets() const { return _targets; }
  Targets takeTargets() { return std::exchange(_targets, {}); }

 private:
  Targets _targets;
};

using BattleSkillActions = std::map<WorkId, BattleRoleSkillAction>;

}  // namespace qel
