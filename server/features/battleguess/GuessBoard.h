#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/battleguess/model/BattleGuessRecord.h"
#include "server/core/Kept.h"
#include "server/neighbours/Contest.h"

namespace qel {

/// The fights that hang up each morning for all to guess about: who has them, what the town believes, and how they end
/// in the evening. They come from contests, each of which lends its own people:
///
///   server.get<GuessBoard>().add(GameEnvType::kArena, {.card = ..., .fight = ...});
class GuessBoard {
 public:
  struct Fighter {
    std::string roleId;
    double combat = 0;
  };
  struct Scene {
    /// Who could fight there tonight, and by which theme if there are several. Nobody while the contest rests.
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
  /// Today's fights, if they don't hang yet: one for each of `scenes`, from the first of them where another has nobody.
  /// They are fought at `time`, server ms.
  void addTodaysFights(const Value& scenes, std::int64_t time);
  /// Fights what is due, and never before.
  void fightDue();

  /// Those of the days from one server second to another.
  std::vector<BattleGuessRecord> fights(std::int64_t from, std::int64_t to) const;
  /// Null for an id that never was.
  const BattleGuessRecord* find(std::string_view battleId) const;
  /// Somebody has staked so much on one side: from now on the town believes a little more in it.
  void addStake(std::string_view battleId, std::string_view rid, int coins);
  /// Null before it was fought, and once the next ones hang.
  Value watch(std::string_view battleId) const;

 private:
  struct Fight {
    BattleGuessRecord record;
    std::int64_t attackerCoins = 0, defenderCoins = 0;
    std::optional<ContestFight> fought;
    FIELDS(record, attackerCoins, defenderCoins, fought)
    void weigh();
  };
  /// Of one game day, by its number.
  struct Night {
    std::vector<Fight> fights;
    FIELDS(fights)
  };
  const Fight* fightOf(std::string_view battleId) const;
  std::optional<Fight> draw(const std::string& sceneType, const Night& night) const;
  void askTheTown(Fight& fight, double chance) const;

  Server& _server;
  Kept<Night> _nights;
  std::map<std::string, Scene, std::less<>> _scenes;
};

}  // namespace qel
