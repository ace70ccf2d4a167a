/*
 * Keeps the teams of Four Hands and plays the part of the neighbours who fill their free places.
 * The record in `_teams` is the one that counts; each real member has a copy in the player's data,
 * without the full records of the lent fighters. A change usually takes a copy with teamOf(),
 * edits it and writes it back with store(), so nothing is changed if a check fails before that. A
 * team lasts one day: its record is deleted afterwards, but the members' copies remain until
 * newDay() has paid what is still due. Fights take their data from battle() and report a win to
 * won() or wonYesterday().
 */
#include "server/features/teambattle/TeamBattles.h"

#include <algorithm>

#include "common/Number.h"
#include "common/OneOf.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "protocol/chat.h"
#include "protocol/develop.h"
#include "protocol/teambattle.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/Team.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "server/core/Mail.h"
#include "server/core/Server.h"
#include "server/features/chat/ChatHall.h"
#include "server/features/friends/Friends.h"
#include "server/neighbours/Meetings.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

namespace codes = protocol::develop;
using namespace protocol::teambattle;

namespace {

// The member's copy of the team. store() writes it, and teamOf() uses only its id to find the real
// record.
constexpr const char* kTeam = "player.tbInfo.team";
constexpr const char* kFunction = "TeamBattle_System";
// The player's secret with invitations: {last: when, from: {role id: {team, times today}}}
constexpr const char* kInvitations = "teambattle.invitations";

// Seconds, not milliseconds. The times in a team record and in the invitations all use this unit,
// so they can be subtracted from each other.
std::int64_t now(Server& server) { return server.world().serverMillis() / 1000; }

}  // namespace

// --- teams and their members

std::string TeamBattles::TeamRecord::slotOf(std::string_view rid) const {
  // Slots are the keys of the map, as text. An empty result means that the role is not in the
  // team, which callers use as their test for membership.
  for (const auto& [slot, member] : players)
    if (member.rid == rid) return slot;
  return {};
}

// Returns the lowest free place: with 1 and 3 taken it is "2". An empty string means that the team
// is full.
std::string TeamBattles::TeamRecord::freeSlot() const {
  for (int slot = 1; slot <= TeamBattle::kPlaces; ++slot)
    if (!players.contains(std::to_string(slot))) return std::to_string(slot);
  return {};
}

// Takes out the neighbour who came last among those who still make room, but only if no place is
// free. It changes just the record at hand, and the team may stay full, so callers look for a free
// slot again.
void TeamBattles::TeamRecord::makeRoom() {
  if (!freeSlot().empty()) return;
  auto last = players.end();
  // Because of >=, the later slot goes when two joined in the same second: with times 100, 200 and
  // 200 in slots 2, 3 and 4, slot 4 is freed.
  for (auto one = players.begin(); one != players.end(); ++one)
    if (one->second.makesRoom() && (last == players.end() || one->second.joined >= last->second.joined)) last = one;
  if (last != players.end()) players.erase(last);
}

// The field is passed as a pointer to member, so one search serves heroes, traits and buffs.
bool TeamBattles::TeamRecord::has(std::string TeamBattleMember::*what, std::string_view value) const {
  return std::ranges::any_of(players, [&](const auto& place) { return place.second.*what == value; });
}

// Picks the fighter to lend: no hero twice in a team, then the missing role, then the highest
// combat. The result points into `fighters` and is null if the team has all these heroes already,
// or if there are none.
const Value* TeamBattles::TeamRecord::choose(const std::vector<Value>& fighters) const {
  // The first role that nobody plays yet.
  std::string_view wanted;
  for (const std::string_view type : {HeroType::kTank, HeroType::kDPS, HeroType::kGank})
    if (wanted.empty() && !has(&TeamBattleMember::trait, type)) wanted = type;
  // Pairs compare their first part first: if a tank is wanted, one with a combat of 900 goes
  // before a damage dealer with 1500. Once all three roles are played, `wanted` is empty and
  // combat decides.
  const auto rank = [&](const Value& fighter) {
    return std::pair(fighter["trait"].view() == wanted, fighter["combat"].number());
  };
  const Value* best = nullptr;
  for (const Value& fighter : fighters)
    if (!has(&TeamBattleMember::heroId, fighter["id"].view()) && (!best || rank(fighter) > rank(*best)))
      best = &fighter;
  return best;
}

