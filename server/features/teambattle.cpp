// Four Hands: four players lend each other a hero and a buff, and fight the same rival.
#include "protocol/teambattle.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "protocol/chat.h"
#include "protocol/develop.h"
#include "qel/battle/extensions/BossBattle.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/Player.h"
#include "server/core/Goods.h"
#include "server/core/Interval.h"
#include "server/core/OpenFight.h"
#include "server/features/chat/ChatHall.h"
#include "server/features/debug/DebugOperations.h"
#include "server/features/friends/Friends.h"
#include "server/features/teambattle/TeamBattles.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::teambattle;
namespace codes = protocol::develop;
using protocol::chat::ChatRoomType;

// Fights are stored with {team: the player's team as it was when they began}.
const OpenFight kFight("teambattle");

// The id comes from the player's own copy of the team, which can outlive the stored team. It also
// names the player's room in the team chat.
std::string teamOf(const PlayerData& player) { return player.at("player.tbInfo.team")["id"].text(); }

// Begins a fight with the places the player chose. Slots outside 1 to kPlaces and cells of 0 or
// less are dropped without an error, and the team as it is now is stored with the fight so that
// finish() can compare it later.
AnswerTo<protocol::BegunFight> enter(const TeamBattles& teams, PlayerData& player, const Places& asked) {
  const TeamBattle mode(player.world());
  if (!mode.isHasJoinTeam()) return codes::kBadRequest;
  if (mode.isDone()) return codes::kAlreadyDone;
  TeamBattle::Places places;
  for (int slot = 1; slot <= TeamBattle::kPlaces; ++slot)
    if (const auto cell = asked.places.find(std::to_string(slot)); cell != asked.places.end() && cell->second > 0)
      places[slot] = cell->second;
  // Somebody may have joined the team since the player chose the places.
  places = mode.withEverybody(places);
  // The check runs after the missing members were added, so it covers the places that the fight
  // will really use.
  if (!mode.allows(places)) return codes::kBadRequest;
  // This is null when the stored team is gone or has no slot for the player, even though the
  // player's copy still names a team.
  const Value battle = teams.battle(player, places);
  if (battle.isNull()) return codes::kConditionMissing;
  return kFight.begin(player, battle, Value::map({{"team", player.at("player.tbInfo.team")}}));
}

// Settles a fight against the team it was begun with. A fight of today counts for the live team;
// one begun on an earlier day is paid from the stored copy, because that team has parted by now.
AnswerTo<FinishedTeamBattle> finish(TeamBattles& teams, PlayerData& player, const protocol::FightReport& report) {
  const auto rules = [&](const Value& fight) {
    // The rules are built again from the stage and player data kept at the beginning, so a change
    // of hero or buff during the fight has no effect on them.
    return OpenFight::Rules{teamBattle(player.world(), fight["stage"], fight["playerData"])};
  };
  return kFight.finish(player, report, rules, [&](const OpenFight::Fought& fought) -> AnswerTo<FinishedTeamBattle> {
    const Value& team = fought.fight["team"];
    FinishedTeamBattle end{fought.end};
    end.parted = !begunToday(player, fought.fight);
    // Without this check a player could begin a fight in one team, change to another on the same
    // day and count the win there. After a change of day the ids are expected to differ, so they
    // are not compared.
    if (!end.parted && team["id"].view() != teamOf(player))
      return Answer::refuse(GS_BATTLE_VERIFY_ERROR1, "the player has left the team");
    if (fought.won) {
      if (end.parted)
        end.passStages = teams.wonYesterday(player, team);
      else
        teams.won(player, team);
      // The stage id is the rival's id: TeamBattles::battle() stores it so.
      player.did({DeedKind::kTeamBattle, 1, {fought.fight["stage"]["stageId"].view()}});
    }
    // Read only now, because won() has just raised the number in the player's copy. For a parted
    // team the number comes from wonYesterday(), and after a defeat it keeps its default.
    if (!end.parted) end.passStages = TeamBattle(player.world()).own().passStages;
    return end;
  });
}

