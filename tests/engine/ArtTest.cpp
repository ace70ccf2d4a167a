/*
 * Checks that names turn into pictures: icons, items, equipment and places of the scenery. Most
 * tests walk through a whole table or data file, paint each entry and measure the bitmap by its
 * ink or compare its pixels. A new entry in the data is thus covered without a change here.
 */
#include <gtest/gtest.h>

#include <map>

#include "engine/art/Art.h"
#include "engine/art/Drawing.h"
#include "engine/art/Icons.h"
#include "support/NotEmpty.h"
#include "support/Tables.h"

namespace qel {
namespace {

// Adds up the alpha bytes, every fourth byte from index 3. An opaque pixel counts as 1 and one
// with alpha 51 as 0.2, so the result is an area in pixels.
double inkOf(const Bitmap& bitmap) {
  double sum = 0;
  for (std::size_t i = 3; i < bitmap.pixels.size(); i += 4) sum += bitmap.pixels[i];
  return sum / 255;
}

TEST(Icons, EveryNameHasADrawingThatStaysTheSame) {
  for (const auto& [name, parts] : notEmpty(art::data("icons")["icons"]).members()) {
    // The pictures of seats and of the prologue are shown larger than icons.
    const float size = name.starts_with("seat") || name.starts_with("prologue") ? 64 : 24;
    EXPECT_GT(inkOf(art::paintIcon(name, size, 1)), 40) << name;
    EXPECT_EQ(art::drawingOf(name).size, (Size{64, 64})) << name << " is taken for something else";
  }
  // Unknown, empty and odd names must give a visible picture as well, and the same one each time
  // it is painted.
  for (const char* name :
       {"asset/items/IM_Cocoa2.png", "H002_E1", "img_nobody_knows.png", "", "a/b/..", "../../etc/passwd"}) {
    const Bitmap once = art::drawingOf(name).paint(1);
    EXPECT_GT(inkOf(once), 200) << name;
    EXPECT_EQ(once.pixels, art::drawingOf(name).paint(1).pixels) << name;
  }
  EXPECT_TRUE(art::drawingOf("asset/items/IM_Cocoa2.png").known);
  EXPECT_FALSE(art::drawingOf("img_nobody_knows.png").known);
}

TEST(Icons, EveryIconThatATableNamesHasADrawing) {
  for (const auto& [table, column] : {std::pair{"Item", "Icon"},
                                      {"Task", "TaskIcon"},
                                      {"ActivityMedalTask", "TaskIcon"},
                                      {"UnlockSystem", "Icon"},
                                      {"BeStrongerList", "Icon"},
                                      {"CombatCompare", "Icon"},
                                      {"HeritageHall", "Icon"}})
    for (const std::string& id : notEmpty(testConfig().getKeysOfTable(table))) {
      const std::string icon = testConfig().getRecordById(table, id)[column].text();
      EXPECT_TRUE(icon.empty() || art::drawingOf(icon).known) << table << " " << id << ": " << icon;
    }
}

TEST(Icons, QualityShowsInItemsOfOneFamily) {
  EXPECT_NE(art::paintIcon("IM_Cocoa2", 40, 1).pixels, art::paintIcon("IM_Cocoa4", 40, 1).pixels);
}

TEST(Icons, NoTwoItemsLookAlike) {
  for (const char* table : {"HeroEquipBase", "Item"}) {
    // The pixels are the key. If a picture is already there, emplace adds nothing and returns the
    // earlier entry, so other names the twin. The map is new for each table, so an item is not
    // compared with equipment.
    std::map<std::vector<std::uint8_t>, std::string> seen;
    for (const std::string& id : notEmpty(testConfig().getKeysOfTable(table))) {
      // Fragments of souls show an animal, and there are only four animals.
      if (id.starts_with("IM_FSoul")) continue;
      const Bitmap picture = art::paintIcon(id, 64, 1);
      EXPECT_GT(inkOf(picture), 300) << id;
      const auto [other, isNew] = seen.emplace(picture.pixels, id);
      EXPECT_TRUE(isNew) << id << " looks like " << other->second;
    }
  }
}

/// Colour-blind players confuse some of the colours, so shapes must differ, too.
TEST(Icons, MaterialsForEquipmentDifferInMoreThanColour) {
  // The index is the quality, which must be 0 to 6. Qualities with the same number count as one
  // colour: 3 and 4 both give 3, and 2 and 6 both give 2.
  constexpr int kSeenAs[] = {0, 1, 2, 3, 3, 5, 2};
  const auto cut = [](const Bitmap& picture) {
    std::string inkAndPaper;
    for (std::size_t i = 0; i < picture.pixels.size(); i += 4) {
      // The sum of the three colours runs from 0 to 765. A pixel of 60, 60 and 40 gives 160 and
      // becomes an x, from 170 on it is a dot, and a pixel that is not fully opaque is a blank.
      const int light = picture.pixels[i] + picture.pixels[i + 1] + picture.pixels[i + 2];
      inkAndPaper += picture.pixels[i + 3] < 255 ? ' ' : light < 170 ? 'x' : '.';
    }
    return inkAndPaper;
  };
  std::map<std::pair<int, std::string>, std::string> seen;
  for (const std::string& id : notEmpty(testConfig().getKeysOfTable("Item"))) {
    if (!id.starts_with("IM_QS") && !id.starts_with("IM_EquipUp")) continue;
    const std::int64_t quality = testConfig().row<"Item">(id)["Quality"].integer();
    // Two materials clash only if both the colour group and the cut are equal.
    const auto [other, isNew] = seen.emplace(std::pair(kSeenAs[quality], cut(art::paintIcon(id, 64, 1))), id);
    EXPECT_TRUE(isNew) << id << " looks like " << other->second;
  }
}

TEST(Scenery, EveryPlaceIsOpaqueFromTheSkyToTheFloor) {
  std::vector<std::string> names = {"M01", "M02", "nowhere", ""};
  for (const auto& [name, place] : notEmpty(art::data("places")["places"]).members()) names.emplace_back(name);
  for (const std::string& name : names) {
    for (const char* view : {"battle", "home", "dialogue", "map"}) {
      const art::Drawing whole = art::drawingOf("place:" + name + "/" + view);
      const Bitmap bitmap = whole.paint(0.2f);
      // If every pixel is opaque, the ink equals width times height. Gaps may add up to one pixel
      // at most.
      EXPECT_NEAR(inkOf(bitmap), bitmap.width * bitmap.height, 1) << name << " " << view;
    }
  }
  EXPECT_TRUE(art::drawingOf("asset/scene/bg_school.png").known);
  EXPECT_FALSE(art::drawingOf("asset/scene/bg02.jpg").known);
  for (const char* broken : {"place:", "place:/", "place:a", "place:court/battle/999"}) {
    EXPECT_GT(inkOf(art::drawingOf(broken).paint(0.1f)), 1) << broken;
  }
}

}  // namespace
}  // namespace qel
