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
///     collect  {id of "TeamBattleCollect": {count, level, completeTs}}}   fights won beside that hero, rewards taken
///
/// `paper` is true for a neighbour, whom the server plays.
///
/// A team lasts until the end of the game day. Each member fights alone, with the heroes of all four members; the
/// server plays every battle again from the inputs that the client reports. A box that the player has earned and not
/// opened comes by mail.
namespace qel::protocol::teambattle {

struct ChosenRival {
  std::string rivalId;
  FIELDS(rivalId)
};
inline constexpr Ask<ChosenRival> kCreateTeam{12201};
/// Joins a team that still has room, or creates one.
inline constexpr Ask<ChosenRival> kQuickJoin{12202};
/// Leaves the team. This is refused once the player has won a fight in it.
inline constexpr Ask<> kLeaveTeam{12203};

struct QuickJoinSwitch {
  int forbid = 0;
  FIELDS(forbid)
};
/// Closes the team to kQuickJoin, or opens it again. Only the captain can do this.
inline constexpr Ask<QuickJoinSwitch> kForbidQuickJoin{12204};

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

/// Players to invite, with cards as in protocol/friends.h.
struct Partners {
  Value players;
  FIELDS(players)
};
inline constexpr Ask<Nothing, Partners> kInviteList{12207};

struct Partner {
  std::string rid;
  FIELDS(rid)
};
/// Invites a player of the kInviteList.
inline constexpr Ask<Partner> kInvite{12208};

struct TeamToJoin {
  std::string teamId;
  FIELDS(teamId)
};
/// Accepts an invitation, or joins a team that is open to all.
inline constexpr Ask<TeamToJoin> kJoinTeam{12209};
/// Calls for partners in the chat.
inline constexpr Ask<> kWorldInvite{12210};

struct Places {
  // {slot: the cell of its hero}. Heroes who are left out get a free cell.
  std::map<std::string, int> places;
  FIELDS(places)
};
/// The reply also has {stage: {stageId, level, combatPower}}.
inline constexpr Ask<Places, BegunFight> kEnterTeamBattle{12211};
struct FinishedTeamBattle : FightEnd {
  // How many fights the player has won for the team.
  int passStages = 0;
  // The fight began yesterday, for a team that does not exist any more.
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

struct CollectedHero {
  std::string id;
  FIELDS(id)
};
inline constexpr Ask<CollectedHero, Given> kGetCollectReward{12214};

/// {teamId, nickname, rivalId, at: when, in server ms}: somebody wants this player in a team.
inline constexpr int kPushInvite = 1190;

enum ResultCode : int {
  kTeamFull = 20191,
  // Another member has this hero, buff or box already.
  kTaken = 20192,
  // The other player was invited too often, or a moment ago.
  kAskedEnough = 20193,
  kNotInvited = 20194,
};

}  // namespace qel::protocol::teambattle