// Opens one of the team's boxes for a player who has done all fights and has no box yet. These
// checks belong here, since TeamBattles::openBox() looks only at the slot and the box.
Answer openBox(TeamBattles& teams, PlayerData& player, int index) {
  const TeamBattle mode(player.world());
  if (!mode.isHasJoinTeam()) return Answer::refuse(codes::kBadRequest);
  if (!mode.isDone()) return Answer::refuse(codes::kConditionMissing);
  if (mode.hasOpenBox()) return Answer::refuse(codes::kAlreadyDone);
  const std::string reward = teams.openBox(player, index);
  // An index outside the places gives an empty reward just like a box that somebody has opened, so
  // both are answered as taken.
  if (reward.empty()) return Answer::refuse(kTaken);
  return Value::map({{"rewards", give(player, reward)}});
}

// Gives the reward for the next level of a collected hero. The id comes from the request, so its
// row is looked up before an entry is made from it.
Answer collect(PlayerData& player, const std::string& id) {
  if (player.world().config().row<"TeamBattleCollect">(id).isNull()) return Answer::refuse(codes::kBadRequest);
  const TeamBattleCollect entry(player.world(), id);
  if (entry.getStatus() == TeamBattleCollect::Status::kDone) return Answer::refuse(codes::kAlreadyDone);
  if (entry.getStatus() == TeamBattleCollect::Status::kUnfinish) return Answer::refuse(codes::kConditionMissing);
  // The reward is fetched before the level is written, so that the write can't change which one is
  // given.
  const std::string path = "player.tbInfo.collect." + id + ".", reward = entry.getProgressReward();
  player.set(path + "level", entry.getLevel() + 1);
  // With a maximum of 3, a claim at level 2 stores level 3 and the time of completion.
  if (entry.getLevel() + 1 >= entry.getMaxLevel()) player.set(path + "completeTs", player.world().serverMillis());
  return Value::map({{"rewards", give(player, reward)}});
}

/// Whom a player can invite: friends first, then others who are online, then neighbours of like strength.
Partners inviteList(Server& server, const TeamBattles& teams, PlayerData& player) {
  constexpr std::size_t kShown = 12;
  // The search returns more players than are shown, because many who are online have a team already.
  constexpr int kAsked = 60;
  const auto& town = server.get<Neighbours>();
  const auto& friends = server.get<Friends>();
  std::vector<std::string> ids;
  const Value known = server.get<Friends>().list(player).friends;
  for (const Value& one : known.items()) ids.push_back(one["rid"].text());
  // Friends are already in the list, so they keep their place in front of these players.
  for (const std::string& rid : town.findOthers(player, "TeamBattle_System", kAsked, Neighbours::Among::WhoIsHere))
    ids.push_back(rid);
  Value players = Value::list();
  std::vector<std::string> seen;
  for (const std::string& rid : ids) {
    if (players.size() == kShown) break;
    // A friend who is online can be in both sources, hence the search in `seen`. Whoever couldn't
    // join is left out, so the list may hold fewer than kShown.
    if (std::ranges::find(seen, rid) != seen.end() || !teams.couldJoin(player, rid)) continue;
    seen.push_back(rid);
    players.push(friends.card(rid));
  }
  return {players};
}

/// Posts a call for partners in the chat.
Answer callEverybody(Server& server, PlayerData& player) {
  const TeamBattle mode(player.world());
  if (!mode.isHasJoinTeam()) return Answer::refuse(codes::kBadRequest);
  if (!mode.hasRoom()) return Answer::refuse(kTeamFull);
  // Nobody could join a team that is closed to strangers.
  if (!mode.getQuickEnter()) return Answer::refuse(kNotInvited);
  auto& hall = server.get<ChatHall>();
  if (const int code = hall.refusePost(player, mode.getRivalId(), "teambattle")) return Answer::refuse(code);
  // The link carries the team's id, with which a reader asks to join. The call stays in the chat
  // when the team changes, so join() checks again whether the team exists and is open.
  hall.postNews(ChatRoomType::kTeamBattle, "all", "TeamBattle_Call",
                Value::map({{"link", "view://teamBattleView&viewType=push&teamId=" + mode.getTeamId()},
                            {"name", player.world().get<Player>().getNickName()},
                            {"rival", mode.getClubBossName(mode.getRivalId())}}),
                player.roleId());
  return {};
}

// Each operation returns a text for whoever called it: empty if it worked, otherwise the reason
// why not.
void addDebugOperations(Server& server, TeamBattles& teams) {
  auto& debug = server.get<DebugOperations>();
  debug.add(401, [&teams](PlayerData& player, const Value&) -> std::string {
    teams.beginAnew(player);
    return {};
  });
  debug.add(402, [&teams](PlayerData&, const Value&) -> std::string {
    teams.endAllTeams();
    return {};
  });
  debug.add(403, [&teams](PlayerData& player, const Value& values) {
    return teams.addMember(player, values["heroId"].text(), countOf(values["buffIndex"]), countOf(values["pos"]));
  });
  debug.add(404, [&teams](PlayerData& player, const Value& values) {
    return teams.removeMember(player, countOf(values["pos"]));
  });
}

}  // namespace

