/*
 * Draws small trees of nodes into an offscreen window and compares single pixels with colours
 * worked out by hand. Most tests fill the fixture's root first and then ask for pixels, since the
 * first question takes the picture that answers all later ones. Others call the renderer directly
 * to learn whether it draws again and how many quads it sends, which a replaced graphics function
 * counts. The window is shared by all tests of the fixture, while each test has its own root. One
 * test needs no drawing and checks how the visible area follows the window's shape.
 */
#include <GLES3/gl3.h>
#include <dlfcn.h>
#include <gtest/gtest.h>

#include "engine/GlRenderer.h"
#include "engine/LayoutRules.h"
#include "engine/Texture.h"
#include "engine/Window.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"

namespace {
int drawnQuads = 0;
}

/// Replaces the graphics library's function to count the quads that are drawn.
extern "C" void glDrawElements(GLenum mode, GLsizei count, GLenum type, const void* indexes) {
  // The definition here is found before the library's, and RTLD_NEXT looks up the one that comes
  // after it. Calling glDrawElements by name would only call this function again.
  static const auto draw = reinterpret_cast<decltype(&glDrawElements)>(dlsym(RTLD_NEXT, "glDrawElements"));
  // A quad is two triangles and takes six indexes.
  drawnQuads += count / 6;
  draw(mode, count, type, indexes);
}

namespace qel {
namespace {

/// A picture of one colour, already premultiplied.
Picture singleColor(Size size, std::uint8_t r, std::uint8_t g, std::uint8_t b, std::uint8_t a) {
  // The lambda copies its values because the texture may ask for the bitmap after this function
  // has returned.
  auto texture = std::make_shared<Texture>(size, std::function<Bitmap()>([=] {
                                             Bitmap bitmap(static_cast<int>(size.width), static_cast<int>(size.height));
                                             for (std::size_t i = 0; i < bitmap.pixels.size(); i += 4) {
                                               bitmap.pixels[i] = r;
                                               bitmap.pixels[i + 1] = g;
                                               bitmap.pixels[i + 2] = b;
                                               bitmap.pixels[i + 3] = a;
                                             }
                                             return bitmap;
                                           }));
  return {texture, {0, 0, size.width, size.height}, size, {}};
}

// With the anchor in the lower left corner, x and y name the same corner from which Draw::at
// counts.
Sprite& addSprite(Node& parent, const Picture& picture, float x, float y) {
  Sprite& sprite = parent.make<Sprite>(picture);
  sprite.setAnchor({0, 0}).setPosition(x, y);
  return sprite;
}

struct Pixel {
  int r, g, b, a;
};

class Draw : public testing::Test {
 protected:
  /// The pixel at a point of a picture of 100 x 100, from the lower left.
  Pixel at(int x, int y) {
    // The tree is captured once, at the first call. Changes to the root after that don't appear in
    // later answers, so a test has to finish its tree before it asks for a pixel.
    if (_bitmap.empty())
      _bitmap = window().renderer().capture({100, 100}, 1,
                                            [this](Renderer& renderer) { root.drawInParent(renderer, {}, {}); });
    // The bitmap's rows begin at the top, with four bytes for a pixel. The point (10, 10) lies in
    // row 89, at byte (89 * 100 + 10) * 4 = 35640.
    const std::size_t i = static_cast<std::size_t>((99 - y) * 100 + x) * 4;
    return {_bitmap.pixels[i], _bitmap.pixels[i + 1], _bitmap.pixels[i + 2], _bitmap.pixels[i + 3]};
  }
  static Window& window() {
    // Made at the first use and kept for all tests, so whatever the renderer remembers passes from
    // one test to the next.
    static Window one({.width = 200, .height = 120, .offscreen = true});
    return one;
  }
  Node root;

