#include <gtest/gtest.h>

#include <algorithm>

#include "protocol/ResultCode.h"
#include "protocol/ladder.h"
#include "protocol/mailbox.h"
#include "qel/gameplay/ladder/model/LadderGrade.h"
#include "server/TestServer.h"
#include "support/Calendar.h"

namespace qel {
namespace {

using namespace protocol::ladder;

class LadderSeasonTest : public TestServer {
 protected:
  /// The player's standing after a login and a look at the Ladder.
  LadderStanding standing() {
    ask(kRequestPlayerInfo, "{}");
    ask(kSeason, "{}");
    return readFields<LadderStanding>(player().at(kInfo));
  }
};

/// A new season lowers everybody by two grades. A date that jumps back and forth must not do that.
TEST_F(LadderSeasonTest, AWrongDateChangesNobodysGrade) {
  LadderStanding best = standing();
  best.grade = best.best = 7;
  best.score = LadderGrade(world(), 7).lowestScore() + 20;
  best.played = true;
  change(kAnn, [&](PlayerData& data) { data.set(kInfo, writeFields(best)); });
  for (const double days : {28.0, -60.0}) {
    const auto grades = shiftDateBackAndForth(clock, days, [&] {
      server->poll();
      return standing().grade;
    });
    for (std::size_t back = 1; back < grades.size(); back += 2) EXPECT_EQ(grades[back], 7) << days;
  }
  EXPECT_EQ(standing().score, best.score);
  clock.advance(28 * 86400);
  server->poll();
  EXPECT_EQ(standing().season, best.season + 1);
  EXPECT_EQ(standing().grade, 5);
  EXPECT_EQ(standing().best, 5) << "which this season will pay, also without another climb";
}

/// The player visits on a wrong date, and then doesn't come until the season is over.
TEST_F(LadderSeasonTest, EachSeasonPaysThoughThePlayerWasInALaterOneOnAWrongDate) {
  constexpr double kSeason = 28 * 86400;
  const auto play = [&] {
    standing();
    change(kAnn, [](PlayerData& data) { data.set(kInfo + std::string(".played"), true); });
  };
  const auto prizes = [&] {
    const Value mails = ask(protocol::mailbox::kAllMails.opcode)["data"]["mails"];
    return std::ranges::count_if(
        mails.items(), [](const Value& one) { return one["mail"].text().find("Mail_RTPK") != std::string::npos; });
  };
  play();
  clock.advance(kSeason);
  play();
  EXPECT_EQ(prizes(), 1);
  shiftDate(clock, -kSeason);
  EXPECT_EQ(standing().season, 1);
  shiftDate(clock, kSeason);
  clock.advance(kSeason);
  EXPECT_EQ(standing().season, 3);
  EXPECT_EQ(prizes(), 2);
}

}  // namespace
}  // namespace qel