namespace features {

// Connects the requests, chat rooms, new day and timer with TeamBattles.
void teambattle(Server& server) {
  auto& teams = server.get<TeamBattles>();
  // Neighbours act before the request is handled, so the work sees a team that is up to date. A
  // locked function is refused first and changes nothing.
  const auto refuse = [&teams](PlayerData& player) {
    const int code = refuseLocked(player, "TeamBattle_System");
    if (!code) teams.letNeighboursAct(player);
    return code;
  };
  // Puts `refuse` in front of a handler. The types of parameters and reply are deduced from the
  // ask, so each handler below has only its own work.
  const auto handle = [&server, refuse]<class Params, class Reply, class Work>(const Ask<Params, Reply>& ask,
                                                                               Work work) {
    // The handler outlives this function, so it holds copies of `refuse` and `work`. What those
    // capture by reference are the server and its TeamBattles, not locals of this function.
    server.handle(ask, [=](PlayerData& player, const Params& asked) -> AnswerTo<Reply> {
      if (const int code = refuse(player)) return code;
      return work(player, asked);
    });
  };
  handle(kCreateTeam,
         [&](PlayerData& player, const ChosenRival& asked) { return teams.create(player, asked.rivalId); });
  handle(kQuickJoin,
         [&](PlayerData& player, const ChosenRival& asked) { return teams.quickJoin(player, asked.rivalId); });
  handle(kJoinTeam, [&](PlayerData& player, const TeamToJoin& asked) { return teams.join(player, asked.teamId); });
  handle(kLeaveTeam, [&](PlayerData& player, const Nothing&) { return teams.leave(player); });
  handle(kForbidQuickJoin, [&](PlayerData& player, const QuickJoinSwitch& asked) {
    return teams.forbidQuickJoin(player, asked.forbid != 0);
  });
  handle(kSelectHero,
         [&](PlayerData& player, const LentHero& asked) { return teams.selectHero(player, asked.heroId); });
  handle(kSelectBuff,
         [&](PlayerData& player, const LentBuff& asked) { return teams.selectBuff(player, asked.buffId); });
  handle(kInvite, [&](PlayerData& player, const Partner& asked) { return teams.invite(player, asked.rid); });
  handle(kInviteList, [&](PlayerData& player, const Nothing&) { return inviteList(server, teams, player); });
  handle(kWorldInvite, [&](PlayerData& player, const Nothing&) { return callEverybody(server, player); });
  handle(kEnterTeamBattle, [&](PlayerData& player, const Places& asked) { return enter(teams, player, asked); });
  handle(kFinishTeamBattle,
         [&](PlayerData& player, const protocol::FightReport& report) { return finish(teams, player, report); });
  handle(kOpenTeamBox, [&](PlayerData& player, const TeamBox& asked) {
    return openBox(teams, player, static_cast<int>(asked.index));
  });
  handle(kGetCollectReward, [](PlayerData& player, const CollectedHero& asked) { return collect(player, asked.id); });
  // Everybody shares one room for calls, under the name to which callEverybody() posts. The team
  // chat has a room for each team id, and its rooms are closed when their teams are deleted.
  server.get<ChatHall>().open(ChatRoomType::kTeamBattle, [](const PlayerData&) { return std::string("all"); });
  server.get<ChatHall>().open(ChatRoomType::kTeam, [](const PlayerData& player) { return teamOf(player); });
  server.onNewDay([&](PlayerData& player) { teams.newDay(player); });
  addDebugOperations(server, teams);
  // Lets neighbours act also while players send no requests, at most once a second. The lambda is
  // mutable because `beat` remembers when it was last due.
  server.onPoll([&server, &teams, beat = Interval(1000)]() mutable {
    if (!beat.due(server.world().serverMillis())) return;
    // Players of the same team each cause a round. Each round loads the stored team afresh, so a
    // later one builds on what an earlier one has stored.
    server.forEverybody([&](PlayerData& player) { teams.letNeighboursAct(player); });
  });
}

}  // namespace features
}  // namespace qel
