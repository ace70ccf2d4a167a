#include <gtest/gtest.h>

#include <map>

#include "qel/battle/extensions/PracticeBattle.h"
#include "qel/gameplay/practice/model/StagePractices.h"
#include "support/SimulatedPlayer.h"
#include "support/TestClient.h"

namespace qel {
namespace {

using TargetScore = std::function<double(const Unit&)>;

/// Aims at this hero first, and at the others by their danger.
TargetScore first(std::string hero) {
  return [=](const Unit& enemy) { return danger(enemy) + (enemy.data().proto == hero ? 1000 : 0); };
}
/// Aims at this hero last, and at the others by their danger.
TargetScore last(std::string hero) {
  return [=](const Unit& enemy) { return danger(enemy) - (enemy.data().proto == hero ? 1000 : 0); };
}
/// Aims at the enemies in the first lane.
double firstLane(const Unit& enemy) { return enemy.position().lane == 1; }

/// The way to play that the text of each riddle suggests. A riddle is a challenge that needs such a way.
const std::map<std::string, PlayStyle> kSuggestedWays{
    {"PMTEST_0508P01", {.targetScore = first("H020")}},
    {"PMTEST_0508P02", {.targetScore = last("H027")}},
    {"PMTEST_0508P03", {.targetScore = first("H028")}},
    {"PMTEST_0508P04", {.targetScore = first("H015")}},
    {"PMTEST_0508P05", {.targetScore = first("H031")}},
    {"PMTEST_0508P06", {.targetScore = danger}},
    {"PMTEST_0508P07", {.targetScore = first("H038")}},
    {"PMTEST_0508P08", {.targetScore = first("H030")}},
    {"PM02P02", {.targetScore = first("H052")}},
    {"PM02P04", {.targetScore = last("H027")}},
    {"PM02P06", {.firstCosts = {1, 3}}},
    {"PM03P02", {.targetScore = last("H021"), .playsUniques = false}},
    {"PM03P04", {.targetScore = firstLane}},
    {"PM04P02", {.reservedEnergy = 3000}},
    {"PM04P04", {.targetScore = first("H028")}},
    {"PM05P02", {.startEnergy = 1e9}},
    {"PM05P04", {.startEnergy = 8000, .early = 0, .good = 0}},
    {"PM06P02", {.targetScore = last("H037")}},
    {"PM06P04", {.early = 0, .good = 0, .targetScore = first("H031")}},
    {"PM07P02", {.targetScore = first("H224"), .firstCosts = {1, 3}}},
    {"PM07P03", {.targetScore = danger}},
    {"PM07P04", {.targetScore = last("H027")}},
};

/// The lent heroes of both sides are equally strong, so only the way to play decides.
TEST(Riddles, AreWonInTheSuggestedWayButNotByAutoPlay) {
  constexpr int kFights = 10;
  TestClient client;
  World& world = client.client().world();
  std::size_t riddles = 0;
  for (const StagePractices::Map& map : world.get<StagePractices>().maps())
    for (const auto& point : map.points) {
      // The last point of the first hall is a challenge and not a riddle.
      if (point->isTeach() || map.id == "PM01") continue;
      ASSERT_TRUE(kSuggestedWays.contains(point->getId())) << point->getId();
      ++riddles;
      int solved = 0, wonByAuto = 0;
      for (int fight = 1; fight <= kFights; ++fight) {
        const auto begin = [&] { return practiceBattle(world, point->getConfig(), "me"); };
        BattleSimulator suggested(begin(), {fight, fight + 100}), nearest(begin(), {fight, fight + 100});
        SimulatedPlayer(suggested, "me", kSuggestedWays.at(point->getId()), static_cast<unsigned>(fight))
            .playToTheEnd();
        solved += suggested.winners().front() == "me";
        nearest.input({.player = "me", .op = "Auto", .on = true});
        nearest.run();
        wonByAuto += nearest.winners().front() == "me";
      }
      EXPECT_GE(solved, 7) << point->getId() << " is not won in the suggested way";
      EXPECT_LE(wonByAuto, 5) << point->getId() << " is won by auto play, too";
    }
  EXPECT_EQ(riddles, kSuggestedWays.size());
}

}  // namespace
}  // namespace qel
