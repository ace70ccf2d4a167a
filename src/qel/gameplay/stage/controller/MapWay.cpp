/*
 * Works out where the player goes on in a campaign and where points and stepping stones lie on the
 * map. The functions keep no state: they read the maps and points, whose indexes start at 1, and
 * return pointers to points that the campaign holds. stateOf() and firstPoint() carry the tests
 * that most of the searches build on.
 */
#include "qel/gameplay/stage/controller/MapWay.h"

#include <algorithm>

#include "qel/gameplay/stage/model/Stages.h"

namespace qel {

PointState stateOf(const BaseStagePoint& point) {
  // A victory is tested first, so a won point counts as passed whatever isUnlock() says.
  if (point.isPass()) return PointState::Passed;
  return point.isUnlock() ? PointState::Open : PointState::Locked;
}

BaseStagePoint* nextPoint(const BaseStageMap& map) {
  BaseStagePoint* last = nullptr;
  for (int i = 1; i <= map.getPointCount(); ++i) {
    BaseStagePoint* point = map.getPointByIndex(i);
    const PointState state = stateOf(*point);
    if (state == PointState::Open) return point;
    // Each won point replaces the one before: passed, passed, locked gives the second.
    if (state == PointState::Passed) last = point;
  }
  return last;
}

BaseStagePoint* nextLockedByLevel(const BaseStageMap& map) {
  // The first point not yet won decides, and later ones aren't looked at.
  for (int i = 1; i <= map.getPointCount() && map.isUnlock(); ++i)
    if (BaseStagePoint* point = map.getPointByIndex(i); !point->isPass()) return point->isUnlock() ? nullptr : point;
  return nullptr;
}

// With no map unlocked the count is 0, which is no valid index, so the first map is used.
BaseStageMap* nextMap(const BaseStage& stage) { return stage.getMapByIndex(std::max(1, stage.getUnlockMapCount())); }

namespace {

/// The first point of a campaign that `fits`.
template <class Fits>
BaseStagePoint* firstPoint(const BaseStage& stage, Fits fits) {
  for (int map = 1; map <= stage.getMapCount(); ++map)
    for (int i = 1; i <= stage.getMapByIndex(map)->getPointCount(); ++i)
      if (BaseStagePoint* point = stage.getMapByIndex(map)->getPointByIndex(i); fits(*point)) return point;
  return nullptr;
}

}  // namespace

bool isFinished(const BaseStage& stage) {
  // A campaign without points counts as finished.
  return !firstPoint(stage, [](const BaseStagePoint& point) { return !point.isPass(); });
}

StarCount starsOf(const BaseStage& stage) {
  StarCount stars;
  for (int map = 1; map <= stage.getMapCount(); ++map) {
    stars.held += stage.getMapByIndex(map)->getCurrentStarCount();
    stars.most += stage.getMapByIndex(map)->getTotalStarCount();
  }
  return stars;
}

BaseStagePoint* nextAfterMain(const Stages& stages) {
  const BaseStage& main = *stages.getStage(StageType::kMain);
  const BaseStage& elite = *stages.getStage(StageType::kElite);
  const auto open = [](const BaseStagePoint& point) { return !point.isPass() && point.isUnlock(); };
  const BaseStage& hard = *stages.getStage(StageType::kHard);
  for (const BaseStage* stage : {&elite, &hard})
    if (BaseStagePoint* next = stage->isUnlock() ? firstPoint(*stage, open) : nullptr) return next;
  const auto lacksStars = [](const BaseStagePoint& point) {
    return point.isPass() && point.getStarCount() < point.getTotalStarCount();
  };
  // Stars are sought in the main campaign before the elite one, and not in the hard one.
  BaseStagePoint* missing = firstPoint(main, lacksStars);
  return missing ? missing : firstPoint(elite, lacksStars);
}

std::vector<Vec2> spread(const std::vector<Vec2>& places, int points) {
  std::vector<Vec2> chosen;
  const auto count = static_cast<int>(places.size());
  // With 10 places, 4 points get places 2, 5, 7 and 10. With 2 places, 5 points get 1, 1, 1, 1 and
  // 2: the clamp lifts the zeros, and points share places. Without places the result is empty.
  for (int i = 1; i <= points && count > 0; ++i)
    chosen.push_back(places[static_cast<std::size_t>(std::clamp(i * count / points, 1, count) - 1)]);
  return chosen;
}

std::vector<Vec2> stonesBetween(Vec2 from, Vec2 to) {
  // Pixels between two stones, and from each point to the nearest stone.
  constexpr float kStep = 19, kApart = 36;
  const Vec2 way = to - from;
  const float length = way.length();
  // A length of 200 gives 128 / 19, cut to 6, plus 1: 7 stones. At 53 or less there are none, so
  // the division by length below never meets 0.
  const auto stones = static_cast<int>((length - 2 * kApart) / kStep) + 1;
  std::vector<Vec2> places;
  for (int i = 0; i < stones; ++i) {
    // Centres the row: at length 200 the 7 stones run from 43 to 157.
    const float t = 0.5f + (static_cast<float>(i) - static_cast<float>(stones - 1) / 2) * kStep / length;
    // The line of stones sags a little in the middle.
    places.push_back({from.x + way.x * t, from.y + way.y * t - 26 * t * (1 - t)});
  }
  return places;
}

}  // namespace qel
