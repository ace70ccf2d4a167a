#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/battleguess/model/BattleGuessRecord.h"
#include "server/core/StoredRecords.h"
#include "server/neighbours/Contest.h"

namespace qel {

/// The fights of each day on which players can bet: who fights, what the town believes, and how they end in the
/// evening. They come from contests, each of which offers its own fighters:
///
///   server.get<GuessBoard>().add(GameEnvType::kArena, {.card = ..., .fight = ...});
class GuessBoard {
 public:
  struct Fighter {
    std::string roleId;
    double combat = 0;
  };
  struct Scene {
    /// Who could fight tonight, and by which theme if there are several. Without fighters while the contest rests.
    struct Card {
      std::string theme;
      std::vector<Fighter> fighters;
    };
    std::function<Card()> card;
    std::function<ContestFight(const std::string& theme, const std::string& attacker, const std::string& defender)>
        fight;
    /// As replayFight takes it.
    std::string punish = "Arena_PowPunish";
    /// How surely the stronger one wins there, as Neighbours::chance takes it.
    double sharpness = 6.5;
  };

  explicit GuessBoard(Server& server) : _server(server), _nights(server, "battleguess") {
    server.canBeginAnew([](std::string_view secret) { return secret.starts_with("battleguess."); });
  }
  GuessBoard(const GuessBoard&) = delete;
  GuessBoard& operator=(const GuessBoard&) = delete;
  /// `sceneType` is a GameEnvType.
  void add(std::string_view sceneType, Scene scene) {
    _scenes.insert_or_assign(std::string(sceneType), std::move(scene));
  }

  /// The game day of a server second, from the 1st of January 1970 on.
  std::int64_t day(std::int64_t time) const;
  /// Adds today's fights, if there are none yet: one for each of `scenes`. Where a scene has no fighters, the fight is
  /// from the first one. All are fought at `time`, server ms.
  void addTodaysFights(const Value& scenes, std::int64_t time);
  /// Runs the fights whose time has come.
  void fightDue();

  /// All fights of the days from one server second to another.
  std::vector<BattleGuessRecord> fights(std::int64_t from, std::int64_t to) const;
  /// Null for an unknown id.
  const BattleGuessRecord* find(std::string_view battleId) const;
  /// Adds a player's stake on one side, in which the town then believes a little more.
  void addStake(std::string_view battleId, std::string_view rid, int coins);
  /// The fight, to be watched; null before its time, and again after some days.
  Value watch(std::string_view battleId) const;

 private:
  struct Fight {
    BattleGuessRecord record;
    std::int64_t attackerCoins = 0, defenderCoins = 0;
    std::optional<ContestFight> fought;
    FIELDS(record, attackerCoins, defenderCoins, fought)
    void weigh();
  };
  /// The fights of one game day, whose number is the record's id.
  struct Night {
    std::vector<Fight> fights;
    FIELDS(fights)
  };
  const Fight* fightOf(std::string_view battleId) const;
  std::optional<Fight> draw(const std::string& sceneType, const Night& night) const;
  void askTheTown(Fight& fight, double chance) const;

  Server& _server;
  StoredRecords<Night> _nights;
  std::map<std::string, Scene, std::less<>> _scenes;
};

}  // namespace qel
