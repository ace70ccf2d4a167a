#pragma once

#include <memory>
#include <string>
#include <vector>

#include "protocol/arena.h"
#include "qel/gameplay/arena/model/Arena.h"
#include "qel/gameplay/arena/model/ArenaNow.h"
#include "server/core/Server.h"
#include "server/core/StoredRecords.h"
#include "server/features/arena/ArenaSeasons.h"
#include "server/neighbours/Contest.h"

namespace qel {

/// The server's part of the Arena, or of the Camp Arena, where each of the four camps has a contest of its own: places,
/// rivals, fights, seasons and rewards. Rewards that a player has earned but not claimed in time come by mail.
class ArenaHost {
 public:
  ArenaHost(Server& server, ArenaSystemType type);
  ArenaHost(const ArenaHost&) = delete;
  ArenaHost& operator=(const ArenaHost&) = delete;

  const ArenaKind& kind() const { return _kind; }
  /// 0 when the player may use this arena, else the ResultCode to refuse with. Also begins the present season.
  int admit(PlayerData& player);
  ArenaNow describe(PlayerData& player) { return describe(player, false); }
  ArenaNow otherRivals(PlayerData& player) { return describe(player, true); }
  protocol::arena::OwnPlace ownPlace(PlayerData& player) { return {placeOf(player), resting()}; }

  using FightAnswer = AnswerTo<ArenaAfterFight>;
  using Given = AnswerTo<protocol::develop::Given>;
  FightAnswer challenge(PlayerData& player, const protocol::arena::ChosenRival& rival);
  FightAnswer sweep(PlayerData& player, const protocol::arena::ChosenRival& rival);
  FightAnswer sweepAll(PlayerData& player);
  FightAnswer revenge(PlayerData& player, const protocol::arena::OneReport& report);
  int buyTimes(PlayerData& player, const protocol::arena::MoreTries& tries);
  Given takeScoreReward(PlayerData& player, const protocol::arena::ScoreBox& box);
  Given takeScoreRewards(PlayerData& player);
  Given takeRankReward(PlayerData& player, const protocol::arena::PlaceReached& place);
  Given takePrize(PlayerData& player);
  ArenaReportLists reports(PlayerData& player);
  AnswerTo<protocol::arena::ShownFight> watch(PlayerData& player, const protocol::arena::OneReport& report);
  AnswerTo<protocol::arena::Hearts> like(PlayerData& player, const protocol::arena::OneReport& report);
  /// The report, and the records to replay it, when a player shares a fight in the chat. ChatShares::Reports says what
  /// both are.
  Value reportForChat(PlayerData& player, const std::string& reportId);
  Value records(const Value& fight);
  /// Bows before one of the first three, or before all of them.
  Given bow(PlayerData& player, const protocol::arena::Bow& bow);
  Given bowToAll(PlayerData& player) { return bow(player, std::string()); }
  AnswerTo<protocol::arena::MottoNow> setMotto(PlayerData& player, const protocol::arena::Motto& motto);
  int setHead(PlayerData& player, const protocol::arena::Head& head);
  protocol::develop::TeamReply saveStrongestTeam(PlayerData& player);
  int markRuleRead(PlayerData& player);

  /// True between two seasons, when nobody fights.
  bool resting() { return _seasons.resting(); }
  ArenaSeasons& seasons() { return _seasons; }
  /// Somebody's team in this season, for attacks and for the defence.
  Value team(std::string_view roleId) { return _seasons.team(roleId, _kind.team); }
  Value defence(std::string_view roleId) { return _seasons.team(roleId, _kind.team, true); }
  double defenceCombat(std::string_view roleId) { return _seasons.combat(roleId, _kind.team); }
  /// The player's place; 0 for none.
  int placeOf(PlayerData& player);
  /// A debug operation. The place counts like one that was fought for.
  void moveTo(PlayerData& player, int place);
  /// The contest of a camp, such as "Group_2". The Arena has one contest for everybody.
  Contest& contest(const std::string& camp = {});
  static std::string campOf(int index) { return "Group_" + std::to_string(index + 1); }

 private:
  struct Prize {
    std::string seasonId;
    int rank = 0;
    FIELDS(seasonId, rank)
  };
  /// Where a field of this arena stands in a player's data: "player.arena.times".
  std::string path(std::string_view field) const {
    return "player." + std::string(_kind.part) + "." + std::string(field);
  }
  std::vector<std::unique_ptr<Contest>>& contests(const ArenaSeason& season);
  Contest& contestOf(PlayerData& player);
  void beginSeason(const ArenaSeason& season);
  void endSeason(const ArenaSeason& season);
  void enterSeasonForAll();
  void enterSeason(PlayerData& player, const ArenaSeason& season);
  void newDay(PlayerData& player);
  void noteBest(PlayerData& player, int place);
  ArenaNow describe(PlayerData& player, bool otherRivals);
  FightAnswer challenge(PlayerData& player, const std::string& rival, int place, Contest::Way way);
  FightAnswer finishFight(PlayerData& player, const Contest::Fight& fight);
  /// Gives the reward for `goal`, or all that are ready when that is 0.
  Given takeRewards(PlayerData& player, ArenaRewardType type, std::int64_t goal);
  Given bow(PlayerData& player, const std::string& rid);
  std::vector<Contest::Fight> bestFights(PlayerData& player);

  Server& _server;
  const ArenaKind& _kind;
  std::vector<std::unique_ptr<Contest>> _contests;
  ArenaSeasons _seasons;
  // Prizes of the last season for players who were not online since, by role id.
  StoredRecords<Prize> _prizes;
};

/// The Arena and the Camp Arena, for all features that need them.
struct ArenaHosts {
  explicit ArenaHosts(Server& server)
      : arena(server, ArenaSystemType::kArena), camps(server, ArenaSystemType::kGroupArena) {}
  ArenaHost arena, camps;
};

}  // namespace qel
