#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/Ask.h"

namespace qel {
struct Reward;
class Team;
}  // namespace qel

/// What client and server say to each other about the Moth Map.
///
///   player.mythData {
///     times     runs that the player can still begin today
///     points    {point id: the highest floor finished there}; a point is won with its last floor
///     best      {map: {score, floor}}: the player's best run on each map
///     floors    {map: the highest floor ever entered}
///     strength  {map: combat of the team with which a run would begin there}, which doesn't change during a run
///     grow      {perk: level}
///     letters   {map: how many letters the player has read there}
///     globalDp  {score, rewardList, takenRewards}: the achievements of all maps; mapDps {map: the same, and tasks}
///     dpSkills  {skill: level}: skills that all heroes have got for achievements
///   }
///
/// The run itself is not part of the player's data. Answers tell of it as
///
///   {gameInfo: {mapId, pointId, floorLevel, score, die, win, infinite}, player: {chiefHeroId, heroes, team,
///    reviveTimes, bag, effects, buyPerksTimes}, cells, status, fight, number}
///
/// Moth Dust is the currency "IR_MythGrow"; on the map its rewards have type 7 and code "0".
namespace qel::protocol::myth {

inline std::string mythPath(std::string_view field) { return "player.mythData." + std::string(field); }

/// The whole run, or an empty reply when none is open.
inline constexpr Ask<Nothing, Value> kEnter{13201};

struct RunStart {
  // The point where the run begins, a row of "MythPoint".
  std::string pointId;
  FIELDS(pointId)
};
/// Begins a run. The reply is the whole run, with {rewards, finds: [id]} for the floors that are skipped, where `finds`
/// are achievements, and {reached}: the achievements that were completed by reaching this floor.
inline constexpr Ask<RunStart, Value> kSetOut{13202};

/// {actions, number} -> {res, d: {cells or floor, player, gameInfo}, display}: see GridPlay.
inline constexpr Ask<Value, Value> kActions{13203};

/// The team of the open run.
struct RunTeam {
  // Fighters by their places.
  Written<Team> team;
  FIELDS(team)
};
/// The parts of the run that have changed.
struct Changes {
  Value d;
  FIELDS(d)
};
inline constexpr Ask<RunTeam, Changes> kSaveTeam{13204};
/// Proposes the strongest team. It is not saved.
inline constexpr Ask<Nothing, RunTeam> kAutoTeam{13205};

struct Revival {
  // An entry of "Myth_ReviveConfig", from 1. It sets the price, and how many heroes can be chosen.
  Whole<1, 2> reviveType;
  std::vector<std::string> chooseHeroes;
  FIELDS(reviveType, chooseHeroes)
};
inline constexpr Ask<Revival, Changes> kRevive{13206};

/// The result of the run that has ended.
struct RunResult {
  bool win = false;
  int floor = 0;
  // The score of the run.
  std::int64_t kill = 0;
  Written<std::vector<Reward>> rewards;
  std::string mapId;
  FIELDS(win, floor, kill, rewards, mapId)
};
inline constexpr Ask<Nothing, RunResult> kEndRun{13207};

struct Perk {
  std::string id;
  FIELDS(id)
};
struct PerkLevel {
  int level = 0;
  FIELDS(level)
};
/// The perk that was learnt, with its new level.
struct LearntPerk {
  std::map<std::string, PerkLevel> skillBook;
  FIELDS(skillBook)
};
inline constexpr Ask<Perk, LearntPerk> kLearnSkill{13208};

struct DustBought {
  // Always empty, because buying Moth Dust teaches no perk.
  std::map<std::string, PerkLevel> skillBook;
  // How many times the player has bought Moth Dust in this run.
  int buyPerksTimes = 0;
  FIELDS(skillBook, buyPerksTimes)
};
inline constexpr Ask<Nothing, DustBought> kBuyPerks{13209};

struct ClaimedReward {
  // Empty for the rewards that count the achievements of all maps.
  std::optional<std::string> mapId;
  // The number of the reward, from 1.
  Count index;
  FIELDS(mapId, index)
};
struct TakenReward {
  Written<std::vector<Reward>> rewards;
  // A skill for all heroes, which some rewards give in place of goods.
  std::optional<std::string> skill;
  FIELDS(rewards, skill)
};
inline constexpr Ask<ClaimedReward, TakenReward> kTakeDpReward{13210};

/// A "doActivityType" of the Moth Week's ranking: {club, start, end} asks for the best score of each player of a club.
/// The reply is {lb: [row], pr: the player's own row}.
inline constexpr int kShowPlayers = 102;

}  // namespace qel::protocol::myth
