/*
 * Checks that Vec2::angle gives signed degrees, positive when turning counterclockwise, while
 * Vec2::radian gives the same angle without its sign, and that the lengths of the two vectors
 * don't matter for either.
 */
#include "engine/Geometry.h"

#include <gtest/gtest.h>

namespace qel {
namespace {

TEST(Vec2, ComputesTheAngleBetweenTwoDirections) {
  const struct {
    Vec2 from, to;
    float degrees;
  } cases[] = {{{1, 0}, {0, 1}, 90},   {{0, 1}, {1, 0}, -90}, {{1, 0}, {-3, 3}, 135},        {{1, 0}, {-3, -3}, -135},
               {{1, 0}, {-2, 0}, 180}, {{2, 2}, {5, 5}, 0},   {{1, 0}, {100, 0.1f}, 0.0573f}};
  for (const auto& c : cases) {
    EXPECT_NEAR(Vec2::angle(c.from, c.to), c.degrees, 1e-3f) << c.to.x << " " << c.to.y;
    EXPECT_NEAR(Vec2::radian(c.from, c.to), std::abs(c.degrees) / 57.29578f, 1e-5f) << c.to.x << " " << c.to.y;
  }
}

}  // namespace
}  // namespace qel
