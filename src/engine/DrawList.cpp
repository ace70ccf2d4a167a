/*
 * Collects what the screen shows as the corners of quads, together with a list of steps that says
 * how to draw them. After begin(), each drawing function finds its texture in the atlas, settles
 * the look with use() and then takes room from add(). That order matters, because add() compares
 * the look in use with the last step and begins a new one only when page, look or blending differ.
 * Masks and clips are steps of their own, which close the open step, so quads keep their place
 * among them.
 */
#include "engine/DrawList.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <type_traits>

#include "engine/Pictures.h"

namespace qel {
namespace {

std::uint32_t byteOf(float share) { return static_cast<std::uint32_t>(std::clamp(share, 0.0f, 1.0f) * 255 + 0.5f); }

/// Packs a colour as the corners hold it. Blend::Add becomes normal blending of a colour that covers nothing, so glows
/// don't begin a new step.
std::uint32_t pack(float r, float g, float b, float a, Blend blend) {
  // Red goes into the lowest byte and alpha into the highest, with the colours already multiplied
  // by alpha: white at half opacity becomes 0x80808080.
  return byteOf(r * a) | byteOf(g * a) << 8 | byteOf(b * a) << 16 | (blend == Blend::Add ? 0 : byteOf(a) << 24);
}

/// True when the colours of the corners can hold the whole look.
bool fits(const Look& look) {
  // A corner has one byte a channel, which can't hold a factor above 1, an offset or a gray share.
  const ColorTransform::Channels& m = look.colors.mults;
  return look.gray == 0 && look.colors.offsets == ColorTransform::Channels{} && m.x <= 1 && m.y <= 1 && m.z <= 1 &&
         m.w <= 1;
}

// For an unusual look the colour is packed unchanged, because the step refers to the whole look by
// its index and the factors must not count twice.
std::uint32_t pack(Color color, const Look& look, bool unusual) {
  if (unusual) return pack(color.r / 255, color.g / 255, color.b / 255, color.a / 255, look.blend);
  const ColorTransform::Channels& m = look.colors.mults;
  return pack(color.r / 255 * m.x, color.g / 255 * m.y, color.b / 255 * m.z, color.a / 255 * m.w, look.blend);
}

// Places in a texture are counted in sixteenths of a pixel: 10.25 becomes 164. Sixteen bits reach
// just below 4096 pixels.
std::uint16_t texel(float pixels) { return static_cast<std::uint16_t>(static_cast<int>(pixels * 16 + 0.5f)); }

}  // namespace

void DrawList::begin(Size visible, int width, int height, SlowTextures slowTextures) {
  // Pixels for one unit of the design: 1280 pixels for a height of 640 give 2.
  _scale = visible.height > 0 ? static_cast<float>(height) / visible.height : 1;
  _slowTextures = slowTextures;
  _width = width;
  _height = height;
  _used = 0;
  _steps.clear();
  _looks.clear();
  _clips.clear();
  _masks = 0;
  _backdrop = 0;
  _stepOpen = false;
  // The looks have been cleared, so an index from before must not be used again, even if the first
  // look is the same.
  _inUse.known = false;
}

inline void DrawList::use(const Look& look) {
  // Looks are compared as a whole, without a branch for each of their ten numbers.
  using Words = std::array<std::uint64_t, 5>;
  // The comparison goes by bits, so a look must not contain padding, whose bits may differ between
  // equal looks.
  static_assert(sizeof(Words) == sizeof(Look) && std::has_unique_object_representations_v<Blend>);
  const Words now = std::bit_cast<Words>(look), before = std::bit_cast<Words>(_inUse.look);
  const std::uint64_t difference =
      (now[0] ^ before[0]) | (now[1] ^ before[1]) | (now[2] ^ before[2]) | (now[3] ^ before[3]) | (now[4] ^ before[4]);
  if (difference != 0 || !_inUse.known) change(look);
}

void DrawList::change(const Look& look) {
  _inUse.look = look;
  _inUse.known = true;
  _inUse.blend = look.blend == Blend::Add ? Blend::Normal : look.blend;
  _inUse.index = -1;
  // `mults` refers to the look's own factors or to `white`; its address tells below which one was
  // chosen.
  const ColorTransform::Channels white{1, 1, 1, 1}, &mults = fits(look) ? look.colors.mults : white;
  _inUse.color = pack(mults.x, mults.y, mults.z, mults.w, look.blend);
  if (&mults != &white) return;
  // Only looks that don't fit into the corners are stored; -1 means that the corners say
  // everything. Looks aren't searched for, so one that returns after another is stored again.
  _inUse.index = static_cast<int>(_looks.size());
  _looks.push_back(look);
}

void DrawList::newStep(int page) {
  Step step;
  step.page = page;
  step.blend = _inUse.blend;
  step.look = _inUse.index;
  // Counted in quads, which have four corners each.
  step.first = static_cast<std::uint32_t>(_used / 4);
  _steps.push_back(step);
  _stepOpen = true;
  // Kept so that a mesh without a texture can ask for its white spot on the page drawn from last.
  if (_atlas->page(page).shared) _sharedPage = page;
}

// The room at least doubles, so many small additions copy little. Only the used corners are copied
// and the rest stay unset. Pointers from earlier calls of add() no longer hold afterwards.
void DrawList::grow(std::size_t corners) {
  _room = std::max({corners, _room * 2, std::size_t{4096}});
  auto larger = std::make_unique_for_overwrite<Corner[]>(_room);
  std::copy_n(_corners.get(), _used, larger.get());
  _corners = std::move(larger);
}

// Returns room for four corners a quad. The caller must write all of them, and before the next
// add(), which may move the memory.
inline DrawList::Corner* DrawList::add(std::size_t quads, int page) {
  if (!_stepOpen || _steps.back().page != page || _steps.back().look != _inUse.index ||
      _steps.back().blend != _inUse.blend)
    newStep(page);
  _steps.back().count += static_cast<std::uint32_t>(quads);
  if (_used + quads * 4 > _room) grow(_used + quads * 4);
  Corner* corner = &_corners[_used];
  _used += quads * 4;
  return corner;
}

namespace {

/// Writes a quad from its lower left corner `at`: `across` leads to the right, `up` to the top.
inline void writeQuad(DrawList::Corner* corner, const Texture::Spot& spot, const Rect& source, Vec2 at, Vec2 across,
                      Vec2 up, std::uint32_t color) {
  // As texel() does, in fewer steps.
  const float x = static_cast<float>(spot.x * 16) + 0.5f, y = static_cast<float>(spot.y * 16) + 0.5f;
  // With a spot at x = 32 and a density of 2, a source at 10 gives 832 sixteenths, which is pixel
  // 52. The added half rounds, as the cast cuts off.
  const float density = spot.density * 16;
  const auto whole = [](float sixteenths) { return static_cast<std::uint16_t>(static_cast<int>(sixteenths)); };
  const std::uint16_t u0 = whole(x + source.x * density), u1 = whole(x + source.right() * density);
  // Rows of a texture run downwards while the screen's y runs upwards, so the lower corners take
  // v1.
  const std::uint16_t v0 = whole(y + source.y * density), v1 = whole(y + source.top() * density);
  const Vec2 right = at + across;
  corner[0] = {at.x, at.y, u0, v1, color};
  corner[1] = {right.x, right.y, u1, v1, color};
  corner[2] = {right.x + up.x, right.y + up.y, u1, v0, color};
  corner[3] = {at.x + up.x, at.y + up.y, u0, v0, color};
}

// A picture shown at its own size needs no slices, and one quad will do.
bool isSliced(const Picture& picture, Size size) {
  const Picture::Insets& in = picture.insets;
  return size != picture.size && in.left + in.right + in.top + in.bottom > 0;
}

}  // namespace

inline void DrawList::addQuad(const Texture::Spot& spot, const Rect& source, const Rect& area,
                              const Transform& transform, std::uint32_t color) {
  const float width = area.width * _scale, height = area.height * _scale;
  // Only the corner goes through the whole transform. The edges are directions, so they must not
  // be moved by its offset.
  writeQuad(add(1, spot.page), spot, source, transform({area.x, area.y}) * _scale,
            {transform.a * width, transform.b * width}, {transform.c * height, transform.d * height}, color);
}

/// The texture's place in the atlas; null when there is nothing to show yet. While the worker paints the texture, an
/// older painting at another scale is shown, or else a sketch, which takes a fifteenth of the time.
const Texture::Spot* DrawList::spotOf(const std::shared_ptr<Texture>& texture) {
  constexpr float kSketch = 0.25f;
  if (_slowTextures == SlowTextures::PaintAtOnce || !texture->isSlow(_scale) || texture->isReady(_scale))
    return &_atlas->find(*texture, _scale);
  Pictures::prepare(texture, _scale);
  const float painted = texture->paintedScale();
  if (painted == 0 && _slowTextures == SlowTextures::ShowNothing) return nullptr;
  // An unfinished texture without an older painting is sketched at a quarter of the scale, which
  // has a sixteenth of the pixels.
  return &_atlas->find(*texture, painted > 0 ? painted : _scale * kSketch);
}

void DrawList::picture(const Picture& picture, const Rect& area, const Transform& transform, const Look& look) {
  if (!picture.texture) return;
  const Texture::Spot* found = spotOf(picture.texture);
  if (!found) return;
  const Texture::Spot& spot = *found;
  // Comes after the texture is found, so that a picture with nothing to show doesn't store a look.
  use(look);
  if (isSliced(picture, area.size())) return nineSlice(picture, spot, area, transform);
  addQuad(spot, picture.area, area, transform, _inUse.color);
}

void DrawList::nineSlice(const Picture& picture, const Texture::Spot& spot, const Rect& area,
                         const Transform& transform) {
  const Picture::Insets& in = picture.insets;
  // Where the area is too small for its borders, they shrink together.
  const float across = std::min(1.0f, area.width / std::max(in.left + in.right, 1e-3f));
  // Borders of 30 and 30 in a height of 40 shrink to 20 each. The small least value avoids a
  // division by zero where there are no borders.
  const float up = std::min(1.0f, area.height / std::max(in.top + in.bottom, 1e-3f));
  // Borders are given in units of the picture's size and these factors turn them into units of its
  // texture: 100 wide, taken from an area of 200, gives 2.
  const float unitX = picture.area.width / picture.size.width, unitY = picture.area.height / picture.size.height;
  const float x[] = {area.x, area.x + in.left * across, area.right() - in.right * across, area.right()};
  // Runs from top to bottom, as `v` does, so that a row has the same number in both.
  const float y[] = {area.top(), area.top() - in.top * up, area.y + in.bottom * up, area.y};
  const float u[] = {picture.area.x, picture.area.x + in.left * unitX, picture.area.right() - in.right * unitX,
                     picture.area.right()};
  const float v[] = {picture.area.y, picture.area.y + in.top * unitY, picture.area.top() - in.bottom * unitY,
                     picture.area.top()};
  // The stretched parts begin and end in the middle of a pixel, so that no border colour runs into them.
  const float half = 0.5f / spot.density;
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column) {
      const Rect part{x[column], y[row + 1], x[column + 1] - x[column], y[row] - y[row + 1]};
      // Parts vanish where a border is 0, or where the borders fill the whole area.
      if (part.width <= 0 || part.height <= 0) continue;
      // Never more than half the middle part, or a part thinner than a pixel would be turned
      // inside out.
      const float insetX = column == 1 ? std::min(half, (u[2] - u[1]) / 2) : 0,
                  insetY = row == 1 ? std::min(half, (v[2] - v[1]) / 2) : 0;
      const Rect source{u[column] + insetX, v[row] + insetY, u[column + 1] - u[column] - 2 * insetX,
                        v[row + 1] - v[row] - 2 * insetY};
      addQuad(spot, source, part, transform, _inUse.color);
    }
}

