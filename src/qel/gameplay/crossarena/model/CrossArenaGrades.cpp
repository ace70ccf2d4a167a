/*
 * Turns positions in one long ranking into grades with places in them, and looks up what such
 * places earn. getRankSpace reads today's size of a grade from its row, and firstOf, at and
 * getPromoteCondition build on it, so their answers can change when the match day does. Grades are
 * walked from the top down, as position 1 belongs to the highest one. The class keeps no results
 * of its own and asks the config on each call.
 */
#include "qel/gameplay/crossarena/model/CrossArenaGrades.h"

#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "legs/World.h"
#include "qel/gameplay/arena/model/ArenaSeason.h"

namespace qel {

RowOf<"CrossArenaRank"> CrossArenaGrades::row(int stage) const {
  return _world.config().row<"CrossArenaRank">(std::to_string(stage));
}

int CrossArenaGrades::getTopGradeId() const {
  // The number of rows serves as the highest id, which holds only while the ids run from 1 without
  // a gap.
  return static_cast<int>(_world.config().getKeysOfTable("CrossArenaRank").size());
}

std::string CrossArenaGrades::getName(int stage) const { return _world.strings().get(row(stage)["Name"].view()); }

int CrossArenaGrades::getTodayIsMatchOrderDay() const {
  const auto& time = _world.get<TimeUtil>();
  const DateTime now = time.remoteDate(time.now());
  return now.hour * 3600 >= TimeUtil::kResetSeconds ? now.day : now.day - 1;
}

int CrossArenaGrades::getRankSpace(int stage) const {
  const Value& days = row(stage)["RankSpace"];
  const int day = getTodayIsMatchOrderDay(), last = static_cast<int>(days.size());
  // Day 0 and days past the end of the list take its last entry: with 30 entries, day 0 and day 31
  // both read the 30th.
  return days.at(static_cast<std::size_t>((day < 1 || day > last ? last : day) - 1)).asInt();
}

int CrossArenaGrades::getPromoteCondition(int stage) const {
  if (stage == getTopGradeId()) return 0;
  // The row holds a share of today's places, not a place: 50 places and a share of 0.3 give 15.
  return static_cast<int>(floorFixed(getRankSpace(stage) * row(stage)["PromoteCondition"].number()));
}

int CrossArenaGrades::firstOf(int stage) const {
  int first = 1;
  for (int above = getTopGradeId(); above > stage; --above) first += getRankSpace(above);
  return first;
}

CrossArenaGrades::Place CrossArenaGrades::at(int place) const {
  if (place < 1) return {};
  int stage = getTopGradeId(), first = 1;
  // With 10 places in the top grade and 20 in the next, position 30 stops in the second grade as
  // place 20, and position 31 moves on to the third as place 1. The loop ends at grade 1 whatever
  // its size, so the lowest grade takes all positions that are left.
  for (int space = getRankSpace(stage); stage > 1 && place >= first + space; space = getRankSpace(stage)) {
    first += space;
    --stage;
  }
  return {stage, place - first + 1};
}

std::vector<CrossArenaGrades::Band> CrossArenaGrades::getBands(int stage, std::string_view field) const {
  std::vector<Band> bands;
  for (const Value& id : row(stage).record()[field].items()) {
    const auto band = _world.config().row<"RankReward">(id.text());
    if (band.isNull()) continue;
    const auto from = band["Rank"].at(0).asInt();
    bands.push_back({stage, from, band["Rank"].at(1).asInt(from), band["Reward"].text()});
  }
  return bands;
}

std::string CrossArenaGrades::getReward(Place place, std::string_view field) const {
  return rankRewardOf(_world, row(place.stage).record()[field], place.rank);
}

}  // namespace qel
