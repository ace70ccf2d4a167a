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

/// The World Stage: the best companies of eight towns in one order, cut into grades. Whoever wins takes the loser's
/// place, and with it the grade. Other towns exist as their neighbours alone.
///
/// Nothing that a player has earned is lost: what stays untaken comes by mail.
class CrossArenaHouse {
 public:
  explicit CrossArenaHouse(Server& server);
  CrossArenaHouse(const CrossArenaHouse&) = delete;
  CrossArenaHouse& operator=(const CrossArenaHouse&) = delete;

  /// 0 when the player may do anything here now, else why not. Brings the player's part up to the season.
  int admit(PlayerData& player);
  CrossArenaNow describe(PlayerData& player, bool otherRivals = false);

  using Given = AnswerTo<protocol::develop::Given>;
  AnswerTo<CrossArenaFought> challenge(PlayerData& player, const protocol::crossarena::MetRival& met);
  int buyTimes(PlayerData& player);
  AnswerTo<protocol::crossarena::Cheered> boost(PlayerData& player, const std::string& rid);
  /// All that are ready when `goal` is 0.
  Given takeScoreRewards(PlayerData& player, std::int64_t goal);
  Given takeGradeRewards(PlayerData& player, std::int64_t goal);
  Given takeTownReward(PlayerData& player);
  ArenaReportLists reports(PlayerData& player);
  AnswerTo<protocol::arena::ShownFight> watch(PlayerData& player, const std::string& reportId);

  /// For makers. Whoever stood there gets the player's old place.
  void moveTo(PlayerData& player, int place);
  /// The order of all companies.
  Contest& order();
  CrossArenaGrades::Place placeOf(std::string_view roleId) { return _grades.at(order().placeOf(roleId)); }
  ArenaSeasons& seasons() { return _seasons; }
  /// Whom somebody sends in this season.
  Value team(std::string_view roleId) { return _seasons.team(roleId, TeamType::kCrossArena); }
  Value defence(std::string_view roleId) { return _seasons.team(roleId, TeamType::kCrossArena, true); }
  /// What the ranking's rows tell besides: the grade and the place in it, who leads for how long, and the portrait that
  /// somebody has chosen for this stage.
  void describe(std::string_view roleId, Value& row);

 private:
  bool fights();
  Contest& order(const ArenaSeason& season);
  std::vector<ContestSpan> rivalsOf(PlayerData& player, int place) const;
  void begins(const ArenaSeason& season);
  void rests(const ArenaSeason& season);
  void follow(PlayerData& player, const ArenaSeason& season);
  void payDay();
  void payMornings(const ArenaSeason& season, std::int64_t until);
  void newDay(PlayerData& player);
  void attacked(PlayerData& defender, const Contest::Fight& fight);
  void note(PlayerData& player);
  std::string bestOfTown();
  std::map<std::string, int> popularity() const;
  Given take(PlayerData& player, const std::vector<CrossArenaPrize>& rewards, const std::string& taken,
             std::int64_t goal);
  ArenaReport report(const Contest::Fight& fight) const;
  void grade(ArenaReport& report) const;

  Server& _server;
  CrossArenaGrades _grades;
  ArenaSeasons _seasons;
  std::unique_ptr<Contest> _order;
};

}  // namespace qel
