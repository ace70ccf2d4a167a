#include "server/features/teambattle/TeamBattles.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "protocol/teambattle.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/Team.h"
#include "server/core/Mail.h"
#include "server/core/Server.h"
#include "server/features/friends/Friends.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

namespace codes = protocol::develop;
using namespace protocol::teambattle;

namespace {

constexpr const char* kTeam = "player.tbInfo.team";
constexpr const char* kFunction = "TeamBattle_System";
constexpr const char* kInvitations = "teambattle.invitations";  // {last: when, from: {role id: {team, times today}}}

std::int64_t now(Server& server) { return server.world().serverMillis() / 1000; }

/// Whether one of a map's entries says so.
bool anySays(const Value& entries, const char* field, std::string_view what) {
  for (const auto& [key, entry] : entries.members())
    if (entry[field].view() == what) return true;
  return false;
}
bool has(const Value& team, const char* field, std::string_view what) { return anySays(team["players"], field, what); }

/// The first role that nobody plays yet; "" when all are there.
std::string wantedTrait(const Value& team) {
  for (const std::string_view type : {HeroType::kTank, HeroType::kDPS, HeroType::kGank})
    if (!has(team, "trait", type)) return std::string(type);
  return {};
}

/// Of fighters, the one whom the team needs most.
const Value* choose(const Value& team, const std::vector<const Value*>& fighters) {
  const std::string trait = wantedTrait(team);
  const Value* best = nullptr;
  const auto rank = [&](const Value& fighter) {
    return std::pair(fighter["trait"].view() == trait, fighter["combat"].number());
  };
  for (const Value* fighter : fighters)
    if (!has(team, "heroId", (*fighter)["id"].view()) && (!best || rank(*fighter) > rank(*best))) best = fighter;
  return best;
}

void lend(Value& member, const Value& fighter) {
  member.set("heroId", fighter["id"]);
  for (const char* field : {"level", "star", "quality", "combat", "trait"}) member.set(field, fighter[field]);
  member.set("fighter", fighter);
}

}  // namespace

// --- keeping

Value& TeamBattles::teams() {
  Value& all = _server.secret("teambattle.teams");
  if (!all.isMap()) all = Value::map();
  return all;
}

Value TeamBattles::teamOf(const PlayerData& player) const {
  const std::string id = player.at(kTeam)["id"].text();
  const Server& server = _server;
  return id.empty() ? Value() : server.secret("teambattle.teams")[id];
}

void TeamBattles::store(const Value& team) {
  teams().set(team["id"].view(), team);
  Value shown = team;
  for (const auto& [slot, member] : team["players"].members()) {
    Value open = member;
    open.erase("fighter");
    shown.edit("players").set(slot, open);
  }
  for (const auto& [slot, member] : team["players"].members())
    if (!member["paper"].boolean())
      if (PlayerData* person = _server.player(member["rid"].view())) person->set(kTeam, shown);
}

std::string TeamBattles::slotOf(const Value& team, std::string_view rid) {
  for (const auto& [slot, member] : team["players"].members())
    if (member["rid"].view() == rid) return std::string(slot);
  return {};
}

std::string TeamBattles::freeSlot(const Value& team) {
  for (int slot = 1; slot <= TeamBattle::kPlaces; ++slot)
    if (team["players"][std::to_string(slot)].isNull()) return std::to_string(slot);
  return {};
}

/// Whoever was in a team has a copy, from which his new day takes what he is owed.
void TeamBattles::forgetYesterday() {
  const auto& time = _server.world().get<TimeUtil>();
  const Value all = teams();
  for (const auto& [id, team] : all.members())
    if (!time.isSameDay(team["made"].integer(), time.now())) teams().erase(id);
}

// --- coming and going

int TeamBattles::seat(PlayerData& player, Value team) {
  World& world = player.world();
  const TeamBattle mode(world);
  if (mode.isHasJoinTeam()) return codes::kAlreadyDone;
  if (!mode.isOpenToPlayer(team["rival"].view())) return codes::kConditionMissing;
  const std::string slot = freeSlot(team);
  if (slot.empty()) return kTeamFull;
  std::vector<Value> records;
  for (const std::string& id : mode.getHerosForTeam())
    records.push_back(fighterRecord(world, *world.get<HeroList>().getHeroById(id), GameEnvType::kTeamBattle));
  std::vector<const Value*> fighters;
  for (const Value& record : records) fighters.push_back(&record);
  const Value* fighter = choose(team, fighters);
  if (!fighter) return codes::kConditionMissing;  // all that he has are there already
  Value member = Value::map({{"rid", player.roleId()},
                             {"nickname", world.get<Player>().getNickName()},
                             {"passStages", 0},
                             {"joined", now(_server)}});
  lend(member, *fighter);
  for (const std::string& buff : mode.getSortBuffs())
    if (!member.has("buffId") && !has(team, "buffId", buff)) member.set("buffId", buff);
  team.edit("players").set(slot, member);
  team.set("changed", now(_server));
  store(team);
  return 0;
}

