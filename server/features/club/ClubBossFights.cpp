/*
 * Runs the battles of players against their club's present boss: by hand with begin() and end(),
 * or by the team alone with quickFight(). A try is paid when a fight begins, and is given back if
 * others defeat the boss first on the same day. The server's secret lists the open fights, so that
 * a timer can find those left unfinished and play them with the stored team and seeds. Every
 * battle that counts goes through countBattle(), which may defeat the boss and bring the next one,
 * so code after it can't assume that club.boss is still the same.
 */
#include "server/features/club/ClubBossFights.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/battle/extensions/BossBattle.h"
#include "qel/gameplay/club/model/ClubBossRules.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/team/TeamBook.h"
#include "server/core/Goods.h"
#include "server/core/OpenFight.h"
#include "server/core/Timing.h"
#include "server/features/club/ClubBossHost.h"
#include "server/features/eventpoints/DailyCombo.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::club;
namespace codes = protocol::develop;

const std::string kTriesLeft = ClubBossHost::kInfo + ".challengeTimes.value";
// Fights that players have begun. Each also stores {club}: the id of the club for which it counts.
const OpenFight kFight("clubGiant");
// The server's secret with all open fights: {role id: server seconds when it began}.
constexpr const char* kOpenFights = "clubFights";
// The player's secret about the last fight that the server has ended: {battle: the fight's seed, left: 1 if it doesn't
// count, else 0}.
constexpr const char* kExpired = "club.expired";
// Seconds in which a player has to end a fight that he has begun.
constexpr std::int64_t kFightTime = 30 * 60;

void playAutomatically(BattleSimulator& battle, const std::string& rid) {
  battle.input({.player = rid, .op = BattleOp::kAuto, .on = true});
  battle.run();
}

}  // namespace

ClubBossFights::ClubBossFights(Server& server) : _server(server), _bosses(server.get<ClubBossHost>()) {
  resetBy(server, "ClubBoss_ChallengeTimes", kTriesLeft);
  every(server, "club.giants", 60, 0, [this](std::int64_t) { endAbandonedFights(); });
}

// --- tries

int ClubBossFights::storedTries(const PlayerData& player) const {
  // Nothing is stored until the first fight uses up a try, and until then the player has the full
  // daily number.
  const Value& left = player.at(kTriesLeft);
  return left.isNull() ? ClubBossRules(_server.world()).getDailyTimes() : left.asInt();
}

int ClubBossFights::triesOf(const PlayerData& player, const Club& club) const {
  // begin() has already taken the try of an open fight, so it is added again here. With 2 stored
  // tries and a fight that can go on, the player sees 3.
  return storedTries(player) + canGoOn(player, club);
}

void ClubBossFights::setTries(PlayerData& player, int tries) const { player.set(kTriesLeft, tries); }

int ClubBossFights::whyNot(PlayerData& player, const Club& club) const {
  const ClubBossRules rules(player.world());
  if (const int code = refuseLocked(player, "ClubStage_System")) return code;
  if (club.boss.point.empty()) return kClubLevelTooLow;
  if (!rules.isWaitOver(player.at("player.playerClub.lastJoinTime").integer(),
                        player.at("player.playerClub.joinedClubCount").asInt()))
    return player.because(codes::kConditionMissing, "Club_Boss_UI54");
  if (!rules.getWindow().open) return player.because(codes::kConditionMissing, "ClubBoss_Asleep");
  if (player.world().get<TeamBook>().activeTeam(TeamType::kClubBoss).getOccupiedMemberCount(1) == 0)
    return GS_CLUBBOSS_TEAM_ERROR;
  // Stored tries count here, not triesOf(), because an open fight can't pay for a new one.
  return storedTries(player) < 1 ? int(codes::kNoTimesLeft) : 0;
}

// --- a fight by hand

Value ClubBossFights::battleOf(const PlayerData& player, const Club& club) const {
  const Value team = _server.get<Neighbours>().team(player.roleId(), TeamType::kClubBoss);
  // The boss's health is written down as it is now, and countBattle() later measures the damage
  // from this number. The counterFactor grows with the team's combat: 1000 gives 0, and 1500 gives
  // 0.5.
  return Value::map({{"stageId", club.boss.point},
                     {"playerData", team},
                     {"bossHp", club.boss.hp},
                     {"bossHpMax", club.boss.hpMax},
                     {"counterFactor", team["combat"].number() / 1000 - 1}});
}

