/*
 * Runs the practice lessons: it unlocks them, starts and finishes their fights, hands out their
 * rewards and remembers the quickest player of each. A lesson's progress lives in the player's
 * data under pathOf(), and the quickest times lie in a secret of the server that all players
 * share. enter() stores the lesson's id with the open fight, and finish() takes the lesson from
 * there before pass() notes the result and opens whatever lessons have become available. Unlocking
 * is tried again at login, on a new day, after a won stage and when the practice screen is opened.
 */
#include "protocol/practice.h"

#include <algorithm>
#include <set>
#include <utility>

#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/battle/core/BattleRules.h"
#include "qel/battle/extensions/PracticeBattle.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/practice/model/StagePractices.h"
#include "server/core/Goods.h"
#include "server/core/OpenFight.h"
#include "server/features/debug/DebugOperations.h"

namespace qel {
namespace {

using namespace protocol::practice;
namespace codes = protocol::develop;

// For an open lesson the server keeps {pointId}.
const OpenFight kLesson("practice");
// Where the server keeps the quickest player of each lesson, as {role, time}.
constexpr const char* kQuickestKey = "practice.quickest";

// Without a field this is the path of the lesson's whole entry, which openPoints() sets to unlock
// it; with "stars" it is that path followed by ".stars".
std::string pathOf(const StagePracticePoint& point, std::string_view field = {}) {
  const std::string path = pointPath(point.getMapId(), point.getId());
  return field.empty() ? path : path + "." + std::string(field);
}

StagePracticePoint* pointOf(PlayerData& player, std::string_view id) {
  return player.world().get<StagePractices>().getPointById(id);
}

/// Unlocks all lessons whose conditions the player meets.
void openPoints(PlayerData& player) {
  // While the whole system is locked no lesson opens, whatever its own conditions say.
  if (!SystemKeeper(player.world()).isUnlock("Stage_Practice")) return;
  for (const StagePractices::Map& map : player.world().get<StagePractices>().maps())
    for (const auto& point : map.points)
      if (point->isLock() && player.world().get<StagePractices>().mayOpen(*point))
        player.set(pathOf(*point), Value::map({{"stars", 0}}));
}

AnswerTo<protocol::BegunFight> enter(PlayerData& player, const OneLesson& asked) {
  const StagePracticePoint* point = pointOf(player, asked.pointId);
  if (!point) return codes::kBadRequest;
  if (point->isLock()) return codes::kLocked;
  // The id kept here is what finish() later looks the lesson up by, so it must belong to an
  // existing lesson, which the check for null above ensures.
  return kLesson.begin(player, Value::map(), Value::map({{"pointId", point->getId()}}));
}

/// Lets the player claim a reward of a lesson, unless that was possible before. `reward` is the column with the reward;
/// if the column is empty, there is none.
void offerReward(PlayerData& player, const StagePracticePoint& point, const char* field, const char* reward,
                 SPracticeRewardState now) {
  // pass() runs again each time a lesson is repeated. Any other state means that the reward was
  // offered, taken or found missing before, and a claimed reward must not become claimable again.
  if (now != SPracticeRewardState::kNotCanGet) return;
  const bool any = !point.getConfig().record()[reward].text().empty();
  player.set(pathOf(point, field),
             static_cast<int>(any ? SPracticeRewardState::kCanGet : SPracticeRewardState::kNotHasReward));
}

void keepQuickest(Server& server, const PlayerData& player, const StagePracticePoint& point, double time) {
  const Value& record = std::as_const(server).secret(kQuickestKey)[point.getId()];
  // An equal time doesn't replace the record, so the player who reached it first keeps it. Without
  // a record yet, any time is stored.
  if (record.isMap() && record["time"].number() <= time) return;
  server.secret(kQuickestKey).set(point.getId(), Value::map({{"role", player.roleId()}, {"time", time}}));
}

/// Notes a lesson as passed, and returns how many stars the player has there now. `met` are the numbers of the stars
/// earned this time; stars from earlier times are kept.
int pass(PlayerData& player, const StagePracticePoint& point, std::set<int> met) {
  // Joining the two sets keeps old stars without counting one twice: with stars 1 and 2 from
  // before and 2 and 3 now, the player has 1, 2 and 3, so 3 stars.
  met.insert(point.getStarIds().begin(), point.getStarIds().end());
  Value ids = Value::list();
  for (const int id : met) ids.push(id);
  player.set(pathOf(point, "passed"), true);
  player.set(pathOf(point, "starIds"), ids);
  player.set(pathOf(point, "stars"), static_cast<int>(met.size()));
  offerReward(player, point, "firstPassReward", "PassReward", point.getFirstPassState());
  // The set holds each number once, so its size equals the number of star conditions when all of
  // them have been met, be it over several fights.
  if (met.size() == point.getConfig()["StarCondition"].size())
    offerReward(player, point, "fullStarReward", "StarReward", point.getFullStarReward());
  // This comes after the writes above, so that lessons which depend on this one can open at once.
  openPoints(player);
  player.did({DeedKind::kPractice, 1, {point.getId()}});
  return static_cast<int>(met.size());
}

AnswerTo<FinishedLesson> finish(Server& server, PlayerData& player, const protocol::FightReport& report) {
  // Hides the function of the same name, and looks up the lesson from the value that enter()
  // stored. It dereferences without a check because enter() stores ids of existing lessons only.
  const auto pointOf = [&](const Value& fight) -> const StagePracticePoint& {
    return *player.world().get<StagePractices>().getPointById(fight["pointId"].view());
  };
  // Builds the battle and its lesson from the config row and the player's own world, so nothing in
  // the report chooses which lesson is being judged.
  const auto rules = [&](const Value& fight) {
    const auto row = pointOf(fight).getConfig();
    return OpenFight::Rules{practiceBattle(player.world(), row, player.roleId()), lessonOf(row)};
  };
  return kLesson.finish(player, report, rules, [&](const OpenFight::Fought& fought) -> AnswerTo<FinishedLesson> {
    const StagePracticePoint& point = pointOf(fought.fight);
    // A lesson with moves has to end for the reason kLessonDone; one without moves just has to be
    // won.
    const bool isCompleted = point.getConfig()["Moves"].size() == 0 || fought.battle.result()->reason == kLessonDone;
    if (fought.won && isCompleted) {
      // Frames times the length of a frame give the time. The lambda `rules` doesn't get in the
      // way of `rules::kFrame`, because a name before `::` is looked up among namespaces and types
      // only.
      keepQuickest(server, player, point, fought.battle.frame() * rules::kFrame);
      return FinishedLesson{kBattleSideA, pass(player, point, point.starsOf(true, fought.fallen))};
    }
    // A fight that was won without completing the moves ends up here too: it stores no time, no
    // pass and no stars.
    return FinishedLesson{fought.end.result};
  });
}

AnswerTo<codes::GivenBack> takeReward(PlayerData& player, const LessonReward& asked) {
  const StagePracticePoint* point = pointOf(player, asked.pointId);
  const bool full = asked.kind == "fullStarReward";
  // `asked.kind` becomes part of the path written below, so it has to be one of these two field
  // names.
  if (!point || (!full && asked.kind != "firstPassReward")) return codes::kBadRequest;
  const SPracticeRewardState state = full ? point->getFullStarReward() : point->getFirstPassState();
  if (state == SPracticeRewardState::kHasGet) return codes::kAlreadyDone;
  // Covers both a reward that isn't earned yet and a lesson that has none.
  if (state != SPracticeRewardState::kCanGet) return codes::kConditionMissing;
  const std::string reward = (full ? point->getConfig()["StarReward"] : point->getConfig()["PassReward"]).text();
  // The reward is marked as taken before it is given, so a second request finds kHasGet and gets
  // kAlreadyDone.
  player.set(pathOf(*point, asked.kind), static_cast<int>(SPracticeRewardState::kHasGet));
  return codes::GivenBack{give(player, reward)};
}

AnswerTo<QuickestPlayer> quickest(Server& server, PlayerData& player, const OneLesson& asked) {
  const StagePracticePoint* point = pointOf(player, asked.pointId);
  if (!point) return codes::kBadRequest;
  const Value& record = std::as_const(server).secret(kQuickestKey)[point->getId()];
  // Nobody has finished this lesson yet, which is a valid answer and not an error.
  if (!record.isMap()) return QuickestPlayer{};
  const std::string role = record["role"].text();
  return QuickestPlayer{record["time"].number(), server.read(role, "player.headImg").text(),
                        server.read(role, "player.nickname").text()};
}

// --- debug commands

const StagePractices::Map* mapOf(PlayerData& player, const Value& values) {
  // Maps are numbered from 1 in the commands: with 4 maps, 1 to 4 are accepted and 4 gives
  // maps[3]. Anything else gives null.
  const auto& maps = player.world().get<StagePractices>().maps();
  const int number = countOf(values["mapId"]);
  return number >= 1 && number <= static_cast<int>(maps.size()) ? &maps[static_cast<std::size_t>(number) - 1] : nullptr;
}

/// Notes a lesson as passed with so many stars, without a fight, even if the lesson was locked.
void passWithoutFight(PlayerData& player, const StagePracticePoint& point, int stars) {
  std::set<int> met;
  // Stars are numbered from 1 and capped by the lesson's conditions: 100 asked for with 3
  // conditions gives 1, 2 and 3.
  for (int star = 1; star <= std::min<int>(stars, static_cast<int>(point.getConfig()["StarCondition"].size())); ++star)
    met.insert(star);
  pass(player, point, std::move(met));
}

void addDebugOperations(Server& server) {
  constexpr const char* kNoSuchLesson = "There is no such lesson.";
  constexpr int kAllStars = 100;
  auto& debug = server.get<DebugOperations>();
  // Passes all lessons up to this one.
  debug.add(301, [](PlayerData& player, const Value& values) -> std::string {
    const StagePractices::Map* last = mapOf(player, values);
    // A negative number would turn into a huge one in this cast, and the check against the size
    // below turns it down.
    const auto lessons = static_cast<std::size_t>(countOf(values["pointId"]));
    if (!last || lessons < 1 || lessons > last->points.size()) return kNoSuchLesson;
    for (const StagePractices::Map& map : player.world().get<StagePractices>().maps()) {
      // Earlier maps are passed whole and the named one up to the lesson: map 2, lesson 3 passes
      // all of map 1 and the first three of map 2. Lessons already passed are skipped.
      for (std::size_t i = 0; i < (&map == last ? lessons : map.points.size()); ++i)
        if (!map.points[i]->getPassed()) passWithoutFight(player, *map.points[i], 1);
      if (&map == last) break;
    }
    return {};
  });
  debug.add(302, [](PlayerData& player, const Value& values) -> std::string {
    const StagePractices::Map* map = mapOf(player, values);
    const auto lesson = static_cast<std::size_t>(countOf(values["pointId"]));
    if (!map || lesson < 1 || lesson > map->points.size()) return kNoSuchLesson;
    if (map->points[lesson - 1]->isLock()) return "That lesson is still locked.";
    // At least one star is given, even when the command names none.
    passWithoutFight(player, *map->points[lesson - 1], std::max(countOf(values["star"]), 1));
    return {};
  });
  // Wipes the progress in all maps, then opens the lessons whose conditions are still met, so the
  // player isn't left with everything locked until the next login.
  debug.add(303, [](PlayerData& player, const Value&) -> std::string {
    player.remove("player.practice.stageMaps");
    openPoints(player);
    return {};
  });
  // Clears the quickest times of all lessons, for all players.
  debug.add(304, [&server](PlayerData&, const Value&) -> std::string {
    server.secret(kQuickestKey) = {};
    return {};
  });
  debug.add(305, [](PlayerData& player, const Value& values) -> std::string {
    const StagePractices::Map* map = mapOf(player, values);
    if (!map) return kNoSuchLesson;
    for (const auto& point : map->points) passWithoutFight(player, *point, kAllStars);
    return {};
  });
}

}  // namespace

namespace features {

void practice(Server& server) {
  server.handle(kOpenPractice, [](PlayerData& player) {
    openPoints(player);
    return 0;
  });
  server.handle(kEnterPractice, enter);
  server.handle(kFinishPractice, [&server](PlayerData& player, const protocol::FightReport& report) {
    return finish(server, player, report);
  });
  server.handle(kGetPracticeReward, takeReward);
  server.handle(kGetPracticeBest,
                [&server](PlayerData& player, const OneLesson& asked) { return quickest(server, player, asked); });
  server.onLogin(openPoints);
  // Some lessons are unlocked a day after another one.
  server.onNewDay(openPoints);
  addDebugOperations(server);
  // Passing a lesson is a deed as well, but pass() has already called openPoints() before it
  // reports that one.
  server.onDeed([](PlayerData& player, const Deed& deed) {
    if (deed.kind == DeedKind::kWinStage) openPoints(player);
  });
}

}  // namespace features
}  // namespace qel
