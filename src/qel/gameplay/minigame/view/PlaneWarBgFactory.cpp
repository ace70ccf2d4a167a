/*
 * Scrolls the background of the kite fight. The constructor binds the rows and adds the leaves;
 * after that `move` drives everything by the seconds it is given. Leaves are reused for good,
 * while clouds are made in groups and removed once they have left on the left.
 */
#include "qel/gameplay/minigame/view/PlaneWarBgFactory.h"

#include <cmath>

#include "common/Random.h"
#include "engine/widgets/Cutout.h"

namespace qel {
namespace {

// Seconds until new clouds come.
constexpr float kGap = 8;
// Seconds that a cloud takes from edge to edge.
constexpr float kLongestWay = 20, kShortestWay = 10;
constexpr Size kCloud{170, 66};
// The speed of each row of houses in pixels a second, the farthest row first.
constexpr float kRowSpeeds[] = {14, 30, 56, 110};
constexpr int kLeaves = 7;

}  // namespace

PlaneWarBgFactory::PlaneWarBgFactory(Client& client, Node& view) : BaseWidget(client, view) {
  for (std::size_t row = 1; row <= std::size(kRowSpeeds); ++row)
    _rows.emplace_back(child("row_" + std::to_string(row)));
  addLeaves();
}

void PlaneWarBgFactory::move(float seconds, float width) {
  for (std::size_t row = 0; row < _rows.size(); ++row) _rows[row].run(-kRowSpeeds[row] * seconds);
  moveLeaves(seconds, width);
  // With no cloud in the window, as on the first call, six are spread over it at once instead of
  // drifting in one by one.
  if (_clouds.empty()) addClouds(width, true);
  _sinceClouds += seconds;
  if (_sinceClouds >= kGap) addClouds(width, false);
  for (const Drifting& cloud : _clouds)
    cloud.node->setPosition(cloud.node->position().x - cloud.speed * seconds, cloud.node->position().y);
  // A cloud's position is its left limit here: only at -170 or less is the node removed, together
  // with the entry that points to it.
  std::erase_if(_clouds, [](const Drifting& cloud) {
    if (cloud.node->position().x > -kCloud.width) return false;
    cloud.node->remove();
    return true;
  });
}

void PlaneWarBgFactory::addLeaves() {
  for (int i = 0; i < kLeaves; ++i) {
    Node& leaf = view().add(std::make_unique<Cutout>("kiteLeaf"), 10);
    leaf.setSize({30, 16}).setScale(0.7f + 0.1f * static_cast<float>(i % 4)).setOpacity(190);
    leaf.setPosition(170.0f * static_cast<float>(i), 0);
    // Since 3 and 7 share no factor, the seven leaves get seven different speeds: 130, 196, 262,
    // 174, 240, 152 and 218.
    _leaves.push_back({&leaf, 130 + 22 * static_cast<float>(i * 3 % kLeaves)});
  }
}

/// Leaves sink and rise on their way, and come in again on the right.
void PlaneWarBgFactory::moveLeaves(float seconds, float width) {
  constexpr float kEdge = 40;
  _time += seconds;
  for (std::size_t i = 0; i < _leaves.size(); ++i) {
    Node& leaf = *_leaves[i].node;
    const float swing = std::sin(_time * 1.7f + static_cast<float>(i) * 1.9f);
    const float x = leaf.position().x - _leaves[i].speed * seconds;
    // The height is worked out anew from the index and the time, so the swing never adds up into a
    // drift.
    leaf.setPosition(x < -kEdge ? width + kEdge : x, 120 + 66 * static_cast<float>(i) + 34 * swing);
    leaf.setRotation(50 * swing);
  }
}

void PlaneWarBgFactory::addClouds(float width, bool everywhere) {
  _sinceClouds = 0;
  GeneralRandom& random = world().random();
  const auto between = [&](float least, float most) {
    return least + (most - least) * static_cast<float>(random.rand());
  };
  for (int count = everywhere ? 6 : random.random(1, 4); count > 0; --count) {
    Node& cloud = view().make<Cutout>("kiteCloud");
    // Quicker clouds look nearer: larger and less transparent.
    const float way = between(kShortestWay, kLongestWay), near = kShortestWay / way;
    // A way of 20 seconds gives `near` 0.5, scale 0.95 and opacity 70; 10 seconds give 1, 1.3 and
    // 120.
    cloud.setSize(kCloud).setScale(0.6f + 0.7f * near).setOpacity(20 + 100 * near);
    cloud.setPosition(everywhere ? between(0, width) : width + kCloud.width, between(60, 560));
    // The way includes one cloud's width beyond either edge, so a window 1000 wide crossed in 10
    // seconds needs a speed of 134.
    _clouds.push_back({&cloud, (width + 2 * kCloud.width) / way});
  }
}

}  // namespace qel