void DrawList::mesh(const std::shared_ptr<Texture>& texture, std::span<const Vertex> vertices,
                    std::span<const std::uint16_t> indexes, const Transform& transform, const Look& look) {
  // Without a texture every corner points to the middle of the white spot: the density of 0
  // cancels the vertices' own places, and only their colours show.
  float x = Atlas::kWhite / 2, y = Atlas::kWhite / 2, density = 0;
  int page = _sharedPage;
  if (texture) {
    const Texture::Spot& spot = _atlas->find(*texture, _scale);
    x = static_cast<float>(spot.x);
    y = static_cast<float>(spot.y);
    density = spot.density;
    page = spot.page;
  } else {
    page = _atlas->whitePage(_sharedPage);
  }
  use(look);
  const bool unusual = _inUse.index >= 0;
  // Each vertex is calculated once, however many triangles share it.
  _meshed.clear();
  for (const Vertex& vertex : vertices) {
    const Vec2 at = transform(vertex.at) * _scale;
    _meshed.push_back({at.x, at.y, texel(x + vertex.texture.x * density), texel(y + vertex.texture.y * density),
                       pack(vertex.color, look, unusual)});
  }
  // Indexes that don't fill a triangle are dropped: 8 of them make 2 triangles.
  const std::size_t triangles = indexes.size() / 3;
  Corner* corner = add(triangles, page);
  for (std::size_t i = 0; i < triangles * 3; ++i) {
    *corner++ = _meshed[indexes[i]];
    if (i % 3 != 2) continue;
    // A triangle is stored as a quad with two corners in one place.
    *corner = corner[-1];
    ++corner;
  }
}

