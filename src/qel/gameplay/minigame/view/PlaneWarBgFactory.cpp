#include "qel/gameplay/minigame/view/PlaneWarBgFactory.h"

#include "common/Random.h"
#include "engine/widgets/Cutout.h"

namespace qel {
namespace {

constexpr float kGap = 8;
constexpr float kLongestWay = 20, kShortestWay = 10;  // seconds from edge to edge
constexpr Size kCloud{170, 66};

}  // namespace

PlaneWarBgFactory::PlaneWarBgFactory(Client& client, Node& view) : BaseWidget(client, view) {}

void PlaneWarBgFactory::move(float seconds, float width) {
  if (_clouds.empty()) addClouds(width, true);
  _waits += seconds;
  if (_waits >= kGap) addClouds(width, false);
  for (Cloud& cloud : _clouds)
    cloud.node->setPosition(cloud.node->position().x - cloud.speed * seconds, cloud.node->position().y);
  std::erase_if(_clouds, [](const Cloud& cloud) {
    if (cloud.node->position().x > -kCloud.width) return false;
    cloud.node->remove();
    return true;
  });
}

void PlaneWarBgFactory::addClouds(float width, bool everywhere) {
  _waits = 0;
  GeneralRandom& random = world().random();
  const auto between = [&](float least, float most) {
    return least + (most - least) * static_cast<float>(random.rand());
  };
  for (int count = everywhere ? 6 : random.random(1, 4); count > 0; --count) {
    Node& cloud = view().add(std::make_unique<Cutout>("kiteCloud"));
    const float way = between(kShortestWay, kLongestWay), near = kShortestWay / way;  // the quicker, the nearer
    cloud.setSize(kCloud).setScale(0.6f + 0.7f * near).setOpacity(90 + 110 * near);
    cloud.setPosition(everywhere ? between(0, width) : width + kCloud.width, between(60, 560));
    _clouds.push_back({&cloud, (width + 2 * kCloud.width) / way});
  }
}

}  // namespace qel
