// Plays the campaign with simulated players, and prints where they get stuck and what they need to go on.
#include <algorithm>
#include <cstdio>
#include <cstring>
#include <map>

#include "config/Strings.h"
#include "support/DailyPlayer.h"
#include "support/FairTeam.h"
#include "support/Newcomer.h"

using namespace qel;

namespace {

constexpr const char* kUsage = R"(Sends newcomers through the campaign and shows where they get stuck:

  tool-campaign [--players 10] [--until M02P08] [--grow always]

Others spend what they have only when they were "beaten", or "never".

  tool-campaign --fair 100 [--only M03] [--hands slow]

fights each point so many times with a team that is exactly as strong as the point asks for.

  tool-campaign --days 40 [--players 6] [--only M05] [--hands taught]

lets players who pay nothing come twice a day, and shows chapter by chapter how strong they are when they win, what they
win at once, and when. With --only it shows one chapter point by point.

With --hands a player presses the cards, "hasty", "taught" or "slow" (the battle waits for slow ones). Without it, auto
play fights.
)";

struct Options {
  int players = 10;
  std::string until = "M01P08";
  Newcomer::Spending spending = Newcomer::Spending::Always;
  // How often each point is fought with a team of the combat that it recommends; 0 to play the campaign instead.
  int fairFights = 0;
  int days = 0;
  std::optional<PlayStyle> style;
  std::string only;
};

/// Lets new players go through the campaign, and prints a line for each point.
void newcomers(const Options& options) {
  struct Tally {
    // Fights of all players together; then how many players have won the point, and how many at the first try.
    int fights = 0, through = 0, atOnce = 0, stars = 0;
    double seconds = 0, combat = 0, level = 0, stamina = 0;
  };
  ManualClock clock;
  ConfigReader config;
  const Strings strings;
  std::map<std::string, Tally> points;
  for (int seed = 1; seed <= options.players; ++seed) {
    Newcomer newcomer(clock, config, strings, seed, options.spending);
    for (const std::string& map : config.getKeysOfTable("StageMap"))
      for (const Value& point : config.getRecordById("StageMap", map)["SubPoint"].items()) {
        if (map.front() != 'M' || point.text() > options.until) continue;
        Tally& tally = points[point.text()];
        const Newcomer::PointResult result = newcomer.win(point.text());
        tally.fights += result.fights;
        tally.seconds += result.seconds;
        if (!result.isWon) break;
        ++tally.through;
        tally.atOnce += result.fights == 1;
        tally.stars += result.stars;
        tally.combat += result.combat;
        tally.level += newcomer.level();
        tally.stamina += newcomer.spentStamina();
      }
  }
  std::printf("%-8s %7s %7s %7s %7s %7s %9s %6s %8s\n", "point", "through", "at once", "fights", "seconds", "stars",
              "combat", "level", "stamina");
  for (const auto& [id, tally] : points) {
    const double n = std::max(1, tally.through);
    std::printf("%-8s %6.0f%% %6.0f%% %7.1f %7.0f %7.1f %4.0f/%-4.0f %6.1f %8.0f\n", id.c_str(),
                100.0 * tally.through / options.players, 100.0 * tally.atOnce / options.players, tally.fights / n,
                tally.seconds / std::max(1, tally.fights), tally.stars / n, tally.combat / n,
                config.getRecordById("StagePoint", id)["CombatValue"].number(), tally.level / n, tally.stamina / n);
  }
}

/// Fights each point with a team that is as strong as the point recommends.
void fairFights(const Options& options) {
  ConfigReader config;
  const Strings strings;
  FairTeam team(config, strings);
  std::printf("%-8s %7s %7s %7s %7s %7s\n", "point", "needs", "won", "3 stars", "seconds", "folded");
  std::vector<std::pair<std::string, Value>> points;
  for (const std::string& id : config.getKeysOfTable("StagePoint"))
    points.emplace_back(id, config.getRecordById("StagePoint", id));
  for (const std::string& id : config.getKeysOfTable("StageHardPoint"))
    for (const int side : {1, 2}) points.emplace_back(id + (side == 1 ? "S" : "M"), team.sideOf(id, side));
  for (const std::string& id : config.getKeysOfTable("StageSpPoint"))
    points.emplace_back(id, config.getRecordById("StageSpPoint", id));
  for (const auto& [id, point] : points) {
    if (!id.starts_with(options.only)) continue;
    int won = 0, allStars = 0;
    double seconds = 0, takenHealth = 0;
    for (int seed = 1; seed <= options.fairFights; ++seed) {
      const FairTeam::Fight fight = team.fight(point, seed, options.style);
      seconds += fight.seconds;
      takenHealth += fight.takenHealth;
      won += fight.won;
      allStars += fight.stars == static_cast<int>(point["StarCondition"].size());
    }
    std::printf("%-8s %7.0f %6.0f%% %6.0f%% %7.0f %6.0f%%\n", id.c_str(), point["CombatValue"].number(),
                100.0 * won / options.fairFights, 100.0 * allStars / options.fairFights, seconds / options.fairFights,
                100 * takenHealth / options.fairFights);
  }
}

