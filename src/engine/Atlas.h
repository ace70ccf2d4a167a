#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/Texture.h"

namespace qel {

/// Gives textures their places on a few large pages, so that most of a screen is drawn in one go. Needs no graphics
/// card: whoever draws uploads what has come in.
class Atlas : public std::enable_shared_from_this<Atlas> {
 public:
  static constexpr int kPageSize = 2048;
  /// Every shared page begins with a white square, for shapes without a texture.
  static constexpr int kWhite = 4;

  struct Page {
    int width = 0, height = 0;
    bool shared = true;
    bool repeats = false;
    // Takes no more: whatever is still drawn from it is painted anew on another one.
    bool closing = false;
    // Some have gone in this frame.
    bool left = false;
    // Textures on it, and their pixels.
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

  /// Paints the texture when it isn't here yet, or has changed.
  const Texture::Spot& find(const Texture& texture, float scale) {
    const Texture::Spot* spot = texture._spot.get();
    if (spot && spot->in == this && !texture._stale && (texture._fixed || spot->scale == scale) && !isClosing(*spot))
      return *spot;
    return place(texture, scale);
  }

  /// A shared page, best this one: its first pixels are white.
  int whitePage(int preferred);

  const Page& page(int index) const { return _pages[static_cast<std::size_t>(index)]; }
  int pageCount() const { return static_cast<int>(_pages.size()); }
  /// Hands over what is new since the last call, when all of a frame has its place.
  std::vector<Upload> takeUploads();

 private:
  friend struct Texture::Spot;
  bool isClosing(const Texture::Spot& spot) const { return _pages[static_cast<std::size_t>(spot.page)].closing; }
  const Texture::Spot& place(const Texture& texture, float scale);
  bool fit(Page& page, int width, int height, int& x, int& y);
  int openPage(int width, int height, bool shared, bool repeats);
  void release(int page, const Page::Free& area);

  // Those of single textures are used again; width 0 marks a closed one.
  std::vector<Page> _pages;
  std::vector<Upload> _uploads;
};

}  // namespace qel
