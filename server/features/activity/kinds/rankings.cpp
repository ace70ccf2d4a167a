#include <algorithm>
#include <memory>

#include "common/Number.h"
#include "common/Tree.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/activity.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/activity/model/RankActivity.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/sect/SectCatalog.h"
#include "qel/gameplay/develop/model/sect/SectList.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "server/core/Goods.h"
#include "server/features/activity/Activities.h"
#include "server/features/debug/DebugOperations.h"
#include "server/features/rank/Ranks.h"

namespace qel {
namespace {

using protocol::activity::kActivityMap;

template <const std::string_view& kType>
double stars(PlayerData& player) {
  double sum = 0;
  if (const BaseStage* stage = player.world().get<Stages>().getStage(kType))
    for (int map = 1; map <= stage->getMapCount(); ++map) sum += stage->getMapByIndex(map)->getCurrentStarCount();
  return sum;
}

double heroStars(PlayerData& player) {
  double sum = 0;
  for (const auto& [id, hero] : player.world().get<HeroList>().getHeros()) sum += hero->getStar();
  return sum;
}

double sectLevels(PlayerData& player) {
  double sum = 0;
  for (const auto& sect : player.world().get<SectList>().getSects()) sum += sect->catalog.getLevel();
  return sum;
}

double strength(PlayerData& player) { return CombatSystem(player.world()).topHeroesCombat(); }

/// A type of ranking: what counts for it, and which scores neighbours get.
struct Measure {
  // "ActivityConfig.type" of the ranking; "" for BATTLEVALUE, which has no type.
  std::string_view type;
  // Returns the player's present value; null when the ranking counts what players spend while it runs.
  double (*now)(PlayerData&);
  // The currency that counts when the player spends it; "" for none.
  std::string_view spent;
  // Whether only what was added since the ranking began counts.
  bool sinceBegin;
  /// The score of a neighbour, whom the server plays, for each level and for each day since the ranking began. Luck at
  /// most doubles the score.
  double perLevel, perDay;
};
// All types that a ranking can have.
constexpr Measure kMeasures[] = {{"", strength, "", false, 0, 0},
                                 {"NORMAL_STAGE", stars<StageType::kNormal>, "", false, 3.5, 0},
                                 {"NIGHTMARE_STAGE", stars<StageType::kHard>, "", false, 0.4, 0},
                                 {"HERO_STAR", heroStars, "", false, 0.6, 0},
                                 {"SECT_LEVEL", sectLevels, "", false, 0.1, 0},
                                 {"BATTLEVALUE_UP", strength, "", true, 0, 60},
                                 {"DIAMOND_CONSUME", nullptr, CurrencyIdKind::kDiamond, false, 0, 30},
                                 {"COST_COIN", nullptr, CurrencyIdKind::kGold, false, 0, 60000}};

const Measure* measureOf(const ActivityRow& row) {
  const auto found = std::find_if(std::begin(kMeasures), std::end(kMeasures),
                                  [&](const Measure& one) { return one.type == row.activityConfig["type"].view(); });
  return found == std::end(kMeasures) ? nullptr : found;
}

/// A score that is rewarded if the player is also among the first `rank`; 0 for any place.
struct Tier {
  double score = 0;
  int rank = 0;
  std::string reward;
};

/// The ranking's tiers, the highest score first.
std::vector<Tier> tiersOf(const ActivityRow& row) {
  const Value& settings = row.activityConfig;
  const Value& rewards = settings["taskReward"];
  std::vector<Tier> tiers;
  for (std::size_t i = 0; i < rewards.size(); ++i) {
    const Value& goal = settings.has("taskGoal") ? settings["taskGoal"].at(i) : rewards.at(i);
    tiers.push_back({goal["score"].number(), goal["rank"].asInt(),
                     rewards.at(i).isMap() ? rewards.at(i)["reward"].text() : rewards.at(i).text()});
  }
  std::ranges::stable_sort(tiers, [](const Tier& one, const Tier& other) { return one.score > other.score; });
  return tiers;
}

bool reached(const Tier& tier, double score, int place) {
  return score >= tier.score && (tier.rank == 0 || (place > 0 && place <= tier.rank));
}

/// The rankings by who has the most of something when the ranking closes. There are rewards for scores that were
/// reached and for the first places, which the server mails at the end.
class Rankings {
 public:
  explicit Rankings(Server& server) : _server(server) {
    server.onPoll([this] { closeSome(); });
    server.onLeaving([this](PlayerData& player) { follow(player); });
  }

  void begin(PlayerData& player, const std::string& path, const ActivityRow& row) {
    const std::int64_t open = player.at(path + "timeStamp.openTs").integer() / 1000;
    player.set(path + "closeTime", closingTime(row, open) * 1000);
    if (const Measure* measure = measureOf(row); measure && measure->sinceBegin)
      player.set(path + "base", measure->now(player));
    refresh(player, path, row);
  }