// The order of `buffs` is the order of preference. The result is empty when others have them all,
// and the member then begins without a buff.
std::string TeamBattles::TeamRecord::freeBuff(const std::vector<std::string>& buffs) const {
  for (const std::string& buff : buffs)
    if (!has(&TeamBattleMember::buffId, buff)) return buff;
  return {};
}

// The single fields repeat parts of the record, because the members' copies lose the record itself
// in store().
void TeamBattles::Member::setFighter(const Value& record) {
  heroId = record["id"].text();
  trait = record["trait"].text();
  combat = record["combat"].number();
  level = record["level"].asInt();
  star = record["star"].asInt();
  quality = record["quality"].asInt();
  fighter = record;
}

// Returns a copy, so changes to it count only after store(). Without a team, or when its record is
// deleted already, the result has an empty id and no members.
TeamBattles::TeamRecord TeamBattles::teamOf(const PlayerData& player) const {
  const std::string id = player.at(kTeam)["id"].text();
  const TeamRecord* team = id.empty() ? nullptr : _teams.find(id);
  return team ? *team : TeamRecord();
}

// Writes the record and then the copies of all real members, so that everybody sees the same
// state. Changes that skip this method leave the copies behind.
void TeamBattles::store(const TeamRecord& team) {
  _teams.edit(team.id) = team;
  Value shown = writeFields(team);
  // The fighter records are needed only to build a fight, which reads them from `_teams`.
  for (const auto& [slot, member] : team.players) shown.edit("players").edit(slot).erase("fighter");
  for (const auto& [slot, member] : team.players)
    if (!member.isNeighbour)
      if (PlayerData* person = _server.player(member.rid)) person->set(kTeam, shown);
}

/// Deletes the teams of earlier days. Their members have a copy, by which newDay() pays them.
void TeamBattles::removeYesterdaysTeams() {
  const auto& time = _server.world().get<TimeUtil>();
  for (const std::string& id : _teams.ids())
    if (!time.isSameDay(_teams.find(id)->made, time.now())) _teams.erase(id);
  // This has to follow the deletion, since it closes the rooms of teams that can't be found any
  // more.
  _server.get<ChatHall>().close(protocol::chat::ChatRoomType::kTeam,
                                [this](std::string_view team) { return !_teams.find(team); });
}

// --- coming and going

int TeamBattles::addPlayer(PlayerData& player, TeamRecord team) {
  // The team comes by value: makeRoom() may take out a neighbour, and a refusal further down must
  // not cost the real team that member. For the same reason a new team from create() exists only
  // if its founder gets in.
  World& world = player.world();
  const TeamBattle mode(world);
  if (mode.isHasJoinTeam()) return codes::kAlreadyDone;
  if (!mode.isOpenToPlayer(team.rival)) {
    const HeroBaseRow& needed = world.config().row<HeroBaseRow>(mode.getHeroIdByRivalId(team.rival));
    return player.because(codes::kConditionMissing, "TeamBattle_Tip1",
                          Value::map({{"hero", world.strings().get(needed.name)}}));
  }
  team.makeRoom();
  const std::string slot = team.freeSlot();
  if (slot.empty()) return kTeamFull;
  std::vector<Value> fighters;
  for (const std::string& id : mode.getHerosForTeam())
    fighters.push_back(fighterRecord(world, *world.get<HeroList>().getHeroById(id), GameEnvType::kTeamBattle));
  // Each hero that the mode permits is offered, and choose() picks one that suits the team. The
  // player can change it later with selectHero().
  const Value* fighter = team.choose(fighters);
  if (!fighter) return player.because(codes::kConditionMissing, "TeamBattle_AllThere");
  Member member;
  member.rid = player.roleId();
  member.nickname = world.get<Player>().getNickName();
  // Setting `changed` also begins anew the wait before the next neighbour may come.
  member.joined = team.changed = now(_server);
  member.setFighter(*fighter);
  member.buffId = team.freeBuff(mode.getSortBuffs());
  team.players[slot] = std::move(member);
  store(team);
  return 0;
}

