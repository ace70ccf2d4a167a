/*
 * Checks what a canvas paints by measuring alpha. A test draws a shape in white, takes the bitmap
 * and compares its ink with the area known from geometry, or reads single pixels with alphaAt.
 */
#include "engine/Canvas.h"

#include <gtest/gtest.h>

namespace qel {
namespace {

int alphaAt(const Bitmap& bitmap, int x, int y) {
  return bitmap.pixels[static_cast<std::size_t>(y * bitmap.width + x) * 4 + 3];
}

/// The painted area in pixels.
double inkOf(const Bitmap& bitmap) {
  double sum = 0;
  for (std::size_t i = 3; i < bitmap.pixels.size(); i += 4) sum += bitmap.pixels[i];
  return sum / 255;
}

TEST(Canvas, CoversExactlyWhatTheShapeCovers) {
  Canvas canvas({0, 0, 20, 20});
  // The shape reaches from x 2.5 to 12.5 and from y 3 to 7.25. Column 2 is half covered, so 127.5
  // becomes 128, and row 7 is covered by a quarter, so 63.75 becomes 64. The area is 10 * 4.25 =
  // 42.5.
  canvas.fill(Outline::rectangle({2.5f, 3, 10, 4.25f}, 0), Color::hex(0xFFFFFF));
  const Bitmap bitmap = canvas.take();
  EXPECT_EQ(alphaAt(bitmap, 2, 4), 128);
  EXPECT_EQ(alphaAt(bitmap, 5, 4), 255);
  EXPECT_EQ(alphaAt(bitmap, 5, 7), 64);
  EXPECT_EQ(alphaAt(bitmap, 13, 4), 0);
  EXPECT_NEAR(inkOf(bitmap), 42.5, 0.2);
}

TEST(Canvas, CutsShapesAtItsBorders) {
  const auto ink = [](const Outline& shape) {
    Canvas canvas({0, 0, 20, 20});
    canvas.fill(shape, Color::hex(0xFFFFFF));
    return inkOf(canvas.take());
  };
  EXPECT_NEAR(ink(Outline::rectangle({-1000, -1000, 2000, 2000}, 0)), 400, 0.5);
  // A diamond around the whole canvas.
  EXPECT_NEAR(ink({{{-20, 10, 0}, {10, -20, 0}, {40, 10, 0}, {10, 40, 0}}, {}}), 400, 0.5);
  // The border of the canvas cuts the sloping side.
  EXPECT_NEAR(ink({{{-10, 0, 0}, {10, 0, 0}, {10, 20, 0}}, {}}), 150, 0.5);
  // Inside the canvas the height falls from 20 at x 10 to 10 at x 20, so 10 * 15 = 150 is left.
  EXPECT_NEAR(ink({{{10, 0, 0}, {30, 0, 0}, {10, 20, 0}}, {}}), 150, 0.5);
  // Half of the circle is inside, and 64 * pi / 2 is about 100.5.
  EXPECT_NEAR(ink(Outline::oval({20, 10}, 8, 8)), 100.5, 2);
  EXPECT_EQ(ink(Outline::rectangle({25, 0, 10, 10}, 0)), 0);
  EXPECT_EQ(ink(Outline::rectangle({-25, 0, 10, 10}, 0)), 0);
  EXPECT_EQ(ink({}), 0);
}

TEST(Canvas, LinesAndOutlinesHaveTheirWidthWhicheverWayTheyRun) {
  const Outline clockwise{{{10, 10, 0}, {30, 10, 0}, {30, 30, 0}, {10, 30, 0}}, {}};
  const Outline counter{{{10, 10, 0}, {10, 30, 0}, {30, 30, 0}, {30, 10, 0}}, {}};
  for (const Outline& shape : {clockwise, counter}) {
    Canvas stroked({0, 0, 40, 40});
    stroked.stroke(shape, 4, Color::hex(0xFFFFFF));
    // The line lies half outside and half inside the square: 24 * 24 - 16 * 16 = 320, or a little
    // less if the corners are round.
    EXPECT_NEAR(inkOf(stroked.take()), 4 * 80 - 4, 5);
    Canvas grown({0, 0, 40, 40});
    grown.silhouette(shape, 3, Color::hex(0xFFFFFF));
    EXPECT_NEAR(inkOf(grown.take()), 26 * 26, 10);
    EXPECT_EQ(shape.grown(3).bounds(), (Rect{7, 7, 26, 26}));
  }
}

TEST(Canvas, BlurKeepsTheAmountOfInk) {
  Canvas canvas({0, 0, 60, 60});
  canvas.blur(Outline::rectangle({20, 20, 20, 20}, 0), 8, Color::hex(0xFFFFFF));
  const Bitmap bitmap = canvas.take();
  EXPECT_NEAR(inkOf(bitmap), 400, 12);
  // The edge at x 20 is soft now: ink has spread out to column 17 and is missing in column 21.
  EXPECT_GT(alphaAt(bitmap, 17, 30), 20);
  EXPECT_LT(alphaAt(bitmap, 21, 30), 230);
}

}  // namespace
}  // namespace qel
