// Measures what a frame costs up to the draw call, as ratios and in milliseconds. Run the release build on a quiet
// machine.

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
// Counts every call of the operator new below, whoever makes it. Readers compare two values, since
// it is never reset.
std::size_t allocations = 0;
}

// Replaces the allocation of the whole program, and so has to stand outside any namespace. The
// engine's allocations are thereby counted too.
void* operator new(std::size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
// The memory comes from malloc, so both forms of delete have to give it back with free.
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

using namespace qel;

namespace {

constexpr float kFrame = 1 / 30.0f;

/// The shortest of many runs, because other programs can only make a run longer.
double milliseconds(const std::function<void()>& frame) {
  double best = 1e9;
  for (int i = 0; i < 300; ++i) {
    const auto start = std::chrono::steady_clock::now();
    frame();
    best = std::min(best, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
  }
  return best;
}

// Draws the same 5000 turning rectangles as nodes and as a bare loop, so the ratio shows what the
// tree of nodes adds.
void sprites() {
  constexpr int kCount = 5000;
  // Lays out rows of 100: sprite 250 is in column 50 of row 2, at (550, 24).
  const auto place = [](int i) { return Vec2{static_cast<float>(i % 100) * 11, static_cast<float>(i / 100) * 12}; };
  const Picture picture = Pictures::icon("IM_Cocoa2", 24);

  Stage stage;
  std::vector<Node*> nodes;
  // The stage owns the sprites; these pointers hold only as long as it lives.
  for (int i = 0; i < kCount; ++i) nodes.push_back(&stage.root().make<Sprite>(picture).setPosition(place(i)));
  DrawList list(std::make_shared<Atlas>());
  float turn = 0;
  const auto draw = [&] {
    list.begin({1136, 640}, 1136, 640);
    stage.draw(list);
  };
  const double tree = milliseconds([&] {
    // The angle changes in every frame, so no corners from the frame before can be used again.
    turn += 1;
    for (Node* node : nodes) node->setRotation(turn);
    stage.step(kFrame);
    draw();
  });

  // For comparison the same rectangles without any nodes: one loop from an array of structs into one buffer.
  struct Quad {
    Vec2 position;
    float rotation = 0;
    Vec2 scale{1, 1};
    Size size{24, 24};
    Rect source{1, 1, 24, 24};
    std::uint32_t color = 0xFFFFFFFF;
  };
  std::vector<Quad> quads(kCount);
  for (int i = 0; i < kCount; ++i) quads[static_cast<std::size_t>(i)].position = place(i);
  // Allocated once outside the timed loop, with four corners for each rectangle.
  std::vector<DrawList::Corner> corners(kCount * 4);
  const double raw = milliseconds([&] {
    turn += 1;
    for (Quad& quad : quads) quad.rotation = turn;
    DrawList::Corner* corner = corners.data();
    for (const Quad& quad : quads) {
      const float angle = quad.rotation * std::numbers::pi_v<float> / 180;
      const float sine = std::sin(angle), cosine = std::cos(angle);
      // Half sizes, because the corners are turned around the middle of the rectangle.
      const float halfWidth = quad.size.width / 2 * quad.scale.x, halfHeight = quad.size.height / 2 * quad.scale.y;
      // At 90 degrees the point (12, 0) goes to (0, -12). Texture coordinates are stored in
      // sixteenths, so 25 becomes 400; anything from 4096 on would not fit into 16 bits.
      const auto put = [&](float x, float y, float u, float v) {
        *corner++ = {quad.position.x + cosine * x + sine * y, quad.position.y - sine * x + cosine * y,
                     static_cast<std::uint16_t>(u * 16), static_cast<std::uint16_t>(v * 16), quad.color};
      };
      const Rect& source = quad.source;
      put(-halfWidth, -halfHeight, source.x, source.top());
      put(halfWidth, -halfHeight, source.right(), source.top());
      put(halfWidth, halfHeight, source.right(), source.y);
      put(-halfWidth, halfHeight, source.x, source.y);
    }
  });
  std::printf("5,000 turning sprites: %.3f ms, raw corners %.3f ms, ratio %.2f (some 3)\n", tree, raw, tree / raw);

  // Now the stage's step turns the sprites instead of setRotation(): 360 degrees a second are 12
  // degrees a frame.
  for (Node* node : nodes) node->run(repeatForever(rotateBy(1, 360)));
  const double actions = milliseconds([&] {
    stage.step(kFrame);
    draw();
  });
  std::printf("  turned by actions: %.3f ms\n", actions);
}

void stillScreen() {
  Stage stage;
  // Each of the 20 rows is a node with 21 sprites and 3 labels, 25 nodes together. That makes the
  // 500 nodes and 60 texts in the printed line.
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
  // The first frames may allocate what later ones use again, so they run before the count is
  // taken.
  for (int i = 0; i < 3; ++i) frame();
  const std::size_t before = allocations;
  const double time = milliseconds(frame);
  // The 300 frames in the text are the runs of milliseconds(); the two numbers must change
  // together.
  std::printf(
      "500 nodes with 60 texts standing still: %.3f ms (at most 1), %zu allocations in 300 frames (none), %zu steps\n",
      time, allocations - before, list.steps().size());
}

}  // namespace

int main() {
  sprites();
  stillScreen();
}