// Whether a player may join without an invitation. One member who ignores the player, or is
// ignored by them, is enough to close the team.
bool TeamBattles::isOpenTo(const PlayerData& player, const TeamRecord& team) const {
  return team.quick && std::ranges::none_of(team.players, [&](const auto& place) {
           return _server.get<Friends>().doesEitherIgnore(player, place.second.rid);
         });
}

int TeamBattles::create(PlayerData& player, std::string_view rivalId) {
  if (TeamBattle(player.world()).getRivalConfig(rivalId).isNull()) return codes::kBadRequest;
  removeYesterdaysTeams();
  // The number is stored before the player is added, so a refused attempt uses it up. After 41
  // comes "T42" in any case, and an id is not given out twice.
  const std::int64_t number = _server.secret("teambattle.last").integer() + 1;
  _server.secret("teambattle.last") = number;
  TeamRecord team;
  team.id = "T" + std::to_string(number);
  team.rival = rivalId;
  team.captain = player.roleId();
  team.made = now(_server);
  return addPlayer(player, std::move(team));
}

int TeamBattles::quickJoin(PlayerData& player, std::string_view rivalId) {
  if (TeamBattle(player.world()).getRivalConfig(rivalId).isNull()) return codes::kBadRequest;
  removeYesterdaysTeams();
  for (const std::string& id : _teams.ids()) {
    const TeamRecord& team = *_teams.find(id);
    if (team.rival != rivalId || !isOpenTo(player, team)) continue;
    // A full team, or one that has all the player's heroes, is no reason to stop: the next may
    // fit. Any other code ends the search, and so does 0, which means that the player is in.
    if (const int code = addPlayer(player, team); code != codes::kConditionMissing && code != kTeamFull) return code;
  }
  // If the player lacks what the rival demands, each team above was skipped for it, and create()
  // fails with the same reason.
  return create(player, rivalId);
}

int TeamBattles::join(PlayerData& player, std::string_view teamId) {
  removeYesterdaysTeams();
  const TeamRecord* team = _teams.find(teamId);
  // The team has parted, but its call is still in the chat.
  if (!team) return player.because(codes::kConditionMissing, "TeamBattle_Parted");
  // Those who invited the player to this very team. The ids are views of keys in `from`, which
  // therefore has to live as long as this list.
  std::vector<std::string_view> hosts;
  const Value from = std::as_const(player).secret(kInvitations)["from"];
  for (const auto& [rid, invitation] : from.members())
    if (invitation["team"].view() == teamId && !_server.get<Friends>().doesEitherIgnore(player, rid))
      hosts.push_back(rid);
  // An invitation holds whoever else is there: nobody keeps others out of a team by ignoring them.
  if (hosts.empty() && !isOpenTo(player, *team)) return kNotInvited;
  // The invitations are removed only after the player got in, so a refused attempt doesn't use
  // them up. Removing one also sets back the count of how often that host has asked today.
  if (const int code = addPlayer(player, *team)) return code;
  // These invitations are used up, so the same people can invite the player again.
  for (const std::string_view rid : hosts) player.secret(kInvitations).edit("from").erase(rid);
  return 0;
}

int TeamBattles::leave(PlayerData& player) {
  TeamRecord team = teamOf(player);
  const std::string slot = team.slotOf(player.roleId());
  if (slot.empty()) return codes::kBadRequest;
  // Whoever has won a fight stays, so nobody can take a win along and begin again in another team.
  if (team.players[slot].passStages > 0) return codes::kConditionMissing;
  takeOut(player);
  return 0;
}

// Removes the player from the team, whatever they have won there. The team must be loaded first,
// because teamOf() finds it by the copy that the next step removes.
void TeamBattles::takeOut(PlayerData& player) {
  TeamRecord team = teamOf(player);
  player.remove(kTeam);
  // Nothing is erased if the team has gone already. Then only the player's copy had to be removed.
  if (!team.players.erase(team.slotOf(player.roleId()))) return;
  std::string next;
  for (const auto& [place, member] : team.players)
    if (next.empty() && !member.isNeighbour) next = member.rid;
  // Neighbours don't keep a team alive: without a real member it is deleted. Otherwise the first
  // real member by slot becomes captain if the captain left.
  if (next.empty()) return _teams.erase(team.id);
  if (team.captain == player.roleId()) team.captain = next;
  team.changed = now(_server);
  store(team);
}