int TeamBattles::create(PlayerData& player, std::string_view rivalId) {
  if (TeamBattle(player.world()).getRivalConfig(rivalId).isNull()) return codes::kBadRequest;
  forgetYesterday();
  const std::int64_t number = _server.secret("teambattle.last").integer() + 1;
  _server.secret("teambattle.last") = number;
  return seat(player, Value::map({{"id", "T" + std::to_string(number)},
                                  {"rival", rivalId},
                                  {"captain", player.roleId()},
                                  {"quick", true},
                                  {"made", now(_server)},
                                  {"players", Value::map()},
                                  {"boxes", Value::map()}}));
}

int TeamBattles::quickJoin(PlayerData& player, std::string_view rivalId) {
  if (TeamBattle(player.world()).getRivalConfig(rivalId).isNull()) return codes::kBadRequest;
  forgetYesterday();
  const Value all = teams();
  for (const auto& [id, team] : all.members())
    if (team["rival"].view() == rivalId && team["quick"].boolean() && !freeSlot(team).empty())
      if (const int code = seat(player, team); code != codes::kConditionMissing) return code;
  return create(player, rivalId);
}

int TeamBattles::join(PlayerData& player, std::string_view teamId) {
  forgetYesterday();
  const Value team = teams()[teamId];
  if (team.isNull()) return codes::kBadRequest;
  const Value from = std::as_const(player).secret(kInvitations)["from"];
  if (!team["quick"].boolean() && !anySays(from, "team", teamId)) return kNotInvited;
  if (const int code = seat(player, team)) return code;
  // Who was welcome may ask again.
  for (const auto& [rid, invitation] : from.members())
    if (invitation["team"].view() == teamId) player.secret(kInvitations).edit("from").erase(rid);
  return 0;
}

int TeamBattles::leave(PlayerData& player) {
  Value team = teamOf(player);
  const std::string slot = slotOf(team, player.roleId());
  if (slot.empty()) return codes::kBadRequest;
  if (team["players"][slot]["passStages"].integer() > 0) return codes::kConditionMissing;
  team.edit("players").erase(slot);
  player.remove(kTeam);
  std::string heir;
  for (const auto& [place, member] : team["players"].members())
    if (heir.empty() && !member["paper"].boolean()) heir = member["rid"].text();
  if (heir.empty()) return teams().erase(team["id"].view()), 0;
  if (team["captain"].view() == player.roleId()) team.set("captain", heir);
  team.set("changed", now(_server));
  store(team);
  return 0;
}

int TeamBattles::forbidQuickJoin(PlayerData& player, bool forbid) {
  Value team = teamOf(player);
  if (team.isNull() || team["captain"].view() != player.roleId()) return codes::kBadRequest;
  team.set("quick", !forbid);
  store(team);
  return 0;
}

int TeamBattles::selectHero(PlayerData& player, std::string_view heroId) {
  Value team = teamOf(player);
  const std::string slot = slotOf(team, player.roleId());
  const Hero* hero = player.world().get<HeroList>().getHeroById(heroId);
  if (slot.empty() || !hero) return codes::kBadRequest;
  const TeamBattle mode(player.world());
  if (mode.isDone()) return codes::kAlreadyDone;
  if (mode.isOtherPlayerHero(heroId)) return kTaken;
  lend(team.edit("players").edit(slot), fighterRecord(player.world(), *hero, GameEnvType::kTeamBattle));
  store(team);
  return 0;
}

int TeamBattles::selectBuff(PlayerData& player, std::string_view buffId) {
  Value team = teamOf(player);
  const std::string slot = slotOf(team, player.roleId());
  const TeamBattle mode(player.world());
  const std::vector<std::string> buffs = mode.getSortBuffs();
  if (slot.empty() || std::find(buffs.begin(), buffs.end(), buffId) == buffs.end()) return codes::kBadRequest;
  if (mode.isOtherPlayerBuff(buffId)) return kTaken;
  team.edit("players").edit(slot).set("buffId", buffId);
  store(team);
  return 0;
}