bool ClubBossFights::canGoOn(const PlayerData& player, const Club& club) const {
  const auto& time = _server.world().get<TimeUtil>();
  const Value& fight = kFight.opened(player);
  const std::int64_t begun = fight["begun"].integer();
  // The fight must still belong to this club and this boss. After exactly 1800 seconds it can
  // still go on. endAbandonedFights() tests time and day the other way round, so a fight that can
  // go on is not ended by the timer.
  return !fight.isNull() && fight["club"].view() == club.id && fight["stageId"].view() == club.boss.point &&
         time.now() - begun <= kFightTime && time.isSameDay(begun, time.now());
}

AnswerTo<protocol::BegunFight> ClubBossFights::begin(PlayerData& player, Club& club, const std::string& point) {
  // The player has closed the game during this fight, and now goes on with it.
  if (canGoOn(player, club)) {
    Value fight = kFight.opened(player);
    // These two are the server's own notes, and the player's answer goes without them.
    for (const char* kept : {"club", "begun"}) fight.erase(kept);
    return fight;
  }
  // An old fight that can't go on is settled before anything else is checked. It may defeat the
  // boss or give a try back, and the checks below have to see that.
  if (const Value old = kFight.leave(player); !old.isNull()) finishAbandoned(player, club, old);
  if (point != club.boss.point) return GS_ClubBossKilled;
  if (const int code = whyNot(player, club)) return code;
  // The try is paid now and not at the end, so closing the game doesn't save it.
  player.set(kTriesLeft, storedTries(player) - 1);
  // endAbandonedFights() finds the fight by this entry.
  _server.secret(kOpenFights).set(player.roleId(), _server.world().get<TimeUtil>().now());
  Value battle = battleOf(player, club);
  battle.set("comboArt", beginDailyCombo(player));
  return kFight.begin(player, battle, Value::map({{"club", club.id}}));
}

AnswerTo<ClubBossFight> ClubBossFights::end(PlayerData& player, const protocol::FightReport& report) {
  // The server has already ended this fight, and the report comes too late. The player only learns
  // whether the fight counted (0) or not (1), and no damage is taken off twice.
  if (report.battle != 0 && std::as_const(player).secret(kExpired)["battle"].integer() == report.battle)
    return ClubBossFight{.battleExpired = std::as_const(player).secret(kExpired)["left"].asInt()};
  const auto rules = [&](const Value& fight) {
    return OpenFight::Rules{clubBossBattle(player.world(), fight, fight["playerData"])};
  };
  return kFight.finish(player, report, rules, [&](const OpenFight::Fought& fought) -> AnswerTo<ClubBossFight> {
    _server.secret(kOpenFights).erase(player.roleId());
    endDailyCombo(player, fought.battle.records());
    auto club = _server.get<Clubs>().of(player);
    // Damage counts only for the club in which the fight began. Someone who has left it since gets
    // neither rewards nor his try back.
    if (!club || club->id != fought.fight["club"].view()) return ClubBossFight{.battleExpired = 1};
    // Neighbours may have defeated the boss during the fight, so their damage is taken off before
    // the boss is compared.
    _bosses.bringUpToDate(*club);
    if (isBossGone(player, *club, fought.fight)) return ClubBossFight{.killedByOther = true};
    return countBattle(player, *club, fought.battle, fought.fight);
  });
}

ClubBossFight ClubBossFights::countBattle(PlayerData& player, Club& club, BattleSimulator& battle, const Value& fight) {
  double damage = 0;
  // Each unit with the boss's tag adds the health that it has lost since the start: with 1000 at
  // the beginning and 700 left, that is 300.
  for (const auto& [id, unit] : battle.summary(true).units)
    if (std::ranges::find(unit.tags, kClubBossTag) != unit.tags.end())
      damage += std::max(fight["bossHp"].number() - unit.hp, 0.0);
  // Others may have hit the boss since the fight began. If 300 was dealt but only 200 is left, 200
  // comes off, while the player is still told 300. Both numbers are copied before hit(), because a
  // defeat can put the health of the next boss into club.boss.
  const double dealt = std::min(damage, club.boss.hp), hpMax = club.boss.hpMax;
  const bool last = dealt >= club.boss.hp;
  ++club.boss.cameToday[player.roleId()];
  ++club.week[ClubDeed::kFight][player.roleId()];
  _bosses.hit(club, player.roleId(), dealt);
  _server.get<Clubs>().keep(club);
  // From now on the player's team may fight this boss by itself.
  player.set(ClubBossHost::kInfo + ".fought." + fight["stageId"].text(), true);
  const Value& rewards = player.world().config().constant("ClubBoss_Rewards");
  // After the last blow club.boss may already be the next boss, so the percentage is given as 0
  // and not read from it.
  return {.damage = floorFixed(damage),
          .damagePct = std::round(dealt / hpMax * kFullBossHealth),
          .hpPct = last ? 0 : club.boss.hpPct(),
          .last = last,
          .rewards = give(player, rewards["fight"].view())};
}