// Only the captain decides this. The switch closes the team to quick joins, to strangers with its
// id and to neighbours who would come on their own; people with an invitation can still join.
int TeamBattles::forbidQuickJoin(PlayerData& player, bool forbid) {
  TeamRecord team = teamOf(player);
  if (team.id.empty() || team.captain != player.roleId()) return codes::kBadRequest;
  team.quick = !forbid;
  store(team);
  return 0;
}

int TeamBattles::selectHero(PlayerData& player, std::string_view heroId) {
  TeamRecord team = teamOf(player);
  const std::string slot = team.slotOf(player.roleId());
  const Hero* hero = player.world().get<HeroList>().getHeroById(heroId);
  if (slot.empty() || !hero) return codes::kBadRequest;
  const TeamBattle mode(player.world());
  // After the last fight the hero is fixed. Before that, the record is made anew, so choosing the
  // same hero again lends it at its present strength.
  if (mode.isDone()) return codes::kAlreadyDone;
  if (mode.isOtherPlayerHero(heroId)) return kTaken;
  team.players[slot].setFighter(fighterRecord(player.world(), *hero, GameEnvType::kTeamBattle));
  store(team);
  return 0;
}

int TeamBattles::selectBuff(PlayerData& player, std::string_view buffId) {
  TeamRecord team = teamOf(player);
  const std::string slot = team.slotOf(player.roleId());
  const TeamBattle mode(player.world());
  const std::vector<std::string> buffs = mode.getSortBuffs();
  // The buff must be one that the mode offers this player, and no other member may have it.
  if (slot.empty() || std::ranges::find(buffs, buffId) == buffs.end()) return codes::kBadRequest;
  if (mode.isOtherPlayerBuff(buffId)) return kTaken;
  team.players[slot].buffId = buffId;
  store(team);
  return 0;
}

// Invites a real player or adds a neighbour at once. For a real player, the copy of the team
// serves only to see whether there would be room.
int TeamBattles::invite(PlayerData& player, std::string_view rid) {
  TeamRecord team = teamOf(player);
  if (team.id.empty() || rid == player.roleId()) return codes::kBadRequest;
  const bool isNeighbour = Neighbours::isNeighbour(rid);
  // The neighbour goes only when the player comes: for him the team is not stored here.
  if (!isNeighbour) team.makeRoom();
  if (team.freeSlot().empty()) return kTeamFull;
  // The player's invite list may be some minutes old, and the other player busy by now.
  if (!couldJoin(player, rid) || (isNeighbour && !addNeighbour(team, std::string(rid))))
    return player.because(codes::kConditionMissing, "TeamBattle_Busy");
  if (isNeighbour) return store(team), 0;
  // couldJoin() has found this player online, so the pointer is not null.
  PlayerData& person = *_server.player(rid);
  // A player gets one invitation at a time, and only a few a day from the same host.
  const Value asked = std::as_const(person).secret(kInvitations);
  const std::int64_t since = now(_server) - asked["last"].integer();
  const std::int64_t times = asked["from"][player.roleId()]["times"].integer();
  ConfigReader& config = _server.world().config();
  // If the clock was set back, `since` is negative and the pause is ignored; otherwise the player
  // couldn't be invited until the clock caught up.
  if ((since >= 0 && since < config.constant("TeamBattle_InviteSeconds").integer()) ||
      times >= config.constant("TeamBattle_InviteTimes").integer())
    return kAskedEnough;
  Value from = asked["from"].isMap() ? asked["from"] : Value::map();
  // Replaces an earlier invitation by the same host, so each host has one entry. The count in it
  // goes on until the player joins or a new day begins.
  from.set(player.roleId(), Value::map({{"team", team.id}, {"times", times + 1}}));
  person.secret(kInvitations) = Value::map({{"last", now(_server)}, {"from", from}});
  // Edits the record directly instead of calling store(): the copy here may lack the neighbour
  // whom makeRoom() took out. The time keeps neighbours from beginning their fights while the
  // guest may still come.
  _teams.edit(team.id).invited = now(_server);
  person.push(kPushInvite, Value::map({{"teamId", team.id},
                                       {"rivalId", team.rival},
                                       {"nickname", player.world().get<Player>().getNickName()},
                                       {"at", _server.world().serverMillis()}}));
  return 0;
}

