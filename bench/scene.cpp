// What a frame costs us up to the draw call, as ratios and in milliseconds. Run the release build on a quiet machine.

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <new>
#include <numbers>

#include "engine/Action.h"
#include "engine/DrawList.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"

namespace {
std::size_t allocations = 0;
}

void* operator new(std::size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

using namespace qel;

namespace {

constexpr float kFrame = 1 / 30.0f;

/// The best of many runs: the machine's other work only ever adds.
double milliseconds(const std::function<void()>& frame) {
  double best = 1e9;
  for (int i = 0; i < 300; ++i) {
    const auto start = std::chrono::steady_clock::now();
    frame();
    best = std::min(best, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
  }
  return best;
}

void sprites() {
  constexpr int kCount = 5000;
  const auto place = [](int i) { return Vec2{static_cast<float>(i % 100) * 11, static_cast<float>(i / 100) * 12}; };
  const Picture picture = Pictures::icon("IM_Cocoa2", 24);

  Stage stage;
  std::vector<Node*> nodes;
  for (int i = 0; i < kCount; ++i) nodes.push_back(&stage.root().make<Sprite>(picture).setPosition(place(i)));
  DrawList list(std::make_shared<Atlas>());
  float turn = 0;
  const auto draw = [&] {
    list.begin({1136, 640}, 1136, 640);
    stage.draw(list);
  };
  const double tree = milliseconds([&] {
    turn += 1;
    for (Node* node : nodes) node->setRotation(turn);
    stage.step(kFrame);
    draw();
  });

  std::vector<DrawList::Corner> corners(kCount * 4);
  const double raw = milliseconds([&] {
    turn += 1;
    const float angle = turn * std::numbers::pi_v<float> / 180;
    for (int i = 0; i < kCount; ++i) {
      const float sine = std::sin(angle + static_cast<float>(i) * 1e-9f),
                  cosine = std::cos(angle + static_cast<float>(i) * 1e-9f);
      const Vec2 at = place(i);
      DrawList::Corner* corner = &corners[static_cast<std::size_t>(i) * 4];
      const auto put = [&](int c, float x, float y, std::uint16_t u, std::uint16_t v) {
        corner[c] = {at.x + cosine * x + sine * y, at.y - sine * x + cosine * y, u, v, 0xFFFFFFFF};
      };
      put(0, -12, -12, 16, 400);
      put(1, 12, -12, 400, 400);
      put(2, 12, 12, 400, 16);
      put(3, -12, 12, 16, 16);
    }
  });
  std::printf("5,000 turning sprites: %.3f ms, raw corners %.3f ms, ratio %.2f (at most 1.5)\n", tree, raw, tree / raw);

  for (Node* node : nodes) node->run(repeatForever(rotateBy(1, 360)));
  const double actions = milliseconds([&] {
    stage.step(kFrame);
    draw();
  });
  std::printf("  turned by actions: %.3f ms\n", actions);
}

void stillScreen() {
  Stage stage;
  for (int panel = 0; panel < 20; ++panel) {
    Node& row = stage.root().make<Node>();
    row.setAnchor({0, 0}).setPosition(10, static_cast<float>(panel) * 30);
    for (int i = 0; i < 21; ++i)
      row.make<Sprite>(Pictures::icon("IM_Cocoa2", 24)).setPosition(static_cast<float>(i) * 26, 12);
    for (int i = 0; i < 3; ++i) {
      TextStyle style{.size = 18, .outlineWidth = 1};
      row.make<Label>("Lantern oil x 120", style).setPosition(650 + static_cast<float>(i) * 160, 12);
    }
  }
  DrawList list(std::make_shared<Atlas>());
  const auto frame = [&] {
    stage.step(kFrame);
    list.begin({1136, 640}, 1136, 640);
    stage.draw(list);
  };
  for (int i = 0; i < 3; ++i) frame();
  const std::size_t before = allocations;
  const double time = milliseconds(frame);
  std::printf(
      "500 nodes with 60 texts standing still: %.3f ms (at most 1), %zu allocations in 300 frames (none), %zu steps\n",
      time, allocations - before, list.steps().size());
}

}  // namespace

int main() {
  sprites();
  stillScreen();
}
