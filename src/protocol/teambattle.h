#pragma once

#include <map>
#include <string>
#include <vector>

#include "protocol/Ask.h"
#include "protocol/fight.h"

namespace qel {
struct Reward;
}

/// What client and server say to each other about Four Hands.
///
///   player.tbInfo {
///     team     {id, rival, captain, quick,
///               players: {slot from "1": {rid, nickname, paper, heroId, level, star, quality, combat, trait, buffId,
///                                         passStages}},
///               boxes: {index from "1": {rid, nickname, heroId, reward: a row of "Reward"}}}
///     collect  {id of "TeamBattleCollect": {count, level, completeTs}}}   fights won beside a hero, rewards taken
///
/// A team lasts until the day turns. Its members fight on their own, each with all four heroes; the server fights every
/// battle again from the reported inputs. A box that somebody has earned and left comes by mail.
namespace qel::protocol::teambattle {

struct Against {
  std::string rivalId;
  FIELDS(rivalId)
};
inline constexpr Ask<Against> kCreateTeam{12201};
/// Into a team that waits for somebody, or a new one.
inline constexpr Ask<Against> kQuickJoin{12202};
/// Before the first fight.
inline constexpr Ask<> kLeaveTeam{12203};

struct Door {
  int forbid = 0;
  FIELDS(forbid)
};
/// The captain alone.
inline constexpr Ask<Door> kForbidQuickJoin{12204};

struct LentHero {
  std::string heroId;
  FIELDS(heroId)
};
inline constexpr Ask<LentHero> kSelectHero{12205};

struct LentBuff {
  std::string buffId;
  FIELDS(buffId)
};
inline constexpr Ask<LentBuff> kSelectBuff{12206};

/// Cards as friends have them.
struct Partners {
  Value players;
  FIELDS(players)
};
inline constexpr Ask<Nothing, Partners> kInviteList{12207};

struct Partner {
  std::string rid;
  FIELDS(rid)
};
/// One who could join.
inline constexpr Ask<Partner> kInvite{12208};

struct TeamToJoin {
  std::string teamId;
  FIELDS(teamId)
};
/// An invitation is accepted, or the team is open to all.
inline constexpr Ask<TeamToJoin> kJoinTeam{12209};
/// Calls for partners in the chat.
inline constexpr Ask<> kWorldInvite{12210};

struct Places {
  // Cells by slot; whoever has none gets one.
  std::map<std::string, int> places;
  FIELDS(places)
};
/// Adds {stage: {stageId, level, combatPower}}.
inline constexpr Ask<Places, BegunFight> kEnterTeamBattle{12211};
struct FinishedTeamBattle : FightEnd {
  // Won by the team
  int passStages = 0;
  // The team was yesterday's.
  bool parted = false;
  template <class F>
  void fields(F& f) {
    FightEnd::fields(f);
    f("passStages", passStages), f("parted", parted);
  }
};
inline constexpr Ask<FightReport, FinishedTeamBattle> kFinishTeamBattle{12212};

struct Given {
  Written<std::vector<Reward>> rewards;
  FIELDS(rewards)
};
struct TeamBox {
  Whole<1, 4> index;
  FIELDS(index)
};
inline constexpr Ask<TeamBox, Given> kOpenTeamBox{12213};

struct Find {
  std::string id;
  FIELDS(id)
};
inline constexpr Ask<Find, Given> kGetCollectReward{12214};

/// {teamId, nickname, rivalId}: somebody wants this player in a team.
inline constexpr int kPushInvite = 1190;

enum ResultCode : int {
  kTeamFull = 20191,
  // A hero, a buff or a box that another member has.
  kTaken = 20192,
  // Whoever is to be invited.
  kAskedEnough = 20193,
  kNotInvited = 20194,
};

}  // namespace qel::protocol::teambattle