// Tests whether somebody can be invited to the player's team. A real player must be online, have
// the function, be in no team and be able to face this rival; all of this is read from their own
// data, not from the host's.
bool TeamBattles::couldJoin(PlayerData& player, std::string_view rid) const {
  const TeamRecord team = teamOf(player);
  if (!team.slotOf(rid).empty() || _server.get<Friends>().doesEitherIgnore(player, rid)) return false;
  if (Neighbours::isNeighbour(rid)) return _server.get<Neighbours>().canUse(rid, kFunction);
  PlayerData* person = _server.player(rid);
  if (!person || !person->online()) return false;
  const TeamBattle mode(person->world());
  return SystemKeeper(person->world()).isUnlock(kFunction) && !mode.isHasJoinTeam() && mode.isOpenToPlayer(team.rival);
}

// --- the fights

Value TeamBattles::battle(PlayerData& player, const TeamBattle::Places& places) const {
  const TeamRecord team = teamOf(player);
  const std::string own = team.slotOf(player.roleId());
  if (own.empty()) return {};
  const Member& self = team.players.at(own);
  Team alone;
  // A team of just the own hero yields the player's data and the present record of that hero. The
  // wave is replaced further down by the whole formation.
  alone.setWaves({{{1, self.heroId}}});
  Value data = battlePlayerData(player.world(), alone, GameEnvType::kTeamBattle);
  Value formation = Value::list();
  std::vector<std::string> heroes;
  double combat = 0;
  for (const auto& [slot, cell] : places) {
    // Slots without a member are skipped, so the formation may have fewer than four fighters.
    const auto member = team.players.find(std::to_string(slot));
    if (member == team.players.end()) continue;
    // The player's own hero is as strong as now; those of other members stay as they were lent.
    Value fighter = member->first == own ? data["waves"].at(0)["formation"].at(0)["fighter"] : member->second.fighter;
    // The buff becomes a passive skill of its lender's fighter. `fighter` is a copy, so the skill
    // doesn't pile up in the team from fight to fight.
    if (const std::string& buff = member->second.buffId; !buff.empty())
      fighter.edit("skills").edit("passives").push(Value::map({{"id", buff}, {"level", 1}}));
    combat += fighter["combat"].number();
    heroes.push_back(member->second.heroId);
    formation.push(Value::map({{"pos", cell}, {"fighter", fighter}}));
  }
  data.set("waves", Value::list({Value::map({{"formation", formation}})}));
  data.set("combat", combat);
  // The player's hall skills count for heroes whom others lend, too.
  data.set("skills", hallSkills(player.world(), heroes));
  // The number of wins selects the rival's strength, which is a factor on the team's combat. After
  // one win the second entry counts and the level is 2; with a combat of 4000 and a factor of 0.9
  // the rival has 3600.
  const auto passed = static_cast<std::size_t>(self.passStages);
  const double strength = TeamBattle(player.world()).getRivalConfig(team.rival)["Strength"].at(passed).number();
  return Value::map(
      {{"playerData", data},
       {"stage",
        Value::map({{"stageId", team.rival}, {"level", self.passStages + 1}, {"combatPower", combat * strength}})}});
}

// Counts a win in the live team, but the heroes met are those in `known`, since members may have
// changed during the fight. The win is stored first, because countHeroesMet() asks whether the
// player is done.
void TeamBattles::won(PlayerData& player, const Value& known) {
  TeamRecord team = teamOf(player);
  const std::string slot = team.slotOf(player.roleId());
  if (slot.empty()) return;
  ++team.players[slot].passStages;
  store(team);
  countHeroesMet(player, readFields<TeamRecord>(known));
}

int TeamBattles::wonYesterday(PlayerData& player, const Value& known) {
  const auto team = readFields<TeamRecord>(known);
  countHeroesMet(player, team);
  const auto own = team.players.find(team.slotOf(player.roleId()));
  // `known` dates from before the fight, so this win is added: two wins in it make three.
  const int passed = (own == team.players.end() ? 0 : own->second.passStages) + 1;
  // Only the win that completes the fights earns the reward. The team's boxes can't be opened any
  // more, so it goes by mail; newDay() didn't send it, as one win was missing then.
  if (passed == TeamBattle(player.world()).getChallengeTimes())
    sendMail(player, "Mail_TeamBattle", {}, drawReward(team));
  return passed;
}

