/*
 * Checks how files and pictures get from disk or from the painter to the screen: names that must
 * stay inside a folder, damaged images, sheets of pictures, and painting in the worker. A picture
 * is requested on this thread, painted by the worker and handed over in a step of the stage or by
 * Pictures::deliver. Tests therefore call Worker::finish first and deliver afterwards, which makes
 * the order of events predictable. What the draw list uploads to its atlas shows whether a sketch,
 * the full picture or nothing was painted.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>

#include "common/File.h"
#include "common/Worker.h"
#include "engine/DrawList.h"
#include "engine/ImageFile.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"
#include "engine/Texture.h"
#include "engine/WritableFolder.h"
#include "engine/widgets/ScratchCover.h"

namespace qel {
namespace {

// Gives each test an empty folder and removes it afterwards. The process id in its name keeps test
// processes that run at the same time apart.
class Files : public testing::Test {
 protected:
  Files() : root((std::filesystem::temp_directory_path() / ("qel-files-" + std::to_string(getpid()))).string()) {
    std::filesystem::create_directories(root);
  }
  ~Files() override { std::filesystem::remove_all(root); }
  std::string root;
};

TEST_F(Files, NoNameLeadsOutOfTheFolder) {
  const WritableFolder folder(root + "/inside");
  // Only the root exists so far, so writing has to create "inside" and "story" by itself.
  EXPECT_TRUE(folder.write("story/chapter_1.json", "{}"));
  EXPECT_EQ(folder.read("story/chapter_1.json"), "{}");
  EXPECT_EQ(folder.list("story"), std::vector<std::string>{"chapter_1.json"});
  for (const char* name :
       {"../outside", "/etc/passwd", "story/../../outside", "story//x", "", ".", "a\\..\\b", ".hidden"}) {
    EXPECT_FALSE(folder.write(name, "x")) << name;
    EXPECT_FALSE(folder.path(name)) << name;
  }
  // Two of the names above would have led to this file.
  EXPECT_FALSE(std::filesystem::exists(root + "/outside"));
}

TEST_F(Files, BrokenImagesAreNotRead) {
  const std::string file = root + "/picture.png";
  Bitmap bitmap(3, 2);
  // A colour of 100 with an alpha of 200 is premultiplied, but PNG stores plain colours. It is
  // written as about 127 and multiplied again when read, hence the tolerance of 1 below.
  bitmap.pixels[0] = 100;
  bitmap.pixels[3] = 200;
  ASSERT_TRUE(writePng(file, bitmap));
  EXPECT_EQ(imageSize(file), (Size{3, 2}));
  const auto read = readImage(file);
  ASSERT_TRUE(read);
  EXPECT_NEAR(read->pixels[0], 100, 1) << "premultiplied again";

  using namespace std::string_literals;
  // A PNG begins with 8 bytes of signature and a header chunk of 25 bytes, so the length of the
  // second chunk stands at byte 33.
  std::string endless = *readFile(file);
  // The length of the second chunk, 1.2 GB: the decoder would wait for them for minutes.
  endless.replace(33, 4, "GGGG");
  // A GIF, to show that other formats are refused too. The suffix s keeps the zero bytes, at the
  // first of which a plain C string would end.
  const std::string gif = "GIF89a\1\0\1\0\x80\0\0\0\0\0\xFF\xFF\xFF,\0\0\0\0\1\0\1\0\0\2\2D\1\0;"s;
  for (const std::string& other : {endless, gif}) {
    ASSERT_TRUE(writeFile(root + "/other", other));
    EXPECT_FALSE(imageSize(root + "/other"));
    EXPECT_FALSE(readImage(root + "/other"));
  }

  // Thirty bytes end within the header chunk. After that come an empty file and a folder in place
  // of a file.
  std::filesystem::resize_file(file, 30);
  EXPECT_FALSE(readImage(file));
  std::filesystem::resize_file(file, 0);
  EXPECT_FALSE(readImage(file));
  EXPECT_FALSE(imageSize(file));
  EXPECT_FALSE(readImage(root));
}

TEST_F(Files, PicturesOfAFolderMayLieInOneSheet) {
  const std::string before = dataPath("");
  // Draw one picture before the folder changes, because drawings need the art data.
  Pictures::get("asset/props/tall.png");
  std::filesystem::create_directories(root + "/asset");
  ASSERT_TRUE(writePng(root + "/asset/packed.png", Bitmap(64, 32)));
  // "wide" reaches exactly to the edge, 16 + 48 = 64, while "outside" would end at 76.
  ASSERT_TRUE(writeFile(root + "/asset/packed.sheet.json", R"({"picture": "asset/packed.png", "frames": {
    "tall": [0, 0, 16, 32], "wide": [16, 0, 48, 20], "outside": [60, 0, 16, 16]}})"));
  // The folder changes only after the last ASSERT, because one that fails leaves the test and
  // would skip the way back.
  setDataFolder(root);
  const Picture tall = Pictures::get("asset/packed/tall.png"), wide = Pictures::get("asset/packed/wide.png");
  const Picture outside = Pictures::get("asset/packed/outside.png");
  setDataFolder(before);
  EXPECT_EQ(tall.size, (Size{16, 32}));
  EXPECT_EQ(wide.area, (Rect{16, 0, 48, 20}));
  EXPECT_EQ(wide.texture, tall.texture);
  EXPECT_NE(outside.texture, tall.texture) << "a picture outside of its sheet is drawn by its kind instead";
}

TEST(Pictures, ArePreparedInTheWorkerAndReportedInTheNextFrame) {
  Stage stage;
  int answers = 0;
  // A failure counts 100, so the sum of 2 means that both pictures came and both were good.
  Pictures::prepare("art/grain.png", [&](bool good) { answers += good ? 1 : 100; });
  Pictures::prepare("asset/items/IM_Cocoa2.png", [&](bool good) { answers += good ? 1 : 100; });
  Worker::finish();
  // The worker is done, but callbacks run on this thread and wait for the next step.
  EXPECT_EQ(answers, 0);
  stage.step(0);
  EXPECT_EQ(answers, 2);
  EXPECT_TRUE(Pictures::get("art/grain.png").texture->isReady(1));
  EXPECT_FALSE(Pictures::exists("../../etc/passwd"));
}

TEST(Pictures, AFailingCallbackDoesntLeaveOtherPicturesWaiting) {
  Stage stage;
  Pictures::prepare("asset/items/IM_Cocoa3.png", [](bool) { throw std::runtime_error("a screen falls over"); });
  Pictures::prepare("asset/items/IM_Cocoa4.png");
  EXPECT_TRUE(Pictures::arePainting());
  Worker::finish();
  EXPECT_THROW(stage.step(0), std::runtime_error);
  // The exception leaves the step, yet the second picture must count as finished. Otherwise
  // whoever waits for arePainting would wait for ever.
  EXPECT_FALSE(Pictures::arePainting());
}

TEST(Pictures, LargeOnesAreSketchesUntilTheWorkerHasPaintedThem) {
  using SlowTextures = DrawList::SlowTextures;
  const auto atlas = std::make_shared<Atlas>();
  DrawList list(atlas);
  // Draws one picture in a new frame and returns the width of the widest bitmap that this added to
  // the atlas. The uploads are taken out each time, so 0 means that nothing new was painted.
  const auto paintedWidth = [&](const Picture& picture, SlowTextures slowTextures, float scale = 1) {
    list.begin({1136, 640}, static_cast<int>(1136 * scale), static_cast<int>(640 * scale), slowTextures);
    list.picture(picture, {0, 0, picture.size.width, picture.size.height}, {}, {});
    int width = 0;
    for (const Atlas::Upload& upload : atlas->takeUploads()) width = std::max(width, upload.bitmap.width);
    return static_cast<float>(width);
  };
  const Picture watched = Pictures::get("place:louding/map"), photographed = Pictures::get("place:Bar/map");
  const Picture waiting = Pictures::get("place:school/map"), small = Pictures::icon("IM_Cocoa2", 30);
  // These first drawings also order the full pictures from the worker. The order of all following
  // checks matters, because each depends on what the atlas already holds.
  for (const Picture& picture : {watched, photographed})
    EXPECT_LT(paintedWidth(picture, SlowTextures::ShowSketch), picture.size.width / 3);
  EXPECT_EQ(paintedWidth(photographed, SlowTextures::PaintAtOnce), photographed.size.width)
      << "a screenshot shows no sketches";
  EXPECT_EQ(paintedWidth(watched, SlowTextures::ShowSketch), 0) << "the sketch is painted once";
  EXPECT_FALSE(Pictures::arePainting()) << "curtains don't wait for pictures that are shown as sketches";
  EXPECT_EQ(paintedWidth(waiting, SlowTextures::ShowNothing), 0) << "nobody sees a sketch behind closed curtains";
  EXPECT_TRUE(Pictures::arePainting());
  // A small picture is painted at once in its full size, without a sketch.
  EXPECT_GE(paintedWidth(small, SlowTextures::ShowSketch), 30);
  // First waits until the worker is done, then hands its pictures over on this thread.
  const auto deliver = [] {
    Worker::finish();
    Pictures::deliver();
  };
  deliver();
  EXPECT_FALSE(Pictures::arePainting());
  EXPECT_EQ(paintedWidth(waiting, SlowTextures::ShowNothing), waiting.size.width);
  // The window has changed its size while the worker was painting. The picture in the old size is still better than the
  // sketch.
  EXPECT_EQ(paintedWidth(watched, SlowTextures::ShowSketch, 1.25f), watched.size.width);
  deliver();
  // The drawing before asked for the larger size, which is now there.
  EXPECT_EQ(paintedWidth(watched, SlowTextures::ShowSketch, 1.25f), watched.size.width * 1.25f);
}

TEST(Pictures, ArePaintedWhenDrawnIfTheWorkerHasFailed) {
  int tries = 0;
  const Picture torn = Pictures::bake("torn", {400, 400}, [&](float scale) {
    // Counts only attempts at full size, since a sketch would come with another scale. The first
    // of them fails.
    if (scale == 1 && ++tries == 1) throw std::runtime_error("there is no memory left");
    return Bitmap(static_cast<int>(400 * scale), static_cast<int>(400 * scale));
  });
  DrawList list(std::make_shared<Atlas>());
  for (int frame = 0; frame < 3; ++frame) {
    list.begin({1136, 640}, 1136, 640, DrawList::SlowTextures::ShowNothing);
    list.picture(torn, {0, 0, 400, 400}, {}, {});
    Worker::finish();
    Pictures::deliver();
  }
  // The first frame's attempt fails in the worker, the second succeeds, and the third frame uses
  // its result.
  EXPECT_EQ(tries, 2);
  // Four corners are one quad: the list holds only the last frame, and the picture is in it.
  EXPECT_EQ(list.corners().size(), 4u);
}

TEST(Pictures, AreFreedAtTheSecondChanceWhenNobodyHoldsThem) {
  // A weak pointer watches the texture without holding it, so it doesn't affect the result.
  std::weak_ptr<Texture> texture = Pictures::icon("IM_Cocoa2", 33).texture;
  Pictures::freeUnused();
  EXPECT_FALSE(texture.expired()) << "it may have been loaded ahead";
  // Asking again returns the same texture. While it is held, two rounds of cleaning don't free it.
  Picture shown = Pictures::icon("IM_Cocoa2", 33);
  Pictures::freeUnused();
  Pictures::freeUnused();
  EXPECT_EQ(shown.texture, texture.lock());
  shown.texture.reset();
  Pictures::freeUnused();
  Pictures::freeUnused();
  EXPECT_TRUE(texture.expired());
}

TEST(ScratchCover, KnowsWhatIsRubbedAway) {
  Stage stage;
  ScratchCover& cover = stage.root().make<ScratchCover>(Pictures::get("art/grain.png"), Size{100, 40}, 20);
  cover.setAnchor({0, 0});
  const float none = cover.cleared();
  EXPECT_EQ(none, 0);
  stage.touch({1, Touch::Phase::Began, {0, 30}});
  stage.touch({1, Touch::Phase::Moved, {100, 30}});
  stage.touch({1, Touch::Phase::Ended, {100, 30}});
  // A stroke 20 wide along the height of 30 clears 20 to 40, half of the cover. The tolerance
  // allows for a coarse count.
  EXPECT_NEAR(cover.cleared(), 0.5f, 0.08f);
  cover.rub({0, 10}, {100, 10});
  // Overlaps the other two strokes, so no strip is left between them.
  cover.rub({0, 20}, {100, 20});
  EXPECT_GT(cover.cleared(), 0.95f);
}

}  // namespace
}  // namespace qel
