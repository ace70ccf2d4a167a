// The second half of the campaign: each day has something new, and all stars can be won by automatic play.
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "config/ConfigReader.h"
#include "support/FairTeam.h"
#include "support/Tables.h"

namespace qel {
namespace {

const std::set<std::string> kLateChapters = {"M07", "M08", "M09", "M10"};

/// A team of the recommended strength wins a quarter to a half of its battles with all stars. That is often enough for
/// players who try again, and seldom enough that playing by hand is worth it.
TEST(LateChapters, CanBeWonByAutoAtTheRecommendedStrength) {
  constexpr int kFights = 8;
  FairTeam team(testConfig(), testStrings());
  std::map<std::string, int> fights, won, allStars;
  for (const std::string& id : testConfig().getKeysOfTable("StagePoint")) {
    const Value& point = testConfig().getRecordById("StagePoint", id);
    const std::string map = point["Map"].text();
    if (!kLateChapters.contains(map) || point["PointType"].view() == "HIDE") continue;
    for (int seed = 1; seed <= kFights; ++seed) {
      const FairTeam::Fight fight = team.fight(point, seed);
      ++fights[map];
      won[map] += fight.won;
      allStars[map] += fight.stars == static_cast<int>(point["StarCondition"].size());
    }
  }
  for (const std::string& map : kLateChapters) {
    EXPECT_GE(won[map], 0.75 * fights[map]) << map;
    EXPECT_GE(allStars[map], 0.25 * fights[map]) << map;
    EXPECT_LE(allStars[map], 0.5 * fights[map]) << map;
  }
}

/// For a player who pays nothing and comes twice a day.
TEST(LateChapters, EachDayOpensSomething) {
  // The player's level at the end of each day until the last point is won. tool-campaign has computed these numbers.
  constexpr int kLevels[] = {17, 20, 22, 23, 24, 25, 26, 27, 28, 29, 29, 30, 31, 31, 32, 33, 33, 34, 34, 35, 35};
  ConfigReader& config = testConfig();
  const auto open = [&](int day) {
    const int level = kLevels[day - 1];
    int count = 0;
    for (const std::string& id : config.getKeysOfTable("StagePoint"))
      count += config.getDataByNameIdAndKey("StagePoint", id, "OpenLevel").integer() <= level;
    for (const std::string& id : config.getKeysOfTable("UnlockSystem"))
      count += config.getDataByNameIdAndKey("UnlockSystem", id, "Condition")["LEVEL"].integer() <= level;
    for (const std::string& id : config.getKeysOfTable("StagePracticePoint")) {
      const Value& needed = config.getDataByNameIdAndKey("StagePracticePoint", id, "UnlockCondition");
      count += needed["LEVEL"].integer() <= level && needed["REGISTER"].integer() <= day - 1;
    }
    return count;
  };
  for (int day = 6; day <= static_cast<int>(std::size(kLevels)); ++day)
    EXPECT_GT(open(day), open(day - 1)) << "nothing new on day " << day;
}

}  // namespace
}  // namespace qel