/// Counts the team's heroes for the player's collection, and lets its neighbours know the player.
void TeamBattles::countHeroesMet(PlayerData& player, const TeamRecord& team) {
  for (const auto& [place, other] : team.players) {
    if (!Neighbours::isNeighbour(other.rid)) continue;
    // Neighbours thank the player only when all fights are done, but each win counts as a meeting.
    if (TeamBattle(player.world()).isDone())
      _server.get<Neighbours>().addNews({.roleId = other.rid, .occasion = "ThanksFourHands"});
    _server.get<Meetings>().met(player, other.rid, "AskFourHands");
  }
  for (const TeamBattleCollect& collect : TeamBattle(player.world()).getCollects())
    if (team.has(&TeamBattleMember::heroId, collect.getHeroId()))
      player.add("player.tbInfo.collect." + collect.getId() + ".count", 1);
}

// Draws from the rewards that no box has given yet: of A, B, C and D, with B in an open box, one
// of A, C and D. The result is empty if none is left.
std::string TeamBattles::drawReward(const TeamRecord& team) {
  std::vector<std::string> left;
  for (const Value& reward : TeamBattle(_server.world()).getRivalConfig(team.rival)["TeamReward"].items())
    if (std::ranges::none_of(team.boxes, [&](const auto& box) { return box.second.reward == reward.view(); }))
      left.push_back(reward.text());
  if (left.empty()) return {};
  return oneOf(_server.world().random(), left);
}

std::string TeamBattles::openBox(PlayerData& player, int index) {
  TeamRecord team = teamOf(player);
  const std::string slot = team.slotOf(player.roleId()), box = std::to_string(index);
  // An empty reward refuses the request and leaves the team as it was. Whether the player has
  // earned a box is for the caller to check.
  if (slot.empty() || index < 1 || index > TeamBattle::kPlaces || team.boxes.contains(box)) return {};
  const Member& member = team.players[slot];
  const std::string reward = drawReward(team);
  // The box keeps the name and hero of whoever opened it, and its reward, which drawReward()
  // leaves out from now on.
  team.boxes[box] = {member.rid, member.nickname, member.heroId, reward};
  store(team);
  return reward;
}

// --- neighbours

bool TeamBattles::addNeighbour(TeamRecord& team, const std::string& rid) {
  // Lets the neighbour bring the hero that suits the team best. False means that the team is
  // unchanged; after true the caller has to store it.
  const auto& town = _server.get<Neighbours>();
  const std::string slot = team.freeSlot();
  const Value heroes = town.team(rid, TeamType::kTeamBattle, "BM_TeamBattle");
  std::vector<Value> fighters;
  for (const Value& entry : heroes["waves"].at(0)["formation"].items()) fighters.push_back(entry["fighter"]);
  const Value* fighter = team.choose(fighters);
  if (slot.empty() || !fighter) return false;
  addNeighbour(team, slot, rid, *fighter, team.freeBuff(TeamBattle(_server.world()).getSortBuffs()));
  return true;
}

void TeamBattles::addNeighbour(TeamRecord& team, const std::string& slot, const std::string& rid, const Value& fighter,
                               const std::string& buff) const {
  Member member;
  member.rid = rid;
  member.nickname = _server.get<Neighbours>().resident(rid).name;
  member.isNeighbour = true;
  // As with a real player, this restarts the wait, so free places fill one by one and not all at
  // once.
  member.joined = team.changed = now(_server);
  member.setFighter(fighter);
  member.buffId = buff;
  team.players[slot] = std::move(member);
}