bool ClubBossFights::isBossGone(PlayerData& player, const Club& club, const Value& fight) const {
  if (club.boss.point == fight["stageId"].view()) return false;
  // Tries are counted per day, so a fight begun on an earlier day gives none back.
  if (begunToday(player, fight)) player.set(kTriesLeft, storedTries(player) + 1);
  return true;
}

// --- the team alone

AnswerTo<ClubBossFight> ClubBossFights::quickFight(PlayerData& player, Club& club, const std::string& point) {
  if (!player.at(ClubBossHost::kInfo + ".fought." + point).present()) return codes::kConditionMissing;
  // The player sees an interrupted fight as one that he has left, so it is given back and fought anew.
  if (canGoOn(player, club)) {
    kFight.leave(player);
    _server.secret(kOpenFights).erase(player.roleId());
    player.set(kTriesLeft, storedTries(player) + 1);
  }
  double damage = 0, pct = 0;
  Value rewards = Value::list();
  ClubBossFight all;
  int fights = 0;
  // The loop stops as soon as the boss falls, because club.boss.point then changes. With 3 tries
  // and a defeat in the second fight, one try remains for the next boss.
  while (club.boss.point == point && storedTries(player) > 0) {
    if (const int code = whyNot(player, club)) return code;
    player.set(kTriesLeft, storedTries(player) - 1);
    // Made anew for each fight, so that it starts with the health that the fight before has left.
    const Value fight = battleOf(player, club);
    const int logic = player.world().random().random(1, 1 << 30), data = player.world().random().random(1, 1 << 30);
    BattleSimulator battle(clubBossBattle(player.world(), fight, fight["playerData"]), {logic, data});
    playAutomatically(battle, player.roleId());
    // Holds only the latest fight. Its hpPct and last are right for the whole answer, while damage
    // and rewards are summed up beside it and put in after the loop.
    all = countBattle(player, club, battle, fight);
    damage += *all.damage;
    pct += *all.damagePct;
    ++fights;
    append(rewards, all.rewards->value);
  }
  if (!fights) return club.boss.point == point ? int(codes::kNoTimesLeft) : GS_ClubBossKilled;
  all.damage = damage;
  all.damagePct = pct;
  all.rewards = rewards;
  all.fights = fights;
  return all;
}

void ClubBossFights::endAbandonedFights() {
  const auto& time = _server.world().get<TimeUtil>();
  const std::int64_t now = time.now();
  // The loop goes over a value of its own, because endAbandoned() erases entries from the secret.
  const Value open = std::as_const(_server).secret(kOpenFights);
  for (const auto& [rid, since] : open.members())
    if (now - since.integer() > kFightTime || !time.isSameDay(since.integer(), now))
      // When the battle fails, the fight ends without a result, and the other fights are not harmed.
      if (!_server.attempt([&] { endAbandoned(rid, true); })) _server.attempt([&] { endAbandoned(rid, false); });
}

void ClubBossFights::endAbandoned(std::string_view rid, bool goesOn) {
  _server.secret(kOpenFights).erase(rid);
  PlayerData* player = _server.player(rid);
  // The entry can outlive its fight: begin() may have settled the old fight and then refused a new
  // one. Then only the entry is erased.
  if (!player || kFight.opened(*player).isNull()) return;
  const Value fight = kFight.leave(*player);
  auto club = _server.get<Clubs>().of(*player);
  const bool counts = goesOn && club && finishAbandoned(*player, *club, fight);
  // end() recognizes a late report by this seed.
  player->secret(kExpired) = Value::map({{"battle", fight["logicSeed"]}, {"left", counts ? 0 : 1}});
}

// True also when the boss is already gone, since the fight is then settled without a battle.
bool ClubBossFights::finishAbandoned(PlayerData& player, Club& club, const Value& fight) {
  if (club.id != fight["club"].view()) return false;
  _bosses.bringUpToDate(club);
  if (isBossGone(player, club, fight)) return true;
  // The battle starts from the stored team, boss health and seeds, but the team plays it by itself
  // from the beginning.
  BattleSimulator battle(clubBossBattle(player.world(), fight, fight["playerData"]),
                         {fight["logicSeed"].integer(), fight["dataSeed"].integer()});
  playAutomatically(battle, player.roleId());
  countBattle(player, club, battle, fight);
  return true;
}

}  // namespace qel
