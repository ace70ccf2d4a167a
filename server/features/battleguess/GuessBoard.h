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

/// The fights of each day on which players can bet: who fights, how much is bet on each side, and how they end in the
/// evening. Each contest adds itself as a mode, and offers its own fighters:
///
///   server.get<GuessBoard>().add(GameEnvType::kArena, {.candidates = ..., .fight = ...});
class GuessBoard {
 public:
  struct Fighter {
    std::string roleId;
    double combat = 0;
  };
  /// A contest whose players can be drawn for these fights.
  struct Mode {
    /// The players who could fight today, none while the contest is closed; and the theme, for a contest that has
    /// themes.
    struct Candidates {
      std::string theme;
      std::vector<Fighter> fighters;
      /// How surely the stronger side wins, as Neighbours::chance takes it.
      double sharpness = 6.5;
    };
    std::function<Candidates()> candidates;
    std::function<ContestFight(const std::string& theme, const std::string& attacker, const std::string& defender)>
        fight;
    /// The constant that says how much a difference in combat power favours the stronger side; see replayFight.
    std::string punish = "Arena_PowPunish";
  };

  explicit GuessBoard(Server& server) : _server(server), _days(server, "battleguess") {
    server.canBeginAnew([](std::string_view secret) { return secret.starts_with("battleguess."); });
  }
  GuessBoard(const GuessBoard&) = delete;
  GuessBoard& operator=(const GuessBoard&) = delete;
  /// Adds a mode; `sceneType` is its GameEnvType.
  void add(std::string_view sceneType, Mode mode) { _modes.insert_or_assign(std::string(sceneType), std::move(mode)); }

  /// Candidates from a contest: its best neighbours, with what `combat` says of each. No odds would be right for real
  /// players, who may grow until the fight, or line up a weak team while friends bet on the other side.
  Mode::Candidates bestNeighbours(Contest& contest, std::size_t most,
                                  const std::function<double(const std::string& roleId)>& combat) const;

  /// Adds today's fights, if there are none yet: one for each of `scenes`, which are GameEnvTypes of modes. For a mode
  /// without fighters, the first mode gives another fight. All are fought at `time`, in server milliseconds.
  void addTodaysFights(const Value& scenes, std::int64_t time);
  /// Runs the fights whose time has come.
  void fightDue();

  /// All fights of the days from one server second to another.
  std::vector<BattleGuessRecord> fights(std::int64_t from, std::int64_t to) const;
  /// The fight with this id; null for an unknown id.
  const BattleGuessRecord* find(std::string_view battleId) const;
  /// Adds a player's stake on one side, which raises that side's support.
  void addStake(std::string_view battleId, std::string_view rid, int coins);
  /// The fight, to be watched; null before its time, and again after some days.
  Value watch(std::string_view battleId) const;

 private:
  struct Fight {
    BattleGuessRecord record;
    std::int64_t attackerCoins = 0, defenderCoins = 0;
    // The fight as it was fought; empty before, and again after some days.
    std::optional<ContestFight> fought;
    FIELDS(record, attackerCoins, defenderCoins, fought)
    /// Works out each side's share of all stakes.
    void updateSupport();
  };
  /// The fights of one game day, whose number is the record's id.
  struct DayOfFights {
    std::vector<Fight> fights;
    FIELDS(fights)
  };
  const Fight* fightOf(std::string_view battleId) const;
  std::optional<Fight> draw(const std::string& sceneType, const DayOfFights& list) const;
  void addNeighboursStakes(Fight& fight, double chance) const;

  Server& _server;
  StoredRecords<DayOfFights> _days;
  std::map<std::string, Mode, std::less<>> _modes;
};

}  // namespace qel
