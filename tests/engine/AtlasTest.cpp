#include "engine/Atlas.h"

#include <gtest/gtest.h>

#include "engine/DrawList.h"
#include "engine/widgets/Grain.h"

namespace qel {
namespace {

TEST(Atlas, PagesWithFewPicturesAreClosed) {
  const auto atlas = std::make_shared<Atlas>();
  const auto openPages = [&] {
    int open = 0;
    for (int i = 0; i < atlas->pageCount(); ++i) open += atlas->page(i).width > 0;
    return open;
  };
  std::vector<std::unique_ptr<Texture>> pictures;
  for (int i = 0; i < 60; ++i) {
    pictures.push_back(std::make_unique<Texture>(Size{400, 400}, [](float) { return Bitmap(400, 400); }));
    atlas->find(*pictures.back(), 1);
  }
  atlas->takeUploads();
  ASSERT_GT(openPages(), 2);

  // Only the first and the last picture are still used. The next frame paints the last one again, on the page of the
  // first.
  pictures.erase(pictures.begin() + 1, pictures.end() - 1);
  atlas->takeUploads();
  const int page = atlas->find(*pictures[0], 1).page;
  EXPECT_EQ(atlas->find(*pictures[1], 1).page, page);
  EXPECT_EQ(atlas->takeUploads().size(), 1u);
  EXPECT_EQ(openPages(), 1);
  // After that the picture stays on this page and is not painted again.
  atlas->find(*pictures[1], 1);
  EXPECT_TRUE(atlas->takeUploads().empty());
}

TEST(Atlas, ABackdropIsShownAsAWholeOnTheLargestScreens) {
  const auto atlas = std::make_shared<Atlas>();
  DrawList list(atlas);
  // As wide as scenery.
  const Size size{1520, 4};
  const auto texture = std::make_shared<Texture>(size, [&](float scale) {
    return Bitmap(static_cast<int>(size.width * scale), static_cast<int>(size.height * scale));
  });
  list.begin({1136, 639}, 3840, 2160);
  list.picture({texture, {0, 0, size.width, size.height}, size, {}}, {0, 0, size.width, size.height}, {}, {});
  const int page = list.steps().front().page;
  EXPECT_NEAR(list.corners()[1].u / 16.0, atlas->page(page).width, 1);

  Grain grain;
  grain.setAnchor({0, 0}).setSize({1386, 585});
  list.begin(grain.size(), 5120, 2160);
  grain.drawInParent(list, {}, {});
  for (std::size_t i = 0; i < list.corners().size(); i += 4) {
    const DrawList::Corner *left = &list.corners()[i], *right = left + 1;
    EXPECT_NEAR((right->u - left->u) / 16.0, right->x - left->x, 1) << "a pixel of grain for each of the screen";
  }
}

}  // namespace
}  // namespace qel