void DrawList::glyphs(const GlyphQuad* quads, std::size_t count, const Transform& transform, const Look& look) {
  use(look);
  const bool unusual = _inUse.index >= 0;
  const GlyphQuad* last = nullptr;
  std::uint32_t top = 0, bottom = 0;
  for (const GlyphQuad* quad = quads; quad != quads + count; ++quad) {
    const Texture::Spot& spot = _atlas->find(*quad->texture, _scale);
    // Neighbouring glyphs mostly share their colours, so these are packed again only when they
    // change.
    if (!last || last->top != quad->top || last->bottom != quad->bottom) {
      top = pack(quad->top, look, unusual);
      bottom = pack(quad->bottom, look, unusual);
      last = quad;
    }
    const Size size = quad->texture->size();
    addQuad(spot, {0, 0, size.width, size.height}, quad->area, transform, bottom);
    // Looked up after addQuad(), because that may have moved the corners. The quad was written in
    // the bottom colour, and its two upper corners now get the top one.
    Corner* corner = &_corners[_used - 4];
    corner[2].color = corner[3].color = top;
  }
}

void DrawList::addStep(Step::Kind kind, bool inverted) {
  _steps.push_back({.kind = kind, .inverted = inverted});
  _stepOpen = false;
}

void DrawList::beginMask(bool inverted) {
  // The count tells backdropEnds() and beginBehind() whether a mask is open, so each beginMask()
  // needs its endMask().
  ++_masks;
  addStep(Step::Kind::BeginMask, inverted);
}

