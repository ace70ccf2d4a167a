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
///     times     runs that may still be begun today
///     points    {stretch: the highest floor reached there}; it is won once that is its last one
///     best      {map: {score, floor}}: of the best run
///     floors    {map: the highest floor ever entered}
///     strength  {map: of the team that would set out there}, told while no run is open
///     grow      {perk: level}
///     letters   {map: how many were read}
///     globalDp  {score, rewardList, takenRewards}: the finds of all maps; mapDps {map: the same, and tasks}
///     dpSkills  {skill: level}: what finds have taught the company
///   }
///
/// The run itself is the server's. It tells of it in the answers:
///
///   {gameInfo: {mapId, pointId, floorLevel, score, die, win, infinite}, player: {chiefHeroId, heroes, team,
///    reviveTimes, bag, effects, buyPerksTimes}, cells, status, fight, number}
///
/// Moth Dust is the currency "IR_MythGrow"; on the map its rewards have type 7 and code "0".
namespace qel::protocol::myth {

inline std::string mythPath(std::string_view field) { return "player.mythData." + std::string(field); }

/// The whole run, or nothing when there is none.
inline constexpr Ask<Nothing, Value> kEnter{13201};

struct Stretch {
  std::string pointId;
  FIELDS(pointId)
};
/// The whole run, with {rewards, finds: [id]} of the floors before it, and {reached}: finds here.
inline constexpr Ask<Stretch, Value> kSetOut{13202};

/// {actions, number} -> {res, d: {cells or floor, player, gameInfo}, display}: see GridPlay.
inline constexpr Ask<Value, Value> kActions{13203};

struct Company {
  // Fighters by their places.
  Written<Team> team;
  FIELDS(team)
};
/// What has changed of the run.
struct Changes {
  Value d;
  FIELDS(d)
};
inline constexpr Ask<Company, Changes> kSaveTeam{13204};
/// Only a proposal.
inline constexpr Ask<Nothing, Company> kAutoTeam{13205};

struct Ironing {
  // Some, or all of them.
  Whole<1, 2> reviveType;
  std::vector<std::string> chooseHeroes;
  FIELDS(reviveType, chooseHeroes)
};
inline constexpr Ask<Ironing, Changes> kRevive{13206};

/// How the run has ended.
struct Home {
  bool win = false;
  int floor = 0;
  // Its score
  std::int64_t kill = 0;
  Written<std::vector<Reward>> rewards;
  std::string mapId;
  FIELDS(win, floor, kill, rewards, mapId)
};
inline constexpr Ask<Nothing, Home> kGoHome{13207};

struct Perk {
  std::string id;
  FIELDS(id)
};
struct PerkLevel {
  int level = 0;
  FIELDS(level)
};
/// What was learnt or raised.
struct Learnt {
  std::map<std::string, PerkLevel> skillBook;
  FIELDS(skillBook)
};
inline constexpr Ask<Perk, Learnt> kLearnSkill{13208};

struct DustBought {
  // Of no use, and sent as ever.
  std::map<std::string, PerkLevel> skillBook;
  // In this run
  int buyPerksTimes = 0;
  FIELDS(skillBook, buyPerksTimes)
};
inline constexpr Ask<Nothing, DustBought> kBuyPerks{13209};

struct FindPrize {
  // Without one, of all maps.
  std::optional<std::string> mapId;
  Count index;
  FIELDS(mapId, index)
};
struct PrizeTaken {
  Written<std::vector<Reward>> rewards;
  // What the company has learnt, in place of goods.
  std::optional<std::string> skill;
  FIELDS(rewards, skill)
};
inline constexpr Ask<FindPrize, PrizeTaken> kTakeDpReward{13210};

/// A "doActivityType" of the Moth Week's ranking: {club, start, end} -> {lb: [row], pr: the player's own row}, who of a
/// club has caught what.
inline constexpr int kShowPlayers = 102;

}  // namespace qel::protocol::myth