int TeamBattles::invite(PlayerData& player, std::string_view rid) {
  Value team = teamOf(player);
  if (team.isNull() || rid == player.roleId()) return codes::kBadRequest;
  if (freeSlot(team).empty()) return kTeamFull;
  if (!couldJoin(player, rid)) return codes::kConditionMissing;
  if (Neighbours::isNeighbour(rid)) {
    if (!seatNeighbour(team, std::string(rid))) return codes::kConditionMissing;
    store(team);
    return 0;
  }
  PlayerData& person = *_server.player(rid);
  // One question at a time, and nobody asks the same person all day.
  const Value asked = std::as_const(person).secret(kInvitations);
  const std::int64_t since = now(_server) - asked["last"].integer();
  const std::int64_t times = asked["from"][player.roleId()]["times"].integer();
  ConfigReader& config = _server.world().config();
  if ((since >= 0 && since < config.constant("TeamBattle_InviteSeconds").integer()) ||
      times >= config.constant("TeamBattle_InviteTimes").integer())
    return kAskedEnough;
  Value from = asked["from"].isMap() ? asked["from"] : Value::map();
  from.set(player.roleId(), Value::map({{"team", team["id"]}, {"times", times + 1}}));
  person.secret(kInvitations) = Value::map({{"last", now(_server)}, {"from", from}});
  person.push(kPushInvite, Value::map({{"teamId", team["id"]},
                                       {"rivalId", team["rival"]},
                                       {"nickname", player.world().get<Player>().getNickName()}}));
  return 0;
}

bool TeamBattles::couldJoin(PlayerData& player, std::string_view rid) const {
  const Value team = teamOf(player);
  if (!_server.get<Neighbours>().canUse(rid, kFunction) || !slotOf(team, rid).empty()) return false;
  if (Neighbours::isNeighbour(rid)) return true;
  PlayerData* person = _server.player(rid);
  if (!person || !person->online() || _server.get<Friends>().ignores(*person, player.roleId())) return false;
  const TeamBattle mode(person->world());
  return !mode.isHasJoinTeam() && mode.isOpenToPlayer(team["rival"].view());
}

// --- the fights

Value TeamBattles::battle(PlayerData& player, const TeamBattle::Places& places) const {
  const Value team = teamOf(player);
  const std::string own = slotOf(team, player.roleId());
  if (own.empty()) return {};
  Team alone;
  alone.setWaves({{{1, team["players"][own]["heroId"].text()}}});
  Value data = battlePlayerData(player.world(), alone, GameEnvType::kTeamBattle);
  Value formation = Value::list();
  double combat = 0;
  for (const auto& [slot, cell] : places) {
    const Value& member = team["players"][std::to_string(slot)];
    if (member.isNull()) continue;
    // One's own hero is as strong as it is now; others stay as they were lent.
    Value fighter = std::to_string(slot) == own ? data["waves"].at(0)["formation"].at(0)["fighter"] : member["fighter"];
    if (const std::string buff = member["buffId"].text(); !buff.empty())
      fighter.edit("skills").edit("passives").push(Value::map({{"id", buff}, {"level", 1}}));
    combat += fighter["combat"].number();
    formation.push(Value::map({{"pos", cell}, {"fighter", fighter}}));
  }
  data.set("waves", Value::list({Value::map({{"formation", formation}})}));
  data.set("combat", combat);
  const auto passed = static_cast<std::size_t>(team["players"][own]["passStages"].integer());
  const double strength =
      TeamBattle(player.world()).getRivalConfig(team["rival"].view())["Strength"].at(passed).number();
  return Value::map({{"playerData", data},
                     {"stage", Value::map({{"stageId", team["rival"]},
                                           {"level", static_cast<std::int64_t>(passed) + 1},
                                           {"combatPower", combat * strength}})}});
}

void TeamBattles::won(PlayerData& player) {
  Value team = teamOf(player);
  const std::string slot = slotOf(team, player.roleId());
  if (slot.empty()) return;
  Value& member = team.edit("players").edit(slot);
  member.set("passStages", member["passStages"].integer() + 1);
  store(team);
  countCompany(player, team);
}

int TeamBattles::wonYesterday(PlayerData& player, const Value& team) {
  countCompany(player, team);
  const auto passed = static_cast<int>(team["players"][slotOf(team, player.roleId())]["passStages"].integer()) + 1;
  if (passed == TeamBattle(player.world()).getChallengeTimes())
    sendMail(player, "Mail_TeamBattle", {}, drawReward(team));
  return passed;
}

/// Whoever fights beside a hero gets to know him.
void TeamBattles::countCompany(PlayerData& player, const Value& team) {
  for (const TeamBattleCollect& collect : TeamBattle(player.world()).getCollects())
    if (has(team, "heroId", collect.getHeroId())) player.add("player.tbInfo.collect." + collect.getId() + ".count", 1);
}

