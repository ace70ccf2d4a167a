#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "protocol/crossarena.h"
#include "qel/gameplay/crossarena/model/CrossArena.h"
#include "qel/gameplay/crossarena/model/CrossArenaNow.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "server/core/Server.h"
#include "server/features/arena/ArenaSeasons.h"
#include "server/neighbours/Contest.h"

namespace qel {

/// The server's part of the World Stage: the best of eight towns in one ranking, which is divided into grades. The
/// winner takes the loser's place, and with it the grade. This server is one of the towns; the others have only
/// neighbours.
///
/// Rewards that a player has earned but not claimed in time come by mail.
class CrossArenaHost {
 public:
  explicit CrossArenaHost(Server& server);
  CrossArenaHost(const CrossArenaHost&) = delete;
  CrossArenaHost& operator=(const CrossArenaHost&) = delete;

  /// 0 when the player may use this arena, else the ResultCode to refuse with. Also begins the present season.
  int admit(PlayerData& player);
  CrossArenaNow describe(PlayerData& player, bool otherRivals = false);

  using Given = AnswerTo<protocol::develop::Given>;
  AnswerTo<CrossArenaAfterFight> challenge(PlayerData& player, const protocol::crossarena::ChallengedRival& met);
  int buyTimes(PlayerData& player);
  AnswerTo<protocol::crossarena::Cheered> boost(PlayerData& player, const std::string& rid);
  /// Gives the reward for the score `goal`, or all that are ready when that is 0.
  Given takeScoreRewards(PlayerData& player, std::int64_t goal);
  /// Gives the reward for the grade `goal`, or all that are ready when that is 0.
  Given takeGradeRewards(PlayerData& player, std::int64_t goal);
  Given takeTownReward(PlayerData& player);
  ArenaReportLists reports(PlayerData& player);
  AnswerTo<protocol::arena::ShownFight> watch(PlayerData& player, const std::string& reportId);

  /// A debug operation. Whoever had that place gets the player's old one.
  void moveTo(PlayerData& player, int place);
  /// The ranking of all towns.
  Contest& contest();
  CrossArenaGrades::Place placeOf(std::string_view roleId) { return _grades.at(contest().placeOf(roleId)); }
  ArenaSeasons& seasons() { return _seasons; }
  /// Somebody's team in this season, for attacks and for the defence.
  Value team(std::string_view roleId) { return _seasons.team(roleId, TeamType::kCrossArena); }
  Value defence(std::string_view roleId) { return _seasons.team(roleId, TeamType::kCrossArena, true); }
  /// Adds to a row of the ranking: the grade and the place in it, the team's combat, for how long the first one has
  /// led, and the portrait that a player has chosen for this arena.
  void describe(std::string_view roleId, Value& row);

 private:
  bool areFightsOpen();
  Contest& contest(const ArenaSeason& season);
  std::vector<ContestSpan> rivalsOf(PlayerData& player, int place) const;
  void beginSeason(const ArenaSeason& season);
  void endSeason(const ArenaSeason& season);
  void enterSeason(PlayerData& player, const ArenaSeason& season);
  void beginMorning();
  void payDailyRewards(const ArenaSeason& season, std::int64_t until);
  void newDay(PlayerData& player);
  void afterAttack(PlayerData& defender, const Contest::Fight& fight);
  void storeGrade(PlayerData& player);
  std::string bestOfTown();
  std::map<std::string, int> popularity() const;
  Given giveRewards(PlayerData& player, const std::vector<CrossArenaPrize>& rewards, const std::string& taken,
                    std::int64_t goal);
  ArenaReport report(const Contest::Fight& fight) const;
  void addGrades(ArenaReport& report) const;

  Server& _server;
  CrossArenaGrades _grades;
  ArenaSeasons _seasons;
  std::unique_ptr<Contest> _contest;
};

}  // namespace qel
