/*
 * Packs the bitmaps of textures into large shared pages and gives oversized or repeating ones a
 * page of their own. Placing a texture paints it or takes its prepared bitmap, reserves an area
 * and queues an upload, which waits until takeUploads hands over the queue. The texture's spot
 * remembers its page by index and returns the area when it is destroyed. Each page keeps a list of
 * free rectangles, which reserve cuts up and release joins again, and counts its users and pixels
 * to decide when it can close.
 */
#include "engine/Atlas.h"

#include <algorithm>
#include <cstring>

namespace qel {
namespace {

constexpr int kPixels = Atlas::kPageSize * Atlas::kPageSize;

// A width of 0 marks a closed slot, which openPage may fill again.
bool isOpen(const Atlas::Page& page) { return page.shared && page.width > 0; }

/// A border without colour keeps neighbours apart and gives turned pictures soft edges.
Bitmap bordered(const Bitmap& bitmap) {
  Bitmap result(bitmap.width + 2, bitmap.height + 2);
  const std::size_t row = static_cast<std::size_t>(bitmap.width) * 4;
  for (int y = 0; y < bitmap.height; ++y)
    std::memcpy(&result.pixels[static_cast<std::size_t>((y + 1) * result.width + 1) * 4],
                &bitmap.pixels[static_cast<std::size_t>(y) * row], row);
  return result;
}

Bitmap whiteSquare() {
  Bitmap white(Atlas::kWhite, Atlas::kWhite);
  std::ranges::fill(white.pixels, std::uint8_t{255});
  return white;
}

}  // namespace

// Holds the atlas weakly, so a spot that outlives it releases nothing. Width and height include
// the border of a shared spot, while x and y point inside it.
Texture::Spot::~Spot() {
  if (const auto owner = atlas.lock()) owner->release(page, {x, y, width, height});
}

const Texture::Spot& Atlas::place(const Texture& texture, float scale) {
  Bitmap bitmap;
  // A prepared bitmap serves once, and only if it isn't stale and was made for this scale or is
  // fixed.
  if (!texture._prepared.empty() && !texture._stale && (texture._fixed || texture._preparedScale == scale))
    bitmap = std::move(texture._prepared);
  else
    bitmap = texture.paint(scale);
  texture._prepared = {};
  texture._stale = false;
  if (bitmap.empty() || bitmap.width <= 0 || bitmap.height <= 0) bitmap = Bitmap(1, 1);

  const bool alone = texture._repeats || bitmap.width + 2 > kPageSize / 2 || bitmap.height + 2 > kPageSize / 2;
  // Must come before the border is added, which makes the bitmap two pixels wider and higher.
  const float density = texture.density(bitmap, scale);
  if (!alone) bitmap = bordered(bitmap);

  auto spot = std::make_unique<Texture::Spot>();
  spot->width = bitmap.width;
  spot->height = bitmap.height;
  spot->density = density;
  spot->scale = scale;
  // A texture that is painted again at the same size keeps its place.
  const Texture::Spot* old = texture._spot.get();
  if (old && old->in == this && old->width == bitmap.width && old->height == bitmap.height && !isClosing(*old)) {
    texture._spot->density = density;
    texture._spot->scale = scale;
    // The old x and y of a shared spot lie inside its border, so the upload starts one pixel
    // before them on both axes.
    const int border = alone ? 0 : 1;
    _uploads.push_back({old->page, old->x - border, old->y - border, std::move(bitmap)});
    return *old;
  }
  if (alone) {
    spot->page = openPage(bitmap.width, bitmap.height, false, texture._repeats);
  } else {
    int found = -1;
    for (int i = 0; i < pageCount() && found < 0; ++i) {
      Page& page = _pages[static_cast<std::size_t>(i)];
      if (page.shared && !page.closing && reserve(page, bitmap.width, bitmap.height, spot->x, spot->y)) found = i;
    }
    if (found < 0) {
      found = openPage(kPageSize, kPageSize, true, false);
      reserve(_pages[static_cast<std::size_t>(found)], bitmap.width, bitmap.height, spot->x, spot->y);
    }
    spot->page = found;
  }
  // Looked up only now, because openPage may add to the pages and so invalidate an earlier
  // reference.
  Page& page = _pages[static_cast<std::size_t>(spot->page)];
  ++page.used;
  page.pixels += bitmap.width * bitmap.height;
  _uploads.push_back({spot->page, spot->x, spot->y, std::move(bitmap)});
  if (!alone) {
    ++spot->x;
    ++spot->y;
  }
  spot->in = this;
  spot->atlas = weak_from_this();
  // The new area is already counted here. If dropping the old spot releases the last other area on
  // the same page, the page still has a user and isn't reset.
  texture._spot = std::move(spot);
  return *texture._spot;
}

std::vector<Atlas::Upload> Atlas::takeUploads() {
  // Gives up pages that are almost empty. The few textures that outlive a scene would keep one open for each scene.
  const auto roomy = std::ranges::find_if(
      _pages, [](const Page& page) { return isOpen(page) && !page.closing && page.pixels < kPixels / 2; });
  // Only pages after the first one that is less than half full can start closing, and only if they
  // lost a texture since the last call. A closing page gets no new textures, so it empties as its
  // spots go.
  for (auto page = roomy; page != _pages.end(); ++page)
    page->closing |= page != roomy && isOpen(*page) && page->hasFreedRoom && page->pixels < kPixels / 16;
  for (Page& page : _pages) page.hasFreedRoom = false;
  return std::exchange(_uploads, {});
}

int Atlas::whitePage(int preferred) {
  const auto isWhite = [this](int place) { return isOpen(page(place)) && !page(place).closing; };
  if (preferred < pageCount() && isWhite(preferred)) return preferred;
  for (int i = 0; i < pageCount(); ++i)
    if (isWhite(i)) return i;
  return openPage(kPageSize, kPageSize, true, false);
}

int Atlas::openPage(int width, int height, bool shared, bool repeats) {
  // Closed slots are reused and never erased, because spots and uploads refer to pages by index.
  auto page = std::ranges::find_if(_pages, [](const Page& known) { return known.width == 0; });
  if (page == _pages.end()) page = _pages.insert(_pages.end(), Page{});
  *page = {width, height, shared, repeats};
  const int index = static_cast<int>(page - _pages.begin());
  if (shared) {
    // The two rectangles cover all but the white square in the corner: the full width beyond its
    // height, and the strip beside it.
    page->free = {{0, kWhite, width, height - kWhite}, {kWhite, 0, width - kWhite, kWhite}};
    _uploads.push_back({index, 0, 0, whiteSquare()});
  }
  return index;
}

bool Atlas::reserve(Page& page, int width, int height, int& x, int& y) {
  // Takes the free rectangle that leaves the narrowest rest, and cuts it so that the larger part stays whole.
  std::size_t best = page.free.size();
  // Larger than any possible rest, so the first rectangle that fits is taken as the best so far.
  int least = kPageSize * 2;
  for (std::size_t i = 0; i < page.free.size(); ++i) {
    const Page::Free& area = page.free[i];
    if (area.width < width || area.height < height) continue;
    const int rest = std::min(area.width - width, area.height - height);
    if (rest < least) {
      least = rest;
      best = i;
    }
  }
  if (best == page.free.size()) return false;
  // A copy, because the list changes below while the area is still being cut.
  const Page::Free area = page.free[best];
  page.free[best] = page.free.back();
  page.free.pop_back();
  x = area.x;
  y = area.y;
  const int right = area.width - width, below = area.height - height;
  // Taking 30 by 40 from 100 by 60 leaves 70 at the right and 20 below. The right part gets the
  // full height, 70 by 60, and the lower one is 30 by 20.
  const bool tall = right > below;
  if (right > 0) page.free.push_back({area.x + width, area.y, right, tall ? area.height : height});
  if (below > 0) page.free.push_back({area.x, area.y + height, tall ? width : area.width, below});
  return true;
}

void Atlas::release(int index, const Page::Free& area) {
  Page& page = _pages[static_cast<std::size_t>(index)];
  --page.used;
  page.hasFreedRoom = true;
  page.pixels -= area.width * area.height;
  if (!page.shared || (page.used == 0 && std::ranges::count_if(_pages, isOpen) > 1)) {
    // Empty pages are closed, but for the last shared one, because each takes 16 MB.
    page = {};
    return;
  }
  // The last open shared page stays. Its free list starts afresh, which undoes all cutting, and it
  // may take textures again even if it was closing.
  if (page.used == 0) {
    page.free = {{0, kWhite, page.width, page.height - kWhite}, {kWhite, 0, page.width - kWhite, kWhite}};
    page.closing = false;
    return;
  }
  // Steps back over the border to the corner that reserve gave out.
  Page::Free freed{area.x - 1, area.y - 1, area.width, area.height};
  // Joins the freed area with free neighbours of the same height or width.
  for (std::size_t i = 0; i < page.free.size(); ++i) {
    const Page::Free& other = page.free[i];
    const bool row = other.y == freed.y && other.height == freed.height &&
                     (other.x + other.width == freed.x || freed.x + freed.width == other.x);
    const bool column = other.x == freed.x && other.width == freed.width &&
                        (other.y + other.height == freed.y || freed.y + freed.height == other.y);
    if (!row && !column) continue;
    freed = {std::min(freed.x, other.x), std::min(freed.y, other.y), freed.width + (row ? other.width : 0),
             freed.height + (column ? other.height : 0)};
    page.free[i] = page.free.back();
    page.free.pop_back();
    // The loop's increment wraps this to 0. The search starts over because the grown area may now
    // match a rectangle that was passed before.
    i = static_cast<std::size_t>(-1);
  }
  page.free.push_back(freed);
}

}  // namespace qel