  void count(PlayerData& player, const std::string& path, const ActivityRow& row, const Deed& deed) {
    const Measure* measure = measureOf(row);
    const bool isCounted = measure && !measure->spent.empty() && deed.kind == DeedKind::kSpend &&
                           !isClosed(player, path) && std::ranges::find(deed.with, measure->spent) != deed.with.end();
    if (isCounted) player.add(path + "spent", deed.times);
  }

  /// Writes the player's score and place, until the ranking closes. From then on they are final.
  void refresh(PlayerData& player, const std::string& path, const ActivityRow& row) {
    if (!measureOf(row) || isClosed(player, path)) return;
    const double score = scoreOf(player, path, row);
    player.set(path + "rankScore", score);
    const std::string key = openList(row, player.at(path + "timeStamp.openTs").integer() / 1000);
    auto& ranks = _server.get<Ranks>();
    ranks.refresh(player);
    const int place = ranks.rankOf(key, player.roleId());
    Value states = Value::map();
    for (const Tier& tier : tiersOf(row)) states.set(numberText(tier.score), reached(tier, score, place) ? 1 : 0);
    player.set(path + "obtainedRewards", states);
    player.set(path + "curScore", score);
    player.set(path + "curRank", place > 0 ? place : -1);
    if (place > 0) player.set(path + "combatRank", place);
  }

  /// A debug operation: puts so many neighbours into the ranking, with scores up to `score`.
  void pretend(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& values) {
    const std::string key = openList(row, player.at(path + "timeStamp.openTs").integer() / 1000);
    _server.get<Ranks>().fillWithNeighbours(key, values["count"].asInt(), 1, values["score"].number());
    refresh(player, path, row);
  }

  void end(PlayerData& player, const std::string& path, const ActivityRow& row) {
    const std::int64_t open = player.at(path + "timeStamp.openTs").integer() / 1000;
    const double score = player.at(path + "rankScore").number();
    const int place = finalPlaces(row, open)[player.roleId()].asInt();
    if (score <= 0) return;
    Value rewards = Value::list();
    if (place > 0)
      addReward(rewards, player, row.activityConfig["rank"].at(static_cast<std::size_t>(place - 1)).view());
    for (const Tier& tier : tiersOf(row)) {
      if (!reached(tier, score, place)) continue;
      addReward(rewards, player, tier.reward);
      break;
    }
    mailPlacePrize(player, path, row, place, rewards);
  }

 private:
  static double scoreOf(PlayerData& player, const std::string& path, const ActivityRow& row) {
    const Measure& measure = *measureOf(row);
    if (!measure.now) return player.at(path + "spent").number();
    return std::max(floorFixed(measure.now(player) - player.at(path + "base").number()), 0.0);
  }

  /// Server seconds of "closeTime" on the day "closeDay" of the run.
  std::int64_t closingTime(const ActivityRow& row, std::int64_t open) const {
    const Value& settings = row.activityConfig;
    const DateTime clock = TimeUtil::parseDateTime("2020-01-06 " + settings["closeTime"].text());
    const auto& time = _server.world().get<TimeUtil>();
    const std::int64_t sinceReset =
        time.remoteTime(clock) - time.remoteTime(TimeUtil::parseDateTime("2020-01-06 05:00:00"));
    return open + (settings["closeDay"].integer(1) - 1) * TimeUtil::kDaySeconds + sinceReset;
  }

  bool isClosed(PlayerData& player, const std::string& path) const {
    return player.world().serverMillis() >= player.at(path + "closeTime").integer();
  }

  /// Returns the key of the ranking of this run in Ranks, and opens that ranking if it isn't open yet. Each run has a
  /// ranking of its own, so that nobody has a place for what he did in an earlier run.
  std::string openList(const ActivityRow& row, std::int64_t open) {
    const std::string id = row.id, run = id + "." + std::to_string(open);
    const int type = makeActivity(_server.world(), id)->getNeedRankType().value_or(protocol::rank::kCombat);
    const std::string key = protocol::rank::listKey(type, run);
    auto& ranks = _server.get<Ranks>();
    const Measure* measure = measureOf(row);
    if (!measure || ranks.has(key)) return key;
    const std::int64_t closes = closingTime(row, open);
    ranks.add(key,
              {.person =
                   [id, run](PlayerData& person) {
                     const BaseActivity* activity = person.world().get<ActivityList>().getActivityById(id);
                     const bool takesPart = activity && activity->getRunId() == run;
                     return takesPart ? person.at(kActivityMap + id + ".rankScore").number() : 0.0;
                   },
               .neighbour =
                   [this, measure, open, closes](const Neighbour& one, double level) {
                     const auto& town = _server.get<Neighbours>();
                     if (measure->type.empty()) return town.combat(one, level);
                     const auto& time = _server.world().get<TimeUtil>();
                     const auto days = static_cast<double>(time.daysBetween(open, std::min(time.now(), closes)) + 1);
                     const double luck = one.randomFor("ranking", open);
                     return floorFixed((measure->perLevel * level + measure->perDay * days * one.pace()) * (1 + luck));
                   },
               .until = closes});
    return key;
  }

