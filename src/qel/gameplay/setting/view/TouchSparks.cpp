/*
 * Keeps a list of short-lived sparks and draws them as small kite-shaped stars. A new touch adds a
 * spark and asks for updates; the updates age the sparks, drop the old ones and stop when the list
 * is empty, so an idle node costs no updates.
 */
#include "qel/gameplay/setting/view/TouchSparks.h"

#include <array>
#include <cmath>
#include <numbers>

#include "engine/Action.h"
#include "engine/Stage.h"
#include "qel/gameplay/setting/api.h"

namespace qel {

namespace {
constexpr float kSparkSeconds = 0.4f;
}

TouchSparks::TouchSparks(Client& client) : _client(client) {}

bool TouchSparks::onTouch(const Touch& touch) {
  if (touch.phase == Touch::Phase::Began && !_client.get<SettingSystem>().isTouchEffectOff()) {
    _sparks.push_back({fromWorld(touch.at)});
    needUpdates(true);
  }
  // The nodes below get the touch as well.
  return false;
}

void TouchSparks::update(float seconds) {
  for (Spark& spark : _sparks) spark.age += seconds;
  // A spark at exactly 0.4 seconds stays for one more frame, where its size is 0 and nothing can
  // be seen of it.
  std::erase_if(_sparks, [](const Spark& spark) { return spark.age > kSparkSeconds; });
  if (_sparks.empty()) needUpdates(false);
}

void TouchSparks::draw(Renderer& renderer, const Transform& world, const Look& look) {
  constexpr int kStars = 6;
  for (const Spark& spark : _sparks) {
    // The stars start fast, slow down and shrink to nothing. At 0.2 seconds share is 0.5, so the
    // reach is 8 + 26 * 0.875 = 30.75 and the size 2.75.
    const float share = spark.age / kSparkSeconds, reach = 8 + 26 * Ease::outCubic(share), size = 5.5f * (1 - share);
    std::array<Vertex, 4 * kStars> corners;
    std::array<std::uint16_t, 6 * kStars> indexes;
    for (std::uint16_t i = 0; i < kStars; ++i) {
      const float turn = (static_cast<float>(i) + 0.25f) * 2 * std::numbers::pi_v<float> / kStars;
      const Vec2 out{std::cos(turn), std::sin(turn)}, side{-out.y, out.x}, middle = spark.at + out * reach;
      const Color colour = Color::hex(i % 2 ? 0xFFC24A : 0xFFF6DF);
      corners[i * 4u] = {middle + out * (size * 1.6f), {}, colour};
      corners[i * 4u + 1] = {middle + side * (size * 0.6f), {}, colour};
      corners[i * 4u + 2] = {middle - out * size, {}, colour};
      corners[i * 4u + 3] = {middle - side * (size * 0.6f), {}, colour};
      // Two triangles share the line from the outer to the inner tip. Star 1 uses the corners 4,
      // 5, 6 and 4, 6, 7.
      constexpr std::uint16_t kKite[6] = {0, 1, 2, 0, 2, 3};
      for (std::uint16_t k = 0; k < 6; ++k) indexes[i * 6u + k] = static_cast<std::uint16_t>(i * 4 + kKite[k]);
    }
    renderer.mesh(nullptr, corners, indexes, world, look);
  }
}

}  // namespace qel
