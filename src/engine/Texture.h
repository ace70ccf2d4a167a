#pragma once

#include <algorithm>
#include <functional>
#include <memory>

#include "engine/Picture.h"

namespace qel {

class Atlas;

/// The pixels behind pictures. They are painted when they are first drawn, and lie in the renderer's atlas for as long
/// as anybody holds the texture.
class Texture {
 public:
  /// The place of a texture in an atlas. The destructor gives the place back.
  struct Spot {
    const Atlas* in = nullptr;
    std::weak_ptr<Atlas> atlas;
    int page = 0;
    // The texture's first pixel on the page.
    int x = 0, y = 0;
    // In pixels, with the border around the texture.
    int width = 0, height = 0;
    // Pixels for each unit of Picture::area.
    float density = 1;
    // The scale at which the pixels were painted.
    float scale = 1;
    ~Spot();
  };

  /// `scale` is how many pixels make one design pixel on the screen.
  using Paint = std::function<Bitmap(float scale)>;

  /// A texture that is sharp at every scale. It is painted again when the window has changed its size; the worker
  /// paints large ones.
  Texture(Size size, Paint paint) : _size(size), _paint(std::move(paint)) {}
  /// A texture with a fixed number of pixels, such as a file. `density` is how many of them make one unit; 0 takes it
  /// from the width.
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

  /// Called when the pixels have changed. They are painted again before they are next drawn.
  void markChanged() { _stale = true; }
  /// Takes pixels that were painted ahead, in the worker.
  void setPrepared(Bitmap bitmap, float scale) {
    _prepared = std::move(bitmap);
    _preparedScale = scale;
  }
  /// True when the texture can be shown at this scale without being painted first.
  bool isReady(float scale) const {
    return (_spot && (_fixed || _spot->scale == scale)) || (!_prepared.empty() && (_fixed || _preparedScale == scale));
  }
  /// The scale at which the texture was last painted; 0 before that.
  float paintedScale() const { return !_prepared.empty() ? _preparedScale : _spot ? _spot->scale : 0; }

  /// True when painting at this scale takes so long that the worker does it while somebody plays.
  bool isSlow(float scale) const {
    constexpr float kPixels = 40'000;
    return !_fixed && !_repeats && !_atOnce && _size.width * _size.height * scale * scale > kPixels;
  }
  /// Called when the worker has failed. The next drawing then paints the texture and throws the error.
  void setPaintAtOnce() { _atOnce = true; }
  /// Lets the texture go on at its edges, for patterns that fill an area. It then takes a page of its own.
  void setRepeating() { _repeats = true; }

 private:
  friend class Atlas;
  /// The largest scale, up to `scale`, at which DrawList can still count the texture's pixels. So scenery on the
  /// largest screens is painted a little smaller than it is shown.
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