/// Lets players come twice a day for some weeks, and prints a line for each chapter.
void dailyPlayers(const Options& options) {
  struct Chapter {
    // Victories of all players together: at points, at the first try, and at hidden points.
    int points = 0, atOnce = 0, hidden = 0;
    int mostTries = 0;
    // How many players have won the last point.
    int through = 0;
    // Sums over all players: of their teams' combat as a share of what the point recommends, and of the day on which
    // they have won the last point.
    double strength = 0, days = 0;
    int fromLevel = 999, toLevel = 0;
  };
  ConfigReader config;
  const Strings strings;
  std::map<std::string, Chapter> chapters;
  DailyPlayer::Obstacles obstacles;
  int emptyDays = 0;
  for (int seed = 1; seed <= options.players; ++seed) {
    ManualClock clock;
    DailyPlayer player(clock, config, strings, seed, options.style);
    for (int day = 0; day < options.days; ++day) player.day();
    emptyDays += player.emptyDays();
    obstacles.level += player.obstacles().level;
    obstacles.strength += player.obstacles().strength;
    obstacles.stamina += player.obstacles().stamina;
    for (const auto& [id, won] : player.won()) {
      if (!id.starts_with(options.only)) continue;
      const Value& row = config.getRecordById("StagePoint", id);
      const bool byPoint = !options.only.empty();
      Chapter& chapter = chapters[byPoint ? id : row["Map"].text()];
      if (row["PointType"].view() == "HIDE") {
        ++chapter.hidden;
        continue;
      }
      ++chapter.points;
      chapter.atOnce += won.tries == 1;
      chapter.mostTries = std::max(chapter.mostTries, won.tries);
      chapter.strength += won.combat / row["CombatValue"].number();
      chapter.fromLevel = std::min(chapter.fromLevel, won.level);
      chapter.toLevel = std::max(chapter.toLevel, won.level);
      // Only the last point of a chapter says when the player got through.
      if (!byPoint && row["NextPoint"].at(0).view().starts_with(row["Map"].view())) continue;
      ++chapter.through;
      chapter.days += won.day;
    }
  }
  std::printf("%-7s %7s %9s %7s %10s %9s %8s %7s\n", "chapter", "through", "strength", "at once", "most tries", "level",
              "last day", "hidden");
  for (const auto& [id, chapter] : chapters) {
    const double points = std::max(1, chapter.points);
    std::printf("%-7s %6.0f%% %9.2f %6.0f%% %10d %5d-%-3d %8.1f %6.0f%%\n", id.c_str(),
                100.0 * chapter.through / options.players, chapter.strength / points, 100 * chapter.atOnce / points,
                chapter.mostTries, chapter.fromLevel, chapter.toLevel, chapter.days / std::max(1, chapter.through),
                100.0 * chapter.hidden / options.players);
  }
  const double all = std::max(1, obstacles.level + obstacles.strength + obstacles.stamina);
  std::printf("visits end at a lock of level %.0f%%, at a point that is too hard %.0f%%, without stamina %.0f%%\n",
              100 * obstacles.level / all, 100 * obstacles.strength / all, 100 * obstacles.stamina / all);
  std::printf("days on which no point was won or opened: %.1f\n", 1.0 * emptyDays / options.players);
}

}  // namespace

int main(int argc, char** argv) {
  Options options;
  if (argc == 2) return std::fputs(kUsage, stdout), 0;
  for (int i = 1; i + 1 < argc; i += 2) {
    const std::string name = argv[i], value = argv[i + 1];
    if (name == "--players") options.players = std::atoi(argv[i + 1]);
    if (name == "--until") options.until = value;
    if (name == "--fair") options.fairFights = std::atoi(argv[i + 1]);
    if (name == "--only") options.only = value;
    if (name == "--days") options.days = std::atoi(argv[i + 1]);
    if (name == "--hands") options.style = value == "hasty" ? kHasty : value == "slow" ? kSlow : kTaught;
    if (name == "--grow" && value == "beaten") options.spending = Newcomer::Spending::AfterDefeats;
    if (name == "--grow" && value == "never") options.spending = Newcomer::Spending::Never;
  }
  if (options.days > 0) return dailyPlayers(options), 0;
  options.fairFights > 0 ? fairFights(options) : newcomers(options);
}
