/*
 * Finds the season for a given time by following the season table from its first row, and looks up
 * the reward for a place. Both functions keep no state of their own.
 */
#include "qel/gameplay/arena/model/ArenaSeason.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "legs/World.h"

namespace qel {

ArenaSeason arenaSeasonAt(World& world, std::string_view table, std::string_view first, std::int64_t opened,
                          std::int64_t now) {
  ArenaSeason season{.id = std::string(first)};
  season.ends = world.get<TimeUtil>().dayBegins(opened);
  std::string next = season.id;
  do {
    const Value& row = world.config().getRecordById(table, next);
    ++season.number;
    season.id = next;
    season.begins = season.ends;
    // Lasts at least one day, so a row without a duration still moves time forward. With 7 days
    // and 1 day of rest, a season rests from day 7 and ends at day 8, and that very second belongs
    // to the next one.
    season.rests = season.begins + std::max<std::int64_t>(row["Duration"].integer(), 1) * TimeUtil::kDaySeconds;
    season.ends = season.rests + row["RestDuration"].integer() * TimeUtil::kDaySeconds;
    next = row["NextSeason"].text();
  } while (season.ends <= now);
  return season;
}

std::string rankRewardOf(World& world, const Value& rows, int rank) {
  for (const Value& id : rows.items()) {
    const auto row = world.config().row<"RankReward">(id.text());
    const std::int64_t from = row["Rank"].at(0).integer();
    // A range without a last place covers its first place only.
    if (rank >= from && rank <= row["Rank"].at(1).integer(from)) return row["Reward"].text();
  }
  return {};
}

}  // namespace qel