 private:
  Bitmap _bitmap;
};

// A macro rather than a function, so that a failure points to the test that used it. The pixel is
// evaluated once, and each channel may be off by 2 because blending rounds.
#define EXPECT_PIXEL(pixel, red, green, blue, alpha) \
  do {                                               \
    const Pixel found = pixel;                       \
    EXPECT_NEAR(found.r, red, 2);                    \
    EXPECT_NEAR(found.g, green, 2);                  \
    EXPECT_NEAR(found.b, blue, 2);                   \
    EXPECT_NEAR(found.a, alpha, 2);                  \
  } while (false)

TEST_F(Draw, BlendsPremultipliedColours) {
  addSprite(root, singleColor({100, 100}, 0, 0, 200, 255), 0, 0);
  // Red with an opacity of one half.
  addSprite(root, singleColor({20, 20}, 128, 0, 0, 128), 0, 0);
  // Opaque red on a node with an opacity of one half.
  addSprite(root, singleColor({20, 20}, 200, 0, 0, 255), 20, 0).setOpacity(127.5f);
  addSprite(root, singleColor({20, 20}, 50, 50, 0, 255), 40, 0).setBlend(Blend::Add);
  addSprite(root, singleColor({20, 20}, 0, 0, 0, 255), 60, 0).setBlend(Blend::Erase);
  addSprite(root, singleColor({20, 20}, 255, 255, 255, 255), 80, 0).setBlend(Blend::Invert);
  // The blue below keeps 1 - 128/255 of its 200, which is 100. The red is added as it is, since it
  // is already multiplied by its alpha.
  EXPECT_PIXEL(at(10, 10), 128, 0, 100, 255);
  // The opacity halves all four channels of the sprite: 200 becomes 100, and its alpha of one half
  // lets half of the blue through.
  EXPECT_PIXEL(at(30, 10), 100, 0, 100, 255);
  EXPECT_PIXEL(at(50, 10), 50, 50, 200, 255);
  // Erase takes away what lies below in proportion to the sprite's alpha, including the alpha of
  // the backdrop. The sprite's own black doesn't matter.
  EXPECT_PIXEL(at(70, 10), 0, 0, 0, 0);
  // White inverts fully: 255 - 0, 255 - 0 and 255 - 200.
  EXPECT_PIXEL(at(90, 10), 255, 255, 55, 255);
}

TEST_F(Draw, ChangesColoursOfWholeTrees) {
  Node& gray = root.make<Node>();
  gray.setGray(true);
  addSprite(gray, singleColor({20, 20}, 255, 0, 0, 255), 0, 0);
  Node& dark = root.make<Node>();
  dark.setBrightness(-51);
  addSprite(dark, singleColor({20, 20}, 100, 50, 200, 255), 20, 0);
  Node& faded = root.make<Node>();
  faded.setColorTransform({{1, 1, 1, 0.5f}, {}});
  addSprite(faded, singleColor({20, 20}, 100, 50, 200, 255), 40, 0).setColor(Color::hex(0xFF00FF));
  // Gray weighs the channels by how bright they look; red counts for about 0.3, and 0.3 * 255 is
  // 76.
  EXPECT_PIXEL(at(10, 10), 76, 76, 76, 255);
  // Brightness is added to each channel: 100 - 51 = 49 and 200 - 51 = 149, while 50 - 51 stops at
  // 0.
  EXPECT_PIXEL(at(30, 10), 49, 0, 149, 255);
  // The sprite's colour removes the green, then the parent's transform halves the alpha. The
  // picture is premultiplied, so red and blue are halved as well.
  EXPECT_PIXEL(at(50, 10), 50, 0, 100, 128);
}

TEST_F(Draw, CutsByMasksAndClips) {
  struct Masked : Node {
    bool inverted = false;
    Rect hole;
    // The shape is drawn between beginMask and useMask, and the children between useMask and
    // endMask. The inner node runs through the same steps while the outer mask is still in use, so
    // both have to let a pixel through.
    void drawTree(Renderer& renderer, const Transform& world, const Look& look) override {
      static const Picture white = singleColor({8, 8}, 255, 255, 255, 255);
      renderer.beginMask(inverted);
      renderer.picture(white, hole, world, look);
      renderer.useMask();
      Node::drawTree(renderer, world, look);
      renderer.endMask();
    }
  };
  const Picture red = singleColor({100, 100}, 255, 0, 0, 255);
  Masked& outer = root.make<Masked>();
  outer.hole = {0, 0, 50, 100};
  Masked& inner = outer.make<Masked>();
  inner.inverted = true;
  inner.hole = {0, 0, 100, 50};
  addSprite(inner, red, 0, 0);
  struct Clipped : Node {
    void drawTree(Renderer& renderer, const Transform& world, const Look& look) override {
      renderer.pushClip({60, 60, 10, 10}, world);
      Node::drawTree(renderer, world, look);
      renderer.popClip();
    }
  };
  addSprite(root.make<Clipped>(), red, 0, 0);
  // The outer mask keeps the left half, and the inverted inner one keeps what lies outside the
  // lower half. Only the upper left quarter remains of the first sprite.
  EXPECT_PIXEL(at(25, 75), 255, 0, 0, 255);
  EXPECT_PIXEL(at(25, 25), 0, 0, 0, 0);
  EXPECT_PIXEL(at(75, 75), 0, 0, 0, 0);
  // This red comes from the clipped sprite, which shows only from 60 to 70 in both directions. The
  // masks would have cut this point.
  EXPECT_PIXEL(at(65, 65), 255, 0, 0, 255);
}

TEST_F(Draw, NodesDrawnBehindLieDirectlyInFrontOfTheBackdrop) {
  struct Backdrop : Sprite {
    explicit Backdrop(const Picture& picture) : Sprite(picture) {}
    void draw(Renderer& renderer, const Transform& world, const Look& look) override {
      Sprite::draw(renderer, world, look);
      // Marks the place in the drawing order into which everything drawn behind is put later.
      renderer.backdropEnds();
    }
  };
  struct Thread : Sprite {
    explicit Thread(const Picture& picture) : Sprite(picture) {}
    void draw(Renderer& renderer, const Transform& world, const Look& look) override {
      renderer.beginBehind();
      Sprite::draw(renderer, world, look);
      renderer.endBehind();
    }
  };
  root.make<Backdrop>(singleColor({100, 100}, 0, 0, 255, 255)).setAnchor({0, 0});
  addSprite(root, singleColor({100, 20}, 255, 0, 0, 255), 0, 60);
  root.make<Thread>(singleColor({10, 100}, 0, 255, 0, 255)).setAnchor({0, 0});
  root.make<Thread>(singleColor({10, 100}, 0, 255, 0, 255)).setAnchor({0, 0}).setPosition(50, 0);
  // The threads come last in the tree, yet the red bar from 60 to 80 covers them. Above and below
  // it they show in front of the blue.
  EXPECT_PIXEL(at(5, 70), 255, 0, 0, 255);
  EXPECT_PIXEL(at(5, 30), 0, 255, 0, 255);
  EXPECT_PIXEL(at(55, 70), 255, 0, 0, 255);
  EXPECT_PIXEL(at(55, 90), 0, 255, 0, 255);
  EXPECT_PIXEL(at(30, 30), 0, 0, 255, 255);
}

TEST_F(Draw, APictureMayKeepItsShape) {
  Sprite& wide = addSprite(root, singleColor({40, 20}, 255, 255, 255, 255), 0, 50);
  const auto rules = std::make_shared<LayoutRules>();
  rules->keepsShape = true;
  wide.setLayoutRules(rules);
  wide.setSize({20, 40});
  // A picture of 40 x 20 fits into the node of 20 x 40 as 20 x 10. Centred at height 70, it covers
  // 65 to 75 and leaves 60 empty.
  EXPECT_EQ(at(10, 70).a, 255);
  EXPECT_EQ(at(10, 60).a, 0) << "the picture stays twice as wide as high";
}

TEST_F(Draw, KeepsBordersOfNineSlices) {
  Picture card = singleColor({9, 9}, 0, 0, 0, 255);
  card.texture = std::make_shared<Texture>(Size{9, 9}, std::function<Bitmap()>([] {
                                             Bitmap bitmap(9, 9);
                                             for (int y = 0; y < 9; ++y)
                                               for (int x = 0; x < 9; ++x) {
                                                 // The outer three pixels on each side are red and
                                                 // the 3 x 3 in the middle are green.
                                                 const bool border = x < 3 || y < 3 || x > 5 || y > 5;
                                                 std::uint8_t* pixel =
                                                     &bitmap.pixels[static_cast<std::size_t>(y * 9 + x) * 4];
                                                 pixel[border ? 0 : 1] = pixel[3] = 255;
                                               }
                                             return bitmap;
                                           }));
  card.insets = {3, 3, 3, 3};
  addSprite(root, card, 10, 10).setSize({80, 40});
  // The card covers 10 to 90 across and 10 to 50 upwards, and its border stays 3 wide. Plain
  // stretching would make the left border almost 27 wide, so the point at 16 would be red.
  EXPECT_PIXEL(at(11, 30), 255, 0, 0, 255);
  EXPECT_PIXEL(at(16, 30), 0, 255, 0, 255);
  EXPECT_PIXEL(at(84, 46), 0, 255, 0, 255);
  EXPECT_PIXEL(at(50, 48), 255, 0, 0, 255);
}

TEST_F(Draw, DrawsIntoAPartOfTheWindowAndOnlyWhatHasChanged) {
  addSprite(root, singleColor({100, 100}, 255, 0, 0, 255), 0, 0);
  Sprite& moving = addSprite(root, singleColor({10, 10}, 0, 255, 0, 255), 0, 0);
  GlRenderer& renderer = window().renderer();
  const auto draw = [&] {
    // The scene of 100 x 100 goes into a part of the window that starts at (60, 10). The result
    // tells whether anything had to be drawn.
    return renderer.draw({100, 100}, {60, 10, 100, 100}, [this](Renderer& to) { root.drawInParent(to, {}, {}); });
  };
  // The bitmap read back is as large as that part, with its rows from the top. The red background
  // has no green, so this channel shows only the moving sprite.
  const auto green = [&](std::size_t x, std::size_t y) { return renderer.read().pixels[((99 - y) * 100 + x) * 4 + 1]; };
  EXPECT_TRUE(draw());
  EXPECT_EQ(renderer.read().pixels[0], 255);
  EXPECT_FALSE(draw()) << "nothing has changed";
  moving.setPosition(70, 70);
  EXPECT_TRUE(draw());
  EXPECT_EQ(green(5, 5), 0) << "the sprite is gone from its old place";
  EXPECT_EQ(green(75, 75), 255);
}

TEST_F(Draw, OnlyQuadsInChangedAreasAreDrawnAgain) {
  constexpr int kRow = 10;
  const Picture tile = singleColor({10, 10}, 255, 0, 0, 255);
  std::vector<Sprite*> tiles;
  // The tiles of the upper half have different blends, so each is drawn in a step of its own.
  for (int i = 0; i < kRow * kRow; ++i) {
    // Tiles of 10 stand 40 apart, so no changed area touches a neighbour.
    tiles.push_back(&addSprite(root, tile, static_cast<float>(i % kRow) * 40, static_cast<float>(i / kRow) * 40));
    if (i >= kRow * kRow / 2) tiles.back()->setBlend(i % 2 ? Blend::Multiply : Blend::Normal);
  }
  const auto quads = [&] {
    drawnQuads = 0;
    window().renderer().draw({400, 400}, {0, 0, 400, 400}, [this](Renderer& to) { root.drawInParent(to, {}, {}); });
    return drawnQuads;
  };
  EXPECT_EQ(quads(), kRow * kRow);
  for (const int corner : {0, kRow - 1, kRow * (kRow - 1), kRow * kRow - 1})
    tiles[static_cast<std::size_t>(corner)]->setOpacity(100);
  // Two corners lie in the lower half and two among the tiles with alternating blends. Each of
  // them costs one quad, and the other 96 tiles cost nothing.
  EXPECT_EQ(quads(), 4);
}

TEST(ScreenFit, FollowsTheShapeOfTheWindow) {
  // The visible area is at least 1136 x 640 and grows in one direction with the window, up to 1386
  // wide or 852 high. For 1280 x 800 the height is 1136 * 800 / 1280 = 710, while 2340 x 1080
  // would need 1386.7 and stops at 1386.
  const struct {
    int width, height;
    float visibleWidth, visibleHeight;
  } cases[] = {
      // Exactly 16 : 9 keeps the height.
      {1920, 1080, 1137.78f, 640}, {2340, 1080, 1386, 640}, {2048, 1536, 1136, 852},
      {1280, 800, 1136, 710},      {1136, 640, 1136, 640},  {1000, 3000, 1136, 852},
  };
  for (const auto& one : cases) {
    const ScreenFit fit = ScreenFit::of(one.width, one.height);
    EXPECT_NEAR(fit.visible.width, one.visibleWidth, 0.1f) << one.width;
    EXPECT_NEAR(fit.visible.height, one.visibleHeight, 0.1f) << one.width;
  }
  // The 852 visible units fill 750 of the 3000 pixels, which leaves 1125 on either side.
  EXPECT_GT(ScreenFit::of(1000, 3000).y, 1000) << "dark bars above and below";
}

TEST_F(Draw, TheQualityNotchesOfASmallCellStayInsideIt) {
  constexpr int kLeft = 20, kSide = 38;
  Cell& cell = root.make<Cell>(static_cast<float>(kSide));
  cell.setQuality(5);
  cell.setAnchor({0, 0}).setPosition(kLeft, kLeft);
  const auto isLight = [this](int x) { return at(x, kLeft + kSide - 4).b > 180; };
  // Shows that the row really crosses a notch. Otherwise the loop below would also pass for a cell
  // that draws none.
  EXPECT_TRUE(isLight(kLeft + 8));
  for (int x = kLeft + kSide; x < 80; ++x) EXPECT_FALSE(isLight(x)) << x;
}

}  // namespace
}  // namespace qel
