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

/// Brings the player's data to the models, and speaks for the player as a whole: levels, strength, teams, name.
class DevelopSystem : public Actor {
 public:
  explicit DevelopSystem(Client& client);

  Player& getPlayer() const { return world().get<Player>(); }
  int getPlayerLevel() const { return getPlayer().getLevel(); }
  TeamBook& getTeamBook() const { return world().get<TeamBook>(); }

  /// How things stood before the levels that the player has not been shown yet.
  const std::optional<LevelupBackup>& getLevelupData() const { return _levelup; }
  /// Stamina spent since then counts as if it had been gone before.
  void resetOldPower(std::int64_t usedPower);
  /// Shows what a new level brought. False when there is nothing to show.
  bool popupPlayerLevelup(bool hasAnim = true, std::function<void()> closed = {});

  /// Remembers the main team's combat, or another number: before a request that makes heroes stronger.
  void savePlayerCombat(std::optional<double> combat = {});
  double getPlayerCombat() const { return _savedCombat; }
  /// After its success: shows on that screen how the remembered number has risen, and remembers the new one. Null when
  /// it has not risen.
  CombatChangeWidget* checkCombatChange(ScreenPart& screen, std::optional<double> combat = {});

  /// Saves a team. `done` runs after every answer, also a refusal.
  void requestEmbattle(const std::string& teamType, const Team& team, std::function<void()> done = {},
                       bool isAutoSave = false);
  /// The server's proposal goes into the temporary team; nothing is saved.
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
