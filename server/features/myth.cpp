/*
 * Answers the requests of the myth mode, from setting out on a run to ending it, and keeps its
 * perks, debug operations and rankings. A handler builds a MythMode from the player's data, checks
 * the request, and then changes the run held in it. One run can be open at a time: beginRun
 * refuses a second one, while acting, buying dust and ending need an open one. Between runs, the
 * strength with which a run would begin is stored for each map, and it is worked out again after a
 * run ends or a perk is learnt.
 */
#include "protocol/myth.h"

#include <algorithm>
#include <cmath>

#include "common/Number.h"
#include "common/Steps.h"
#include "config/ConfigReader.h"
#include "legs/ResetRow.h"
#include "protocol/develop.h"
#include "protocol/rank.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/myth/model/MythGrow.h"
#include "qel/gameplay/myth/model/MythMapRow.h"
#include "server/core/Goods.h"
#include "server/core/Timing.h"
#include "server/core/Unlocked.h"
#include "server/features/debug/DebugOperations.h"
#include "server/features/myth/LikelyRun.h"
#include "server/features/myth/MothWeek.h"
#include "server/features/myth/MythAchievements.h"
#include "server/features/myth/MythMode.h"
#include "server/features/rank/Ranks.h"
#include "server/neighbours/Neighbours.h"
#include "server/neighbours/SmallTalk.h"