/// Lets a neighbour join, if a place was free for a while.
bool TeamBattles::letNeighbourCome(PlayerData& player, TeamRecord& team) {
  const std::int64_t pause = _server.world().config().constant("TeamBattle_NeighbourSeconds").integer();
  // With a pause of 60 seconds and the last change at 100, a neighbour may come from 160 on. A
  // team closed to quick joins gets none this way.
  if (!team.quick || team.freeSlot().empty() || now(_server) - team.changed < pause) return false;
  constexpr int kAsked = 12;
  // The search applies this test itself, so neighbours who are in the team already or whom a real
  // member ignores don't use up the number asked for.
  const auto isWelcome = [&](const std::string& rid) {
    return std::ranges::none_of(team.players, [&](const auto& place) {
      const PlayerData* person = place.second.isNeighbour ? nullptr : _server.player(place.second.rid);
      return place.second.rid == rid || (person && _server.get<Friends>().ignores(*person, rid));
    });
  };
  // The first one with a hero that the team lacks joins, and no more than one comes per call.
  for (const std::string& rid :
       _server.get<Neighbours>().findOthers(player, kFunction, kAsked, Neighbours::Among::Neighbours, isWelcome))
    if (addNeighbour(team, rid)) return true;
  return false;
}

/// Neighbours who have fought make no room any more. So after an invitation those who haven't begun wait for a while,
/// because the invited player may have to end a fight first. Then they catch up at once.
bool TeamBattles::letNeighboursPlay(TeamRecord& team) {
  constexpr std::int64_t kTimeToCome = 300;
  // At least 1, because the time is divided by it below.
  const std::int64_t fight =
      std::max<std::int64_t>(_server.world().config().constant("TeamBattle_FightSeconds").integer(), 1);
  const int most = TeamBattle(_server.world()).getChallengeTimes();
  const bool mayComeStill = now(_server) < team.invited + kTimeToCome;
  bool news = false;
  for (auto& [slot, member] : team.players) {
    if (!member.isNeighbour || (mayComeStill && member.makesRoom())) continue;
    // Wins follow from the time since joining, not from the number of calls. With 60 seconds a
    // fight, a neighbour who came 150 seconds ago has won 2, and never more than `most`.
    const int passed = static_cast<int>(std::min<std::int64_t>((now(_server) - member.joined) / fight, most));
    // The number of wins never goes down, not even if the clock was set back.
    if (passed <= member.passStages) continue;
    member.passStages = passed;
    news = true;
  }
  return news;
}

/// Lets a neighbour open a box, one after the other, once all real players have opened theirs.
bool TeamBattles::letNeighbourOpenBox(TeamRecord& team) {
  const int most = TeamBattle(_server.world()).getChallengeTimes();
  const Member* next = nullptr;
  for (const auto& [slot, member] : team.players) {
    if (std::ranges::any_of(team.boxes, [&](const auto& box) { return box.second.rid == member.rid; })) continue;
    // One real player without a box makes all neighbours wait, even one already found in an
    // earlier slot. So real players have the first choice.
    if (!member.isNeighbour) return false;
    if (member.passStages >= most) next = &member;
  }
  if (next) openRandomBox(team, *next);
  return next;
}

/// Opens any box that is still closed.
void TeamBattles::openRandomBox(TeamRecord& team, const Member& member) {
  std::vector<std::string> closed;
  for (int index = 1; index <= TeamBattle::kPlaces; ++index)
    if (const std::string box = std::to_string(index); !team.boxes.contains(box)) closed.push_back(box);
  if (closed.empty()) return;
  // The draw counts from 1, hence the subtraction below: a draw of 1 takes the first closed box.
  const int place = _server.world().random().random(static_cast<int>(closed.size()));
  const std::string reward = drawReward(team);
  team.boxes[closed[static_cast<std::size_t>(place) - 1]] = {member.rid, member.nickname, member.heroId, reward};
}

void TeamBattles::letNeighboursAct(PlayerData& player) {
  // Most players are in no team, and this function runs each second for everybody.
  if (player.at(kTeam).isNull()) return;
  TeamRecord team = teamOf(player);
  // The player still has a copy, but the record is gone. newDay() pays what the copy shows as due
  // and removes it.
  if (team.id.empty()) {
    // If the clock was wrong, the team may have parted before the player's new day.
    if (TeamBattle(player.world()).isHasJoinTeam()) newDay(player);
    return;
  }
  // These are separate variables, not one condition, so that all three steps run in this order
  // even if the first has changed something. The team is stored once at the end, and only if
  // something is new.
  const bool came = letNeighbourCome(player, team), played = letNeighboursPlay(team),
             opened = letNeighbourOpenBox(team);
  if (came || played || opened) store(team);
}

