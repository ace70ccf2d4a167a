/*
 * Checks how ArenaSeasons turns passing time into steps that are told. The fixture gives it two
 * callbacks that write step and season number into one string; after() moves the clock, empties
 * that string and asks for the season, so a test reads just what the last stretch of time brought.
 */
#include "server/features/arena/ArenaSeasons.h"

#include "server/TestServer.h"

namespace qel {
namespace {

constexpr std::int64_t kDay = 86400;

class ArenaSeasonTest : public TestServer {
 protected:
  void follow() {
    seasons = std::make_unique<ArenaSeasons>(
        server->game(), ArenaSeasons::Rules{.id = "test",
                                            .table = "ArenaSeason",
                                            .first = "AS_1",
                                            .begins = [this](const ArenaSeason& one) { told("begins", one); },
                                            .rests = [this](const ArenaSeason& one) { told("rests", one); }});
  }
  void told(const char* step, const ArenaSeason& season) {
    steps += step + std::to_string(season.number) + " ";
  }
  std::string after(std::int64_t seconds) {
    clock.advance(static_cast<double>(seconds));
    steps.clear();
    seasons->now();
    return steps;
  }
  std::unique_ptr<ArenaSeasons> seasons;
  std::string steps;
};

TEST_F(ArenaSeasonTest, EachStepComesOnceWhateverTheClockDoes) {
  follow();
  EXPECT_EQ(after(0), "begins1 ");
  const ArenaSeason first = seasons->now();
  EXPECT_EQ(first.rests - first.begins, 7 * kDay);
  EXPECT_EQ(first.ends - first.rests, kDay);
  EXPECT_EQ(after(5 * kDay), "");
  EXPECT_FALSE(seasons->resting());
  EXPECT_EQ(after(2 * kDay), "rests1 ");
  EXPECT_TRUE(seasons->resting());
  // A second object over the same game has to go on from what the first one left there.
  follow();
  EXPECT_EQ(after(0), "") << "it is stored";
  EXPECT_EQ(after(kDay), "begins2 ");
  EXPECT_EQ(seasons->now().id, "AS_2");
  // Seasons take eight days, so day 28 lies in the fourth, which began on day 24; the third is
  // passed over without a word.
  EXPECT_EQ(after(20 * kDay), "rests2 begins4 ") << "nobody fought while the server was off";
  EXPECT_EQ(after(100 * 8 * kDay), "rests4 begins104 ");
}

}  // namespace
}  // namespace qel