void DrawList::useMask() { addStep(Step::Kind::UseMask); }

void DrawList::endMask() {
  --_masks;
  addStep(Step::Kind::EndMask);
}

void DrawList::backdropEnds() {
  // Steps moved to this place later must not fall inside a clip or mask, so within one no place is
  // remembered.
  _backdrop = _clips.empty() && _masks == 0 ? _steps.size() : kNowhere;
  _stepOpen = false;
}

void DrawList::beginBehind() {
  const bool cut = !_clips.empty() || _masks > 0;
  // Steps made inside a clip or mask depend on it and can't be moved out; they stay where they are
  // drawn.
  _behind = cut || _backdrop == kNowhere ? kNowhere : _steps.size();
  _stepOpen = false;
}

void DrawList::endBehind() {
  if (_behind == kNowhere) return;
  const auto at = [this](std::size_t step) { return _steps.begin() + static_cast<std::ptrdiff_t>(step); };
  // Moves the steps since beginBehind() to the end of the backdrop. With steps A B C D, a backdrop
  // of 1 and a beginning at 3, the order becomes A D B C. The corners stay, as each step knows its
  // first quad.
  std::rotate(at(_backdrop), at(_behind), _steps.end());
  // The next steps brought behind go after these, so they keep their order among themselves.
  _backdrop += _steps.size() - _behind;
  // The last step may now be another one, whose quads don't lie next to those added from here on.
  _stepOpen = false;
}

DrawList::Area DrawList::innermostClip() const { return _clips.empty() ? Area{0, 0, _width, _height} : _clips.back(); }

Rect DrawList::visibleArea() const {
  const Area area = innermostClip();
  const auto design = [this](int pixels) { return static_cast<float>(pixels) / _scale; };
  return {design(area.left), design(area.bottom), design(area.right - area.left), design(area.top - area.bottom)};
}

void DrawList::pushClip(const Rect& area, const Transform& transform) {
  // A turned area is clipped by the upright box around it.
  const Rect bounds = transform.bounds(area);
  const auto pixel = [this](float design) { return static_cast<int>(std::lround(design * _scale)); };
  Area clipped{pixel(bounds.x), pixel(bounds.y), pixel(bounds.right()), pixel(bounds.top())};
  const Area outer = innermostClip();
  // Each clip is stored already cut by the ones around it. If they don't overlap, right may lie
  // left of left; this stays so for the clips inside, and addClipStep() makes the size 0.
  clipped = {std::max(clipped.left, outer.left), std::max(clipped.bottom, outer.bottom),
             std::min(clipped.right, outer.right), std::min(clipped.top, outer.top)};
  _clips.push_back(clipped);
  addClipStep();
}

void DrawList::popClip() {
  // Needs a pushClip() before it. The step that follows brings back the area outside.
  _clips.pop_back();
  addClipStep();
}

void DrawList::addClipStep() {
  const Area area = innermostClip();
  addStep(Step::Kind::Clip);
  Step& made = _steps.back();
  // Left and bottom edge, then width and height, in pixels.
  made.clip[0] = area.left;
  made.clip[1] = area.bottom;
  made.clip[2] = std::max(area.right - area.left, 0);
  made.clip[3] = std::max(area.top - area.bottom, 0);
}

}  // namespace qel
