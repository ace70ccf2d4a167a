#include <gtest/gtest.h>

#include "engine/art/Art.h"
#include "engine/art/Drawing.h"
#include "engine/art/Icons.h"

namespace qel {
namespace {

double inkOf(const Bitmap& bitmap) {
  double sum = 0;
  for (std::size_t i = 3; i < bitmap.pixels.size(); i += 4) sum += bitmap.pixels[i];
  return sum / 255;
}

TEST(Icons, EveryNameGetsAPictureThatStaysTheSame) {
  for (const auto& [name, parts] : art::data("icons")["icons"].members()) {
    EXPECT_GT(inkOf(art::paintIcon(name, 24, 1)), 40) << name;
  }
  for (const char* name : {"asset/items/IM_Cocoa2.png", "H002_E1", "img_nobody_knows.png", "", "a/b/..", "../../etc/passwd"}) {
    const Bitmap once = art::drawingOf(name).paint(1);
    EXPECT_GT(inkOf(once), 200) << name;
    EXPECT_EQ(once.pixels, art::drawingOf(name).paint(1).pixels) << name;
  }
  EXPECT_TRUE(art::drawingOf("asset/items/IM_Cocoa2.png").known);
  EXPECT_FALSE(art::drawingOf("img_nobody_knows.png").known);
}

TEST(Icons, QualityShowsInItemsOfOneFamily) {
  EXPECT_NE(art::paintIcon("IM_Cocoa2", 40, 1).pixels, art::paintIcon("IM_Cocoa4", 40, 1).pixels);
}

}  // namespace
}  // namespace qel