namespace qel {
namespace {

using namespace protocol::myth;
namespace codes = protocol::develop;

constexpr const char* kFunction = "Myth_System";
// The row that says how many runs a day are allowed and by which the counter is reset.
constexpr const char* kTries = "Myth_Times";

std::int64_t triesADay(PlayerData& player) { return player.world().config().row<ResetRow>(kTries).resetValue(); }

/// The answer to a request that changed the run, but not its floor.
Changes changed(MythMode& mode) {
  Value changes = Value::map();
  mode.addChanges(changes);
  return {changes};
}

/// Chooses the fighters and the team for a run that begins at a point.
void formTeam(MythMode& mode, std::string_view point) {
  // The point must be set first, because the starting fighters, the map and its chief are all
  // looked up through the run. The team comes last, when the fighters have been added and the
  // chief is marked.
  mode.run.pointId = point;
  const double rage = mode.fighters().perk("rage");
  for (const std::string& id : mode.fighters().startingFighters()) mode.add(id, rage);
  mode.run.fighters[mode.fighters().map().chief.at(0)].chief = true;
  mode.run.team = mode.fighters().bestTeam();
}

/// Stores the combat with which a run on each map would begin, because screens show it before the run, too.
void storeStrength(PlayerData& player) {
  // During a run the stored values stay as they are. Callers that end a run must therefore end it
  // before they call this.
  if (MythMode(player).run.open()) return;
  for (const MythMapRow& map : player.world().config().rows<MythMapRow>()) {
    // A trial run for each map, from its first point. It is never stored, so no run begins by it.
    MythMode trial(player);
    formTeam(trial, map.points.at(0));
    player.set(mythPath("strength." + map.id), trial.fighters().teamCombat());
  }
}

Value enter(PlayerData& player, const Nothing&) {
  // Brings the strengths up to date first, so that the screen shows what the player's heroes are
  // worth now.
  storeStrength(player);
  MythMode mode(player);
  GridPlay play(player, MythMode::kName, mode);
  return mode.state(play);
}

/// Gives the rewards of the floors before the run's first one, which count as swept. `finds` gets the achievements that
/// were completed by that.
Value giveSkippedRewards(PlayerData& player, MythMode& mode, Value& finds) {
  const MythFighters fighters = mode.fighters();
  const auto first = fighters.point()["First"].asInt(1);
  // A point that begins at floor 1, or names no first floor, skips nothing.
  if (first <= 1) return Value::list();
  // If the point begins at floor 21, this is the row of floor 20. No other skipped floor is read,
  // so its schedule and its sweep rewards must stand for all floors up to there.
  const auto last = fighters.floorRow(first - 1);
  for (const Value& find : MythAchievements(player).countPassed(fighters.map().id, last["DPTaskSchedule"]))
    finds.push(find["id"]);
  Value rewards = Value::list();
  for (const char* part : {"SweepReward", "SweepGrowPoint"})
    append(rewards, mode.giveExactly(rewardContent(player.world(), last.record()[part].view())));
  return rewards;
}

// The checks come first and the try is paid after the last of them, so a refused request costs
// nothing. Then the run is formed, the skipped floors are rewarded, the first floor is made and
// the run is stored.
AnswerTo<Value> beginRun(PlayerData& player, const RunStart& asked) {
  ConfigReader& config = player.world().config();
  const auto point = config.row<"MythPoint">(asked.pointId);
  if (!point.isMap()) return codes::kBadRequest;
  MythMode mode(player);
  if (mode.run.open()) return codes::kAlreadyDone;
  const MythMapRow& map = config.row<MythMapRow>(point["Map"].view());
  if (!SystemKeeper(player.world()).isConditionReached(map.unlockCondition)) return codes::kLocked;
  for (const Value& before : point["Condition"].items()) {
    // A point before this one counts as done when the player's number for it reaches the number of
    // its rooms: with 20 rooms, 19 keeps this point locked.
    const auto last = static_cast<std::int64_t>(config.row<"MythPoint">(before.view())["Room"].size());
    if (player.at(mythPath("points." + before.text())).integer() < last) return codes::kLocked;
  }
  const std::string times = mythPath("times");
  // A missing counter means that no try was used. With 3 tries a day, the first run finds 3 and
  // stores 2.
  const std::int64_t left = player.at(times).isNull() ? triesADay(player) : player.at(times).integer();
  if (left <= 0) return codes::kNoTimesLeft;
  player.set(times, left - 1);

  // Must come before giveSkippedRewards, which already counts the skipped floors for this map's
  // achievements.
  MythAchievements(player).begin(map.id);
  formTeam(mode, asked.pointId);
  mode.run.floor = point["First"].asInt(1);
  // Perks can put items into the bag at the start. The amount is cut to a whole number, and an
  // amount of 0 makes no entry.
  for (const auto& [item, perk] : {std::pair{"MI_Biscuit", "biscuit"}, std::pair{"MI_Scissors", "scissors"}})
    if (const auto amount = static_cast<int>(mode.fighters().perk(perk)); amount > 0) mode.run.items[item] = amount;
  Value finds = Value::list();
  const Value rewards = giveSkippedRewards(player, mode, finds);
  // Built only now, because the floor needs a run that has its point, team and floor number.
  GridPlay play(player, MythMode::kName, mode);
  play.enter(mode.makeFloor());
  mode.did("Condi_mythReachSpecFloorDp", 1, {std::to_string(mode.run.floor)});
  // Nothing of the run was stored up to here. The state for the answer is read afterwards, so it
  // includes the new floor.
  mode.store();
  Value state = mode.state(play);
  state.set("rewards", rewards);
  state.set("finds", finds);
  state.set("reached", mode.newAchievements());
  return state;
}

Answer act(PlayerData& player, const Value& asked) {
  MythMode mode(player);
  // Without an open run there is no floor on which to act.
  if (!mode.run.open()) return Answer::refuse(codes::kBadRequest);
  return GridPlay(player, MythMode::kName, mode).act(asked);
}

AnswerTo<Changes> saveTeam(PlayerData& player, const RunTeam& asked) {
  MythMode mode(player);
  auto team = MythMode::readTeam(asked.team);
  // The team is checked before it replaces the old one, so a refused team leaves the run
  // unchanged.
  if (const int code = mode.checkTeam(team)) return code;
  mode.run.team = std::move(team);
  return changed(mode);
}

// Only suggests a team. The run keeps its own until the player saves one.
AnswerTo<RunTeam> bestTeam(PlayerData& player, const Nothing&) {
  const MythMode mode(player);
  if (!mode.run.open()) return codes::kBadRequest;
  return RunTeam{MythMode::writeTeam(mode.fighters().bestTeam())};
}

/// Revives the chief, and the heroes whom the player has chosen. They may also be new to the run.
AnswerTo<Changes> revive(PlayerData& player, const Revival& asked) {
  ConfigReader& config = player.world().config();
  MythMode mode(player);
  // Reviving is for a run whose fighters are all beaten, not for single losses in between.
  if (!mode.run.areAllBeaten()) return codes::kConditionMissing;
  const int used = mode.run.revives;
  if (used >= config.constant("Myth_MaxRevive").integer()) return codes::kNoTimesLeft;
  // Revive types count from 1, so type 1 is the first option.
  const Value& option = config.constant("Myth_ReviveConfig").at(static_cast<std::size_t>(asked.reviveType - 1));
  if (static_cast<std::int64_t>(asked.chooseHeroes.size()) > option["hero"].integer()) return codes::kBadRequest;

  std::vector<std::string> up;
  for (const std::string& hero : asked.chooseHeroes) {
    // Heroes are compared by the fighter they stand for, so two heroes that lead to the same
    // fighter are refused like one chosen twice.
    const std::string fighter = mode.fighters().fighterOf(hero);
    if (fighter.empty() || std::ranges::find(up, fighter) != up.end()) return codes::kBadRequest;
    up.push_back(fighter);
  }
  // The price depends on the revives already used: the first one pays the step for 0, the second
  // the step for 1. Payment comes after the other checks, so a refusal costs nothing.
  const std::int64_t price = stepAt(option["price"], used).integer();
  if (const int code = spend(player, {{std::string(CurrencyIdKind::kDiamond), price}})) return code;
  ++mode.run.revives;
  // The chief comes along without being counted among the chosen heroes. If he was chosen, too, he
  // is set twice to the same values.
  for (auto& [id, fighter] : mode.run.fighters)
    if (fighter.chief) up.push_back(id);
  for (const std::string& id : up) {
    if (!mode.run.fighters.contains(id)) mode.add(id, 0);
    MythRun::Fighter& fighter = mode.run.fighters[id];
    // Replaces the whole record, so whatever else the fighter carried falls back to its default.
    // The mark of the chief has to be carried over, or the run would lose him.
    fighter = {.hp = 1, .rp = 400, .chief = fighter.chief};
  }
  // Chosen again, because the fighters who can stand have changed.
  mode.run.team = mode.fighters().bestTeam();
  if (const double dust = option["growPoint"].number(); dust > 0) mode.give(mapGoods("0", dust));
  return changed(mode);
}

AnswerTo<RunResult> endRun(PlayerData& player, const Nothing&) {
  MythMode mode(player);
  if (!mode.run.open()) return codes::kBadRequest;
  GridPlay play(player, MythMode::kName, mode);
  // A sweep or a fight that is still open counts before the run ends.
  play.acceptSweep();
  play.endFight();
  RunResult home = mode.endRun(play);
  // Must follow endRun, because storeStrength does nothing while a run is open.
  storeStrength(player);
  return home;
}

AnswerTo<LearntPerk> learn(PlayerData& player, const Perk& asked) {
  const MythGrow perk(player.world(), asked.id);
  if (!perk.exists()) return codes::kBadRequest;
  const int level = perk.getLevel();
  // The level is read once, before anything is paid. At the highest level the request is refused,
  // otherwise the stored level becomes one more.
  if (level >= perk.getMaxLevel()) return codes::kLevelLimit;
  if (!perk.isUnlock()) return codes::kLocked;
  if (const int code = spend(player, {{std::string(CurrencyIdKind::kMythGrow), perk.getCost()}})) return code;
  player.set(mythPath("grow." + asked.id), level + 1);
  // The new perk may change the combat with which a run begins, so the stored values are worked
  // out again.
  storeStrength(player);
  return LearntPerk{{{asked.id, {level + 1}}}};
}

AnswerTo<DustBought> buyDust(PlayerData& player, const Nothing&) {
  MythMode mode(player);
  if (!mode.run.open()) return codes::kConditionMissing;
  // The offer depends on how often dust was bought in this run. A price of 0 means that there is
  // no further offer, not that it is free.
  const DustOffer offer = dustOffer(player.world(), mode.run.perksBought);
  if (offer.price == 0) return codes::kNoTimesLeft;
  if (const int code = spend(player, {{std::string(CurrencyIdKind::kDiamond), offer.price}})) return code;
  ++mode.run.perksBought;
  // The run is stored with the new count, or the next purchase would get the same offer again.
  mode.store();
  give(player, Amounts{{std::string(CurrencyIdKind::kMythGrow), offer.amount}});
  return DustBought{.buyPerksTimes = mode.run.perksBought};
}

AnswerTo<TakenReward> takeReward(PlayerData& player, const ClaimedReward& asked) {
  return MythAchievements(player).take(asked.mapId.value_or(""), static_cast<int>(asked.index));
}

// --- rankings

void rankings(Server& server) {
  ConfigReader& config = server.world().config();
  const auto likely = [&server](const std::string& map, const Neighbour& one, double level) {
    return likelyScore(server, map, one, level);
  };
  // Reads the best score that is stored for the map. A player's total is made of the same values,
  // so both kinds of ranking agree.
  const auto scoreOn = [](PlayerData& person, const std::string& map) {
    return person.at(mythPath("best." + map + ".score")).number();
  };
  const std::vector<std::string> maps = config.getKeysOfTable("MythMap");
  // Adds up the scores of the maps: 120 on one and 80 on another make 200. The functions hold
  // their own copies of the map list, because they are called long after this one has returned.
  const Ranks::Ranking total{[=](PlayerData& person) {
                               double score = 0;
                               for (const std::string& map : maps) score += scoreOn(person, map);
                               return score;
                             },
                             [=](const Neighbour& one, double level) {
                               double score = 0;
                               for (const std::string& map : maps) score += likely(map, one, level);
                               return score;
                             }};
  Ranks& ranks = server.get<Ranks>();
  // The same total is kept under two keys, and below each map gets a ranking of its own.
  ranks.add(protocol::rank::listKey(protocol::rank::kMythTotalScore), total);
  ranks.add(protocol::rank::kMythTotalRank, total);
  for (const std::string& map : maps)
    ranks.add(protocol::rank::listKey(protocol::rank::kMythDp, map),
              {[=](PlayerData& person) { return scoreOn(person, map); },
               [=](const Neighbour& one, double level) { return likely(map, one, level); }});
}

}  // namespace

namespace features {

// Requests go through handleUnlocked, so the handlers above don't check themselves whether the
// mode is open to the player.
void myth(Server& server) {
  handleUnlocked(server, kFunction, kEnter, enter);
  handleUnlocked(server, kFunction, kSetOut, beginRun);
  handleUnlocked(server, kFunction, kActions, act);
  handleUnlocked(server, kFunction, kSaveTeam, saveTeam);
  handleUnlocked(server, kFunction, kAutoTeam, bestTeam);
  handleUnlocked(server, kFunction, kRevive, revive);
  handleUnlocked(server, kFunction, kEndRun, endRun);
  handleUnlocked(server, kFunction, kLearnSkill, learn);
  handleUnlocked(server, kFunction, kBuyPerks, buyDust);
  handleUnlocked(server, kFunction, kTakeDpReward, takeReward);
  resetBy(server, kTries, mythPath("times"));
  rankings(server);
  server.get<SmallTalk>().addFacts([&server, &town = server.get<Neighbours>()](const Neighbour& one, Value& facts) {
    // A neighbour without a new level hardly gets farther than yesterday.
    if (facts["rose"].integer() == 0) return;
    // Whole days, so that the neighbour's level doesn't change in the course of one.
    const double day = floorFixed(town.age());
    const int floor = likelyFloor(server, one, one.level(day));
    // Told only when today's level leads to a higher floor than yesterday's: 14 and then 16 gives
    // 16, while 16 twice gives nothing. On day 0 the level is compared with itself, so nothing is
    // told.
    if (floor > likelyFloor(server, one, one.level(std::max(day - 1, 0.0)))) facts.set("moth", floor);
  });
  auto& week = server.get<MothWeek>();
  auto& debug = server.get<DebugOperations>();
  debug.add(282, [&server, &week](PlayerData& player, const Value& values) {
    // Limited to 0 to 100 before the conversion, because a negative number would become a huge
    // size: -1 gives 0, and 500 gives 100.
    const auto typed = [&values](const char* name) {
      return static_cast<std::size_t>(std::clamp<std::int64_t>(values[name].integer(), 0, 100));
    };
    PlayerData* other = server.player(values["uid"].text());
    // If the typed uid belongs to no player, the operation is done for the one who asked.
    return week.endRuns(other ? *other : player, typed("clubCount"), typed("playerCount"));
  });
  constexpr int kMothWeek = 23;
  debug.add(414, kMothWeek, [&week](PlayerData& player, const Value& values) {
    return week.deleteResults(player, values["subId"].text());
  });
}

}  // namespace features
}  // namespace qel
