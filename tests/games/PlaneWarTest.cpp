/*
 * Plays whole plane games with a simulated pilot and checks the scores, the playing time and some
 * rules for guns and lives. fly() gives game and pilot the same seed, then alternates steer() and
 * advance() until the game is over; with a pilot, each advance lasts one reaction time, so a slow
 * player decides less often. The pilot reads bullets and enemies from the controller and acts on
 * it only through drag(). The last two tests set up their waves or guns by hand instead.
 */
#include "qel/gameplay/minigame/model/plane/PlaneWarController.h"

#include <gtest/gtest.h>

#include <cmath>

#include "games/PlayerSkill.h"
#include "support/Tables.h"

namespace qel {
namespace {

MiniPlanePoint settings() { return readMiniPlanePoint(testConfig(), "PlanePoint_Club"); }

/// A simulated player who decides anew after each reaction time and overlooks some things. He flies to the height that
/// is safest and where most can be hit or collected.
class SimulatedFlyer {
 public:
  SimulatedFlyer(const PlayerSkill& skill, int seed) : _skill(skill), _seed(seed) {}

  void steer(PlaneWarController& flight) {
    ++_look;
    double best = 1e9, wanted = flight.player().y;
    for (double y = 120; y <= 560; y += 20) {
      // One hit costs 20, while the best target brings only 6, so a target alone doesn't tempt him
      // into a hit that he sees. The way costs 0.02 per unit: 100 units cost 2.
      const double price = danger(flight, y) + attraction(flight, y) + std::abs(y - flight.player().y) * 0.02;
      if (price < best) best = price, wanted = y;
    }
    flight.drag((180 - flight.player().x) / 1.3, (wanted - flight.player().y) / 1.3);
  }

 private:
  // The answer changes with each look, so a thing missed now may be seen next time, but within one
  // look it is the same for all heights. Number 1, seed 1 and look 1 give 21963, so 0.963: seen.
  bool sees(int number) const { return (number * 7919 + _seed * 10473 + _look * 3571) % 1000 / 1000.0 > overlooks(); }
  double overlooks() const { return _skill.reaction > 0.4 ? 0.30 : _skill.reaction > 0.25 ? 0.13 : 0.04; }

