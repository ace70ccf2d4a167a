#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"

namespace qel {

class CombatChangeWidget;
class ScreenPart;

/// What concerns the player as a whole, for the screens: level-ups, combat, teams, name and slogan.
class DevelopSystem : public Actor {
 public:
  explicit DevelopSystem(Client& client);

  Player& getPlayer() const { return world().get<Player>(); }
  int getPlayerLevel() const { return getPlayer().getLevel(); }
  TeamBook& getTeamBook() const { return world().get<TeamBook>(); }

  /// The state before the level-ups that the player has not been shown yet; empty when there are none.
  const std::optional<LevelupBackup>& getLevelupData() const { return _levelup; }
  /// Subtracts stamina that the fights before the level-up have cost, so that the level-up popup shows the true gain.
  void resetOldPower(std::int64_t usedPower);
  /// Opens the level-up popup. False when there is no level-up to show.
  bool popupPlayerLevelup(bool hasAnim = true, std::function<void()> closed = {});

  /// Remembers the main team's combat, or `combat`, before a request that makes heroes stronger: see checkCombatChange.
  void savePlayerCombat(std::optional<double> combat = {});
  double getPlayerCombat() const { return _savedCombat; }
  /// Shows on `screen` how combat has risen since savePlayerCombat, and remembers the new number. Null if it hasn't.
  CombatChangeWidget* checkCombatChange(ScreenPart& screen, std::optional<double> combat = {});

  /// Saves a team. `done` runs after every answer, also a refusal.
  void requestEmbattle(const std::string& teamType, const Team& team, std::function<void()> done = {},
                       bool isAutoSave = false);
  /// Asks the server for a team and puts it into the temporary team; nothing is saved.
  void requestAutoEmbattle(const std::string& teamType, std::function<void()> done = {});
  bool isCanEmbattle(std::string_view teamType, std::string_view battleMatrixId = {}) const;

  void requestChangePlayerName(const std::string& name);
  void requestChangePlayerSlogan(const std::string& slogan);

 private:
  void backupLevelupData();
  double mainTeamCombat() const;

  std::optional<LevelupBackup> _levelup;
  double _savedCombat = 0;
};

}  // namespace qel