std::string TeamBattles::drawReward(const Value& team) {
  std::vector<std::string> left;
  for (const Value& reward : TeamBattle(_server.world()).getRivalConfig(team["rival"].view())["TeamReward"].items())
    if (!anySays(team["boxes"], "reward", reward.view())) left.push_back(reward.text());
  if (left.empty()) return {};
  return left[static_cast<std::size_t>(_server.world().random().random(static_cast<int>(left.size()))) - 1];
}

std::string TeamBattles::openBox(PlayerData& player, int index) {
  Value team = teamOf(player);
  const std::string slot = slotOf(team, player.roleId()), box = std::to_string(index);
  if (slot.empty() || index < 1 || index > TeamBattle::kPlaces || !team["boxes"][box].isNull()) return {};
  const std::string reward = drawReward(team);
  const Value& member = team["players"][slot];
  const Value opened = Value::map(
      {{"rid", player.roleId()}, {"nickname", member["nickname"]}, {"heroId", member["heroId"]}, {"reward", reward}});
  team.edit("boxes").set(box, opened);
  store(team);
  return reward;
}

// --- neighbours

bool TeamBattles::seatNeighbour(Value& team, const std::string& rid) {
  const auto& town = _server.get<Neighbours>();
  const std::string slot = freeSlot(team);
  const Value cast = town.team(rid, TeamType::kTeamBattle, "BM_TeamBattle");
  std::vector<const Value*> fighters;
  for (const Value& entry : cast["waves"].at(0)["formation"].items()) fighters.push_back(&entry["fighter"]);
  const Value* fighter = choose(team, fighters);
  if (slot.empty() || !fighter) return false;
  Value member = Value::map({{"rid", rid}, {"nickname", town.resident(rid).name}, {"passStages", 0}, {"paper", true}});
  member.set("joined", now(_server));
  lend(member, *fighter);
  for (const std::string& buff : TeamBattle(_server.world()).getSortBuffs())
    if (!member.has("buffId") && !has(team, "buffId", buff)) member.set("buffId", buff);
  team.edit("players").set(slot, member);
  team.set("changed", now(_server));
  return true;
}

/// One at a time, into a place that people have left free for a while.
bool TeamBattles::letNeighbourCome(PlayerData& player, Value& team) {
  const std::int64_t pause = _server.world().config().constant("TeamBattle_NeighbourSeconds").integer();
  if (!team["quick"].boolean() || freeSlot(team).empty() || now(_server) - team["changed"].integer() < pause)
    return false;
  constexpr int kAsked = 12;
  for (const std::string& rid :
       _server.get<Neighbours>().company(player, kFunction, kAsked, Neighbours::Among::Neighbours))
    if (slotOf(team, rid).empty() && seatNeighbour(team, rid)) return true;
  return false;
}

bool TeamBattles::letNeighboursPlay(Value& team) {
  const std::int64_t fight =
      std::max<std::int64_t>(_server.world().config().constant("TeamBattle_FightSeconds").integer(), 1);
  const int most = TeamBattle(_server.world()).getChallengeTimes();
  bool news = false;
  const Value players = team["players"];
  for (const auto& [slot, member] : players.members()) {
    if (!member["paper"].boolean()) continue;
    const std::int64_t passed = std::min<std::int64_t>((now(_server) - member["joined"].integer()) / fight, most);
    if (passed <= member["passStages"].integer()) continue;
    team.edit("players").edit(slot).set("passStages", passed);
    news = true;
    if (passed == most) takeBox(team, member);
  }
  return news;
}

/// Any that is still closed.
void TeamBattles::takeBox(Value& team, const Value& member) {
  std::vector<std::string> closed;
  for (int index = 1; index <= TeamBattle::kPlaces; ++index)
    if (const std::string box = std::to_string(index); team["boxes"][box].isNull()) closed.push_back(box);
  if (closed.empty()) return;
  const int place = _server.world().random().random(static_cast<int>(closed.size()));
  const Value opened = Value::map({{"rid", member["rid"]},
                                   {"nickname", member["nickname"]},
                                   {"heroId", member["heroId"]},
                                   {"reward", drawReward(team)}});
  team.edit("boxes").set(closed[static_cast<std::size_t>(place) - 1], opened);
}

void TeamBattles::settle(PlayerData& player) {
  Value team = teamOf(player);
  if (team.isNull()) return;
  const bool came = letNeighbourCome(player, team), played = letNeighboursPlay(team);
  if (came || played) store(team);
}

void TeamBattles::newDay(PlayerData& player) {
  player.secret(kInvitations) = {};
  const TeamBattle mode(player.world());
  if (!mode.isHasJoinTeam()) return;
  if (mode.isDone() && !mode.hasOpenBox()) {
    const Value team = player.at(kTeam);
    sendMail(player, "Mail_TeamBattle", {}, drawReward(team));
  }
  player.remove(kTeam);
  forgetYesterday();
}

}  // namespace qel
