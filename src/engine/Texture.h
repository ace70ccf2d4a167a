#pragma once

#include <algorithm>
#include <functional>
#include <memory>

#include "engine/Picture.h"

namespace qel {

class Atlas;

/// The pixels behind pictures. They are painted when they are first drawn and lie in the atlas of whoever draws them
/// for as long as anybody holds the texture.
class Texture {
 public:
  /// A place in an atlas; gives it back at its end.
  struct Spot {
    const Atlas* in = nullptr;
    std::weak_ptr<Atlas> atlas;
    int page = 0;
    // Of the first pixel.
    int x = 0, y = 0;
    // With the border
    int width = 0, height = 0;
    // Pixels a unit of Picture::area.
    float density = 1;
    float scale = 1;
    ~Spot();
  };

  /// `scale` is how many pixels make one design pixel on the screen.
  using Paint = std::function<Bitmap(float scale)>;

  /// Sharp at every scale: painted again when the window has changed its size, a large one in the worker.
  Texture(Size size, Paint paint) : _size(size), _paint(std::move(paint)) {}
  /// Of a fixed number of pixels, such as a file. `density` is how many of them make one unit; 0 takes it from the
  /// width.
  Texture(Size size, std::function<Bitmap()> paint, float density = 0)
      : _size(size), _paint([paint = std::move(paint)](float) { return paint(); }), _density(density), _fixed(true) {}
  Texture(const Texture&) = delete;
  Texture& operator=(const Texture&) = delete;

  /// In the units of Picture::area.
  Size size() const { return _size; }
  Bitmap paint(float scale) const { return _paint(sharpest(scale)); }
  /// How many pixels of the bitmap make one unit.
  float density(const Bitmap& bitmap, float scale) const {
    if (!_fixed) return sharpest(scale);
    if (_density > 0) return _density;
    return _size.width > 0 ? static_cast<float>(bitmap.width) / _size.width : 1;
  }

  /// The pixels have changed: they are painted again before they are next drawn.
  void change() { _stale = true; }
  /// Takes pixels that were painted ahead, in the worker.
  void prepare(Bitmap bitmap, float scale) {
    _prepared = std::move(bitmap);
    _preparedScale = scale;
  }
  /// Can be shown at this scale without being painted first.
  bool isReady(float scale) const {
    return (_spot && (_fixed || _spot->scale == scale)) || (!_prepared.empty() && (_fixed || _preparedScale == scale));
  }
  /// The newest at which it was painted; 0 before.
  float paintedScale() const { return !_prepared.empty() ? _preparedScale : _spot ? _spot->scale : 0; }

  /// Takes so long to paint at this scale that the worker does it while somebody plays.
  bool isSlow(float scale) const {
    constexpr float kPixels = 40'000;
    return !_fixed && !_repeats && !_atOnce && _size.width * _size.height * scale * scale > kPixels;
  }
  /// The worker has failed: the next one who draws it hears why.
  void paintAtOnce() { _atOnce = true; }
  /// Goes on at its edges, for patterns that fill an area. Costs a texture of its own.
  void setRepeating() { _repeats = true; }

 private:
  friend class Atlas;
  /// Corners count pixels in sixteenths, of which 16 bits hold no more: scenery on the largest screens is painted a
  /// little smaller than it is shown.
  float sharpest(float scale) const {
    constexpr float kMostPixels = 4094;
    return std::min(scale, kMostPixels / std::max({_size.width, _size.height, 1.0f}));
  }

  Size _size;
  Paint _paint;
  float _density = 0;
  bool _fixed = false;
  bool _repeats = false;
  mutable bool _stale = false;
  bool _atOnce = false;
  mutable Bitmap _prepared;
  mutable float _preparedScale = 0;
  mutable std::unique_ptr<Spot> _spot;
};

}  // namespace qel