void TeamBattles::newDay(PlayerData& player) {
  // Clears open invitations together with the counts that limit them per day.
  player.secret(kInvitations) = {};
  const TeamBattle mode(player.world());
  if (!mode.isHasJoinTeam()) return;
  // Whoever has done all fights but opened no box gets a reward by mail. It is drawn from the
  // player's copy, because the record may be deleted already. takeOut() below removes that copy,
  // so a second call doesn't pay again.
  if (mode.isDone() && !mode.hasOpenBox()) {
    sendMail(player, "Mail_TeamBattle", {}, drawReward(readFields<TeamRecord>(player.at(kTeam))));
  }
  removeYesterdaysTeams();
  // There is still a team when a debug operation begins the day anew.
  takeOut(player);
}

// --- debug operations

std::string TeamBattles::addMember(PlayerData& player, std::string_view heroId, int buff, int place) {
  // Puts a neighbour with a certain hero in a place, where another neighbour may give way but no
  // real player. Everything happens on a copy, so each message of failure leaves the team as it
  // was.
  TeamRecord team = teamOf(player);
  const std::string slot = std::to_string(place);
  if (team.id.empty()) return "You are in no team.";
  if (place < 1 || place > TeamBattle::kPlaces) return "A team has four places.";
  if (const auto there = team.players.find(slot); there != team.players.end()) {
    if (!there->second.isNeighbour) return "Somebody is there already.";
    // Removed before the search for the hero, so the new neighbour can bring the same hero as the
    // one who goes.
    team.players.erase(there);
  }
  if (team.has(&TeamBattleMember::heroId, heroId)) return "That hero is in the team already.";
  const std::vector<std::string> buffs = TeamBattle(player.world()).getSortBuffs();
  // Buffs count from 1. A number out of range, or a buff that is taken, falls back to the first
  // free one.
  const bool known = buff >= 1 && buff <= static_cast<int>(buffs.size());
  std::string gift = known ? buffs[static_cast<std::size_t>(buff) - 1] : std::string();
  if (gift.empty() || team.has(&TeamBattleMember::buffId, gift)) gift = team.freeBuff(buffs);

  const auto& town = _server.get<Neighbours>();
  constexpr int kEverybody = 100;
  for (const std::string& rid :
       town.findOthers(player, kFunction, Neighbours::kPerTown, Neighbours::Among::Neighbours)) {
    const Neighbour& one = *town.neighbour(rid);
    // This looks up the hero's combat first, so that a whole world is made only for a neighbour
    // who has the hero.
    if (!team.slotOf(rid).empty() || town.hero(one, one.level(floorFixed(town.age())), heroId).combat <= 0) continue;
    const auto world = town.worldOf(rid, kEverybody);
    const Hero* hero = world->get<HeroList>().getHeroById(heroId);
    if (!hero) continue;
    addNeighbour(team, slot, rid, fighterRecord(*world, *hero, GameEnvType::kTeamBattle), gift);
    store(team);
    return {};
  }
  return "No neighbour has that hero.";
}

std::string TeamBattles::removeMember(PlayerData& player, int place) {
  TeamRecord team = teamOf(player);
  const auto member = team.players.find(std::to_string(place));
  if (member == team.players.end()) return "Nobody is there.";
  // A real player leaves by takeOut(), which also removes their copy and names a new captain if
  // needed. Neighbours have no copy, so erasing the place is enough.
  if (PlayerData* person = member->second.isNeighbour ? nullptr : _server.player(member->second.rid)) {
    takeOut(*person);
    return {};
  }
  team.players.erase(member);
  team.changed = now(_server);
  store(team);
  return {};
}

// Forgets team and invitations without sending a reward, unlike newDay().
void TeamBattles::beginAnew(PlayerData& player) {
  player.secret(kInvitations) = {};
  takeOut(player);
}

void TeamBattles::endAllTeams() {
  for (const std::string& id : _teams.ids()) {
    // This must be a copy: beginAnew() takes members out, which changes or deletes the stored
    // record during the loop.
    const TeamRecord team = *_teams.find(id);
    for (const auto& [slot, member] : team.players)
      if (PlayerData* person = member.isNeighbour ? nullptr : _server.player(member.rid)) beginAnew(*person);
    // Also removes a team for which no real member's data was found, and which takeOut() therefore
    // didn't delete.
    _teams.erase(id);
  }
}

}  // namespace qel