  /// The places of all players when the ranking closed: {role id: place}. The first call after that moment stores them.
  Value finalPlaces(const ActivityRow& row, std::int64_t open) {
    constexpr std::size_t kRemembered = 20;
    const std::string key = openList(row, open);
    Value& all = _server.secret("activity.places");
    if (!all.isMap()) all = Value::map();
    if (const Value* known = all.find(key)) return *known;
    Value places = Value::map();
    for (const std::string& id : _server.roleIds())
      if (const int place = _server.get<Ranks>().rankOf(key, id)) places.set(id, place);
    all.set(key, places);
    tree::keepLast(all, kRemembered);
    return places;
  }

  /// Calls `work` with the id and the row of every ranking in "Activity".
  template <class Work>
  void each(Work work) const {
    ConfigReader& config = _server.world().config();
    for (const std::string& id : config.getKeysOfTable("Activity"))
      if (const auto& row = config.row<ActivityRow>(id); row.type == "RANK" || row.type == "BATTLEVALUE") work(id, row);
  }

  /// Updates a player's scores, so that nobody has to look at a ranking to rise in it.
  void follow(PlayerData& player) {
    each([&](const std::string& id, const ActivityRow& row) {
      const std::string path = kActivityMap + id + ".";
      if (measureOf(row) && !player.at(path + "timeStamp").isNull() && !isClosed(player, path) &&
          scoreOf(player, path, row) != player.at(path + "rankScore").number())
        refresh(player, path, row);
    });
  }

  /// Updates the scores of all players who are online.
  void followAll() {
    if (!_round.expired()) return;
    // The function below shares this pointer, so that _round expires when every player was updated.
    const auto round = std::make_shared<int>();
    _round = round;
    _server.forEverybody([this, round](PlayerData& player) { follow(player); });
  }

  /// Stores the final places of rankings as soon as they close. Later the places might have changed.
  void closeSome() {
    constexpr std::int64_t kPause = 10;
    World& world = _server.world();
    const std::int64_t now = world.get<TimeUtil>().now();
    if (now < _checked + kPause && now >= _checked) return;
    const std::int64_t before = std::exchange(_checked, now);
    followAll();
    each([&](const std::string& id, const ActivityRow& row) {
      const ActivityWindow window = activityWindow(world, id);
      const std::int64_t closes = closingTime(row, window.open);
      if (row.enable == 1 && before < closes && closes <= now) finalPlaces(row, window.open);
    });
  }

  Server& _server;
  // Server seconds when closeSome() has last looked for rankings that close.
  std::int64_t _checked = 0;
  // Expires when followAll() has updated all players.
  std::weak_ptr<const int> _round;
};

}  // namespace

namespace kinds {

void rankings(Server& server) {
  auto& all = server.get<Rankings>();
  const auto with = [&all](auto work) {
    return [&all, work](PlayerData& player, const std::string& path, const ActivityRow& row) {
      (all.*work)(player, path, row);
    };
  };
  const Activities::Kind kind = {.begin = with(&Rankings::begin),
                                 .newDay = with(&Rankings::refresh),
                                 .deed = [&all](PlayerData& player, const std::string& path, const ActivityRow& row,
                                                const Deed& deed) { all.count(player, path, row, deed); },
                                 .refresh = with(&Rankings::refresh),
                                 .end = with(&Rankings::end)};
  for (const char* type : {"RANK", "BATTLEVALUE"}) server.get<Activities>().add(type, kind);
  auto& debug = server.get<DebugOperations>();
  debug.add(375, [&all](PlayerData& player, const Value& values) {
    return changeRunning(player, "BATTLEVALUE", [&](const std::string& path, const ActivityRow& row) {
      all.pretend(player, path, row, values);
    });
  });
  debug.add(376, [&all](PlayerData& player, const Value&) {
    return changeRunning(player, "BATTLEVALUE", [&](const std::string& path, const ActivityRow& row) {
      all.pretend(player, path, row, Value::map());
    });
  });
  debug.add(380, [&all](PlayerData& player, const Value& values) {
    return changeRunning(player, "RANK", [&](const std::string& path, const ActivityRow& row) {
      const auto type = modelOf<RankActivity>(player, row).getNeedRankType();
      if (type && *type == values["rankType"].integer()) all.pretend(player, path, row, values);
    });
  });
}

}  // namespace kinds
}  // namespace qel