  /// Whether a thing meets the player on his way to the height `y`.
  static bool meets(PlanePlace from, double y, PlanePlace it, PlanePlace speed, double beside, double above) {
    // Only his height changes in this forecast, by at most 900 units a second, so 180 units take
    // 0.2 seconds.
    for (double time = 0; time <= 1.2; time += 0.04) {
      const double way = std::clamp(y - from.y, -900 * time, 900 * time);
      if (std::abs(it.x + speed.x * time - from.x) < beside && std::abs(it.y + speed.y * time - from.y - way) < above)
        return true;
    }
    return false;
  }
  /// How dangerous it is to fly to the height `y`: 20 for each thing that would hit the player.
  double danger(const PlaneWarController& flight, double y) const {
    double sum = 0;
    for (const auto& bullet : flight.bullets())
      if (!bullet.ours && sees(bullet.number) && meets(flight.player(), y, bullet.place, bullet.speed, 40, 52))
        sum += 20;
    // Enemies are expected to fly straight to the left; the wave of their way is left out.
    for (const auto& enemy : flight.enemies())
      if (enemy->hurtsFlyer() && sees(enemy->number()) &&
          meets(flight.player(), y, enemy->place(), {-enemy->config().way.speed, 0}, enemy->kind().width * 0.28 + 26,
                enemy->kind().height * 0.28 + 42))
        sum += 20;
    return sum;
  }
  /// How attractive the height `y` is, as a negative number that lowers its danger.
  double attraction(const PlaneWarController& flight, double y) const {
    double best = 0;
    for (const auto& enemy : flight.enemies()) {
      const double ahead = enemy->place().x - flight.player().x;
      if (ahead < 40 || enemy->place().x > 1136) continue;
      const double beside = std::abs(enemy->place().y - y);
      const double worth = enemy->hurtsFlyer() ? 4 + (enemy->hp() > 20 ? 2 : 0) : ahead < 300 ? 5 : 2;
      // Only the best target counts, and its worth fades to nothing at 160 units: 5 at a distance
      // of 80 gives -2.5.
      best = std::min(best, -worth * std::max(1 - beside / 160, 0.0));
    }
    return best;
  }
  const PlayerSkill& _skill;
  int _seed, _look = 0;
};

struct Flown {
  double score = 0, seconds = 0;
  bool won = false;
};
Flown fly(const PlayerSkill* skill, int seed) {
  static const MiniPlanePoint point = settings();
  PlaneWarController flight(point, seed);
  SimulatedFlyer pilot(skill ? *skill : kFair, seed);
  while (!flight.isOver()) {
    if (skill) pilot.steer(flight);
    flight.advance(skill ? skill->reaction : 0.1);
  }
  return {static_cast<double>(flight.getScore()), flight.getPlayTime(), flight.isWin()};
}

TEST(PlaneWar, ClumsyFairAndGoodPlayersReachThePlannedScores) {
  const auto score = [](const PlayerSkill& skill) {
    return medianOf(60, [&](int seed) { return fly(&skill, seed).score; });
  };
  const double clumsy = score(kClumsy), fair = score(kFair), good = score(kGood);
  EXPECT_NEAR(clumsy, 900, 200);
  EXPECT_NEAR(fair, 1130, 250);
  EXPECT_NEAR(good, 1845, 300);
}

TEST(PlaneWar, AlwaysEnds) {
  EXPECT_NEAR(fly(nullptr, 1).seconds, 23, 8) << "a player who does nothing";
  for (int seed = 1; seed <= 20; ++seed) EXPECT_LE(fly(&kGood, seed).seconds, 97);
}

TEST(PlaneWar, TouchedThingsImproveTheGunAndScoreAndAHitLowersTheGun) {
  MiniPlanePoint point = settings();
  point.waves = {{.at = 0, .enemy = "Plane_Balloon", .count = 1},
                 {.at = 0, .enemy = "Plane_Gold", .count = 1},
                 {.at = 20, .enemy = "Plane_Big", .count = 1}};
  for (auto& [id, enemy] : point.enemies) enemy.appearPlace = {52, 52}, enemy.way.wave.clear();
  PlaneWarController flight(point, 1);
  // Stops before the wave at 20, so the big enemy can't have lowered the gun yet.
  flight.advance(12);
  EXPECT_EQ(flight.gun(), 2) << "the balloon has improved the gun";
  EXPECT_EQ(flight.getRewardIds().at("R_Kite_Gold"), 1);
  EXPECT_EQ(flight.getScore(), 10);
  while (flight.lives() == point.lives && !flight.isOver()) flight.advance(0.1);
  EXPECT_EQ(flight.gun(), 1);
  EXPECT_TRUE(flight.isSafe());
}

TEST(PlaneWar, GunsFireByTheirOwnIntervals) {
  // The first shot comes after 500 + 100 ms, at step 6. Then 300 and 100 take turns: 9, 10, 13, 14
  // and so on. The second gun would add steps if its type let it fire.
  PlaneGun gun{.factor = {.delayTime = {100, 300}, .beginDelayTime = 500}}, silent{.type = "STILL"};
  silent.factor.delayTime = {10};
  const std::vector<PlaneGun> guns{gun, silent};
  PlayerBulletFactory factory(guns);
  std::vector<int> shots;
  for (int step = 1; step <= 20; ++step)
    if (!factory.fire(0.1).empty()) shots.push_back(step);
  EXPECT_EQ(shots, (std::vector<int>{6, 9, 10, 13, 14, 17, 18}));
}

}  // namespace
}  // namespace qel
