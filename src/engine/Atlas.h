#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/Texture.h"

namespace qel {

/// Gives textures their places on a few large pages, so that most of a screen is drawn in one go. Needs no graphics
/// card: the renderer uploads what takeUploads() hands over.
class Atlas : public std::enable_shared_from_this<Atlas> {
 public:
  static constexpr int kPageSize = 2048;
  /// Pixels on a side of the white square with which every shared page begins, for shapes without a texture.
  static constexpr int kWhite = 4;

  struct Page {
    int width = 0, height = 0;
    // Holds many textures; false for a page with a single large or repeating one.
    bool shared = true;
    bool repeats = false;
    // The page takes no more textures, and those still drawn from it are painted anew on another page.
    bool closing = false;
    // Textures have given back their room on the page since the last takeUploads().
    bool hasFreedRoom = false;
    // The number of textures on the page, and of the pixels that they cover.
    int used = 0, pixels = 0;
    struct Free {
      int x, y, width, height;
    };
    std::vector<Free> free;
  };
  struct Upload {
    int page, x, y;
    Bitmap bitmap;
  };

  /// Returns the place of the texture. Paints the texture first when it isn't in this atlas yet, or has changed.
  const Texture::Spot& find(const Texture& texture, float scale) {
    const Texture::Spot* spot = texture._spot.get();
    if (spot && spot->in == this && !texture._stale && (texture._fixed || spot->scale == scale) && !isClosing(*spot))
      return *spot;
    return place(texture, scale);
  }

  /// The index of a shared page whose white square shapes without a texture can use: `preferred` if possible.
  int whitePage(int preferred);

  const Page& page(int index) const { return _pages[static_cast<std::size_t>(index)]; }
  int pageCount() const { return static_cast<int>(_pages.size()); }
  /// The pixels that are new since the last call, for upload. Called when everything in a frame has its place.
  std::vector<Upload> takeUploads();

 private:
  friend struct Texture::Spot;
  bool isClosing(const Texture::Spot& spot) const { return _pages[static_cast<std::size_t>(spot.page)].closing; }
  const Texture::Spot& place(const Texture& texture, float scale);
  /// Takes room for a texture on the page, and sets its upper left corner. False when there isn't enough.
  bool reserve(Page& page, int width, int height, int& x, int& y);
  int openPage(int width, int height, bool shared, bool repeats);
  void release(int page, const Page::Free& area);

  // Textures know their page by its index, so a closed page stays, with a width of 0, until its index is used again.
  std::vector<Page> _pages;
  std::vector<Upload> _uploads;
};

}  // namespace qel
