/*
 * Turns the steps collected in a DrawList into OpenGL calls that fill an off-screen target, which
 * is later copied to the window. draw() lets the caller paint into the list, uploads changed atlas
 * pixels, asks FrameChanges which areas differ, then calls prepare() once and execute() for each
 * such area. prepare() leaves the buffers, uniforms and boxes on which execute() relies, so it has
 * to come first. show() and read() use the target that the last draw() left. capture() takes the
 * same path with a target of its own, but shares the list, the textures and the buffers.
 */
#include "engine/GlRenderer.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <cstring>
#include <stdexcept>

#include "common/Log.h"

namespace qel {
namespace {

// Corners come in pixels from the lower left of the area. With a width of 800, uScreen.x is 2 /
// 800, so x = 200 becomes 0.5 - 1 = -0.5 in GL's range of -1 to 1. Texel positions come in
// sixteenths: 512 on a page 1024 wide is 512 / 16384 = 0.03125, which is texel 32.
constexpr const char* kVertexShader = R"(#version 300 es
uniform vec2 uScreen;   // 2 / its size in pixels
uniform vec2 uPage;     // 1 / sixteenths of its size
in vec2 aAt;
in vec2 aTexel;
in vec4 aColor;
out vec2 vTexel;
out vec4 vColor;
void main() {
  gl_Position = vec4(aAt * uScreen - 1.0, 0.0, 1.0);
  vTexel = aTexel * uPage;
  vColor = aColor;
})";

// Colours are multiplied by their alpha, in the texture as well as in the tint, so one product of
// all four channels is enough and fits the blend factors of setBlend().
constexpr const char* kFragmentShader = R"(#version 300 es
precision highp float;
uniform sampler2D uTexture;
in vec2 vTexel;
in vec4 vColor;
out vec4 color;
void main() { color = texture(uTexture, vTexel) * vColor; })";

// Colours beyond plain tinting: offsets, grey, brightening. They are changed without their alpha, so that soft edges
// keep the right colour.
constexpr const char* kLookShader = R"(#version 300 es
precision highp float;
uniform sampler2D uTexture;
uniform vec4 uMults;
uniform vec4 uOffsets;
uniform float uGray;
uniform float uCovers;
in vec2 vTexel;
in vec4 vColor;
out vec4 color;
void main() {
  vec4 seen = texture(uTexture, vTexel) * vColor;
  if (seen.a <= 0.0) discard;
  vec3 straight = seen.rgb / seen.a;
  straight = mix(straight, vec3(dot(straight, vec3(0.299, 0.587, 0.114))), uGray);
  straight = clamp(straight * uMults.rgb + uOffsets.rgb, 0.0, 1.0);
  float alpha = clamp(seen.a * uMults.a + uOffsets.a, 0.0, 1.0);
  color = vec4(straight * alpha, alpha * uCovers);
})";

// Inside a mask only the shape counts; its alpha decides how many samples of a pixel belong to it.
constexpr const char* kMaskShader = R"(#version 300 es
precision highp float;
uniform sampler2D uTexture;
uniform float uLeast;
in vec2 vTexel;
in vec4 vColor;
out vec4 color;
void main() {
  color = vec4(texture(uTexture, vTexel).a * vColor.a);
  if (color.a < uLeast) discard;
})";

// The caller owns the shader that comes back. A failure throws with the start of GL's log, cut to
// what fits into the 512 bytes.
GLuint compile(GLenum kind, const char* source) {
  const GLuint shader = glCreateShader(kind);
  glShaderSource(shader, 1, &source, nullptr);
  glCompileShader(shader);
  GLint good = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
  if (good) return shader;
  char message[512] = {};
  glGetShaderInfoLog(shader, sizeof message, nullptr, message);
  throw std::runtime_error(std::string("A shader doesn't compile: ") + message);
}

// The factors expect source colours that are already multiplied by their alpha. Add shares those
// of Normal: where the look shader writes alpha 0 through uCovers, the factor for what lies below
// is 1 - 0, so all of it stays and the light is added.
void setBlend(Blend blend) {
  switch (blend) {
    case Blend::Normal:
    case Blend::Add:
      glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
      break;
    // Source times ground, plus the ground where the source is clear. A grey of 0.5 at alpha 0.5
    // arrives as 0.25; over 0.8 it gives 0.2 + 0.4 = 0.6, halfway between 0.8 and the full product
    // 0.4.
    case Blend::Multiply:
      glBlendFunc(GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA);
      break;
    // Gives s + d * (1 - s), which never gets darker than the ground: 0.5 over 0.5 becomes 0.75.
    case Blend::Screen:
      glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_COLOR);
      break;
    // Adds nothing of the source; its alpha alone takes away from the colour and the alpha of the
    // ground.
    case Blend::Erase:
      glBlendFunc(GL_ZERO, GL_ONE_MINUS_SRC_ALPHA);
      break;
    // Gives s * (1 - d) + d * (1 - s), so white turns d into 1 - d and black leaves it. Alpha has
    // factors of its own, because inverting it too would make holes in an opaque ground.
    case Blend::Invert:
      glBlendFuncSeparate(GL_ONE_MINUS_DST_COLOR, GL_ONE_MINUS_SRC_COLOR, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
      break;
  }
}

}  // namespace

// Three programs that share the vertex shader and the attribute numbers, so one vertex array
// serves them all. They differ in the fragment shader; execute() picks one for each step. Uniform
// values belong to a program, which is why prepare() sets the screen size in each.
struct GlRenderer::Program {
  struct Shader {
    GLuint name = 0;
    // GL's numbers of the uniforms. `covers` is 0 for light that is added to what lies below, otherwise 1; `least` is
    // the alpha below which a pixel doesn't belong to a mask.
    GLint screen = -1, page = -1, mults = -1, offsets = -1, gray = -1, covers = -1, least = -1;
  };
  Shader plain, look, mask;

  Program() : plain(link(kFragmentShader)), look(link(kLookShader)), mask(link(kMaskShader)) {}
  ~Program() {
    for (const Shader& shader : {plain, look, mask}) glDeleteProgram(shader.name);
  }

  static Shader link(const char* fragment) {
    Shader shader;
    shader.name = glCreateProgram();
    const GLuint parts[] = {compile(GL_VERTEX_SHADER, kVertexShader), compile(GL_FRAGMENT_SHADER, fragment)};
    for (const GLuint part : parts) glAttachShader(shader.name, part);
    // The numbers must be bound before linking to have an effect. They match the three attribute
    // pointers that the constructor of GlRenderer sets up.
    glBindAttribLocation(shader.name, 0, "aAt");
    glBindAttribLocation(shader.name, 1, "aTexel");
    glBindAttribLocation(shader.name, 2, "aColor");
    glLinkProgram(shader.name);
    // An attached shader is only marked by this and goes when its program is deleted, so the
    // program's name is all that has to be kept.
    for (const GLuint part : parts) glDeleteShader(part);
    GLint good = 0;
    glGetProgramiv(shader.name, GL_LINK_STATUS, &good);
    if (!good) throw std::runtime_error("The shaders don't link");
    // Gives -1 for a uniform that the shader doesn't have, such as uMults in the plain one. GL
    // ignores values set at -1, so callers may set such a uniform without asking.
    const auto uniform = [&](const char* name) { return glGetUniformLocation(shader.name, name); };
    shader.screen = uniform("uScreen");
    shader.page = uniform("uPage");
    shader.mults = uniform("uMults");
    shader.offsets = uniform("uOffsets");
    shader.gray = uniform("uGray");
    shader.covers = uniform("uCovers");
    shader.least = uniform("uLeast");
    return shader;
  }
};

/// The buffer in which a picture is drawn before it is shown. With `smooth` it has up to four samples a pixel, for the
/// edges of turned papers and masks. The picture lies where the window will show it, because pixels of several samples
/// can't be moved.
struct GlRenderer::Target {
  const Area area;
  GLuint frame = 0, buffers[2] = {};
  GLint samples = 0;

  Target(const Area& place, bool smooth) : area(place) {
    // Without smoothing this stays 0, which GL takes as ordinary storage with one sample a pixel.
    if (smooth) glGetIntegerv(GL_MAX_SAMPLES, &samples);
    samples = std::min(samples, 4);
    glGenFramebuffers(1, &frame);
    glGenRenderbuffers(2, buffers);
    // allocate() attaches its buffers to whichever frame is bound, so this comes first.
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    allocate();
    // Storage without extra samples has nothing simpler to fall back to, so it is not checked.
    if (samples == 0 || glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE) return;
    Log("window").warn("Edges are not smoothed: the graphics card has no room for {} x {} pixels with {} samples",
                       area.width, area.height, samples);
    // The second allocate() gives the same two buffers new storage, which replaces the first. From
    // here on, samples = 0 also tells prepare() to cut masks harder.
    samples = 0;
    allocate();
  }
  // Both buffers need the same size and number of samples, or the frame is incomplete. The size
  // includes the offset of the area: one of 800 x 600 at (100, 50) needs 900 x 650 pixels.
  void allocate() const {
    constexpr GLenum kFormats[] = {GL_RGBA8, GL_DEPTH24_STENCIL8};
    constexpr GLenum kPlaces[] = {GL_COLOR_ATTACHMENT0, GL_DEPTH_STENCIL_ATTACHMENT};
    for (int i = 0; i < 2; ++i) {
      glBindRenderbuffer(GL_RENDERBUFFER, buffers[i]);
      glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, kFormats[i], area.x + area.width,
                                       area.y + area.height);
      glFramebufferRenderbuffer(GL_FRAMEBUFFER, kPlaces[i], GL_RENDERBUFFER, buffers[i]);
    }
  }
  ~Target() {
    glDeleteRenderbuffers(2, buffers);
    glDeleteFramebuffers(1, &frame);
  }
  // A copy would delete the same GL names a second time.
  Target(const Target&) = delete;
  Target& operator=(const Target&) = delete;

  // Also resolves several samples into one pixel. GL allows that only between equal rectangles, so
  // both sides use the same coordinates and the other frame must be large enough for them.
  // Afterwards that frame is bound for reading and drawing, on which read() relies.
  void copyTo(GLuint target) const {
    const int right = area.x + area.width, top = area.y + area.height;
    // The scissor limits a blit as well; one left by execute() would cut the copy down to the last
    // part drawn.
    glDisable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, target);
    glBlitFramebuffer(area.x, area.y, right, top, area.x, area.y, right, top, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, target);
  }
};

/// The rectangle that some quads cover, in pixels.
struct GlRenderer::Box {
  // Starts inside out, so that the first corner sets all four sides and a box without corners
  // meets nothing.
  float left = 1e9f, bottom = 1e9f, right = -1e9f, top = -1e9f;

  explicit Box(std::span<const DrawList::Corner> corners) {
    for (const DrawList::Corner& corner : corners) {
      left = std::min(left, corner.x);
      bottom = std::min(bottom, corner.y);
      right = std::max(right, corner.x);
      top = std::max(top, corner.y);
    }
  }
  // Touching sides don't count: a box from 10 to 20 misses an area that begins at 20, because the
  // right and top of an area lie just outside it.
  bool meets(const FrameChanges::Area& area) const {
    return left < static_cast<float>(area.right) && right > static_cast<float>(area.left) &&
           bottom < static_cast<float>(area.top) && top > static_cast<float>(area.bottom);
  }
};

GlRenderer::GlRenderer(bool plays)
    : _atlas(std::make_shared<Atlas>()), _list(_atlas), _program(std::make_unique<Program>()) {
  const auto* card = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  // These two names belong to Mesa's renderers that work without a graphics card. A card without a
  // name counts as a real one.
  _smooth = !plays || !card || !(std::strstr(card, "llvmpipe") || std::strstr(card, "softpipe"));

  glGenVertexArrays(1, &_layout);
  glGenBuffers(1, &_corners);
  glGenBuffers(1, &_indexes);
  // The vertex array remembers the index buffer bound while it is active, and for each attribute
  // the corner buffer bound when its pointer is set. Hence the array is bound first and the
  // buffers before the pointers.
  glBindVertexArray(_layout);
  glBindBuffer(GL_ARRAY_BUFFER, _corners);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexes);
  using Corner = DrawList::Corner;
  const auto at = [](std::size_t offset) { return reinterpret_cast<const void*>(offset); };
  glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Corner), at(offsetof(Corner, x)));
  // Not normalized, so the sixteenths of a texel reach the shader as whole numbers. The colour
  // bytes below are normalized: 255 becomes 1.0.
  glVertexAttribPointer(1, 2, GL_UNSIGNED_SHORT, GL_FALSE, sizeof(Corner), at(offsetof(Corner, u)));
  glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Corner), at(offsetof(Corner, color)));
  for (GLuint i = 0; i < 3; ++i) glEnableVertexAttribArray(i);
}

// The target and the programs are members and delete their GL objects after this body, so the
// context must still be current then.
GlRenderer::~GlRenderer() {
  for (const PageTexture& page : _pages)
    if (page.name) glDeleteTextures(1, &page.name);
  glDeleteBuffers(1, &_corners);
  glDeleteBuffers(1, &_indexes);
  glDeleteVertexArrays(1, &_layout);
}

// Brings the textures in line with the atlas in two passes: first one texture for each page at its
// present size, then the changed pixels. The pixels must come second, since they need a texture to
// go into. Runs after painting, so that pictures which painting added are there before the quads
// are drawn.
bool GlRenderer::upload() {
  const std::vector<Atlas::Upload> uploads = _atlas->takeUploads();
  _pages.resize(static_cast<std::size_t>(_atlas->pageCount()));
  for (std::size_t i = 0; i < _pages.size(); ++i) {
    const Atlas::Page& page = _atlas->page(static_cast<int>(i));
    PageTexture& texture = _pages[i];
    // A page of the same size keeps its texture. Storage made by glTexStorage2D can't change its
    // size, so any other page gets a new one.
    if (texture.width == page.width && texture.height == page.height) continue;
    if (texture.name) glDeleteTextures(1, &texture.name);
    // A page of width 0 is closed: it keeps its place in the list, with 0 for a texture, so that
    // the numbers of the other pages still fit.
    texture = {0, page.width, page.height};
    if (page.width == 0) continue;
    glGenTextures(1, &texture.name);
    glBindTexture(GL_TEXTURE_2D, texture.name);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, page.width, page.height);
  }
  glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
  for (const Atlas::Upload& part : uploads) {
    const Atlas::Page& page = _atlas->page(part.page);
    // Since the upload was made, the page may have been closed and opened again with a smaller size.
    if (part.x + part.bitmap.width > page.width || part.y + part.bitmap.height > page.height) continue;
    glBindTexture(GL_TEXTURE_2D, _pages[static_cast<std::size_t>(part.page)].name);
    // Wrapping and filters belong to the texture, so a new one has GL's defaults until its first
    // upload sets them here.
    const GLint wrap = page.repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexSubImage2D(GL_TEXTURE_2D, 0, part.x, part.y, part.bitmap.width, part.bitmap.height, GL_RGBA, GL_UNSIGNED_BYTE,
                    part.bitmap.pixels.data());
  }
  // Parts that were skipped above count as well.
  return !uploads.empty();
}

bool GlRenderer::draw(Size visible, Area area, const Paint& paint, DrawList::SlowTextures slowTextures) {
  // The list is filled anew each time. Whether anything has changed is found out afterwards, by
  // comparing, so the paint callback runs even when draw() returns false.
  _list.begin(visible, area.width, area.height, slowTextures);
  paint(_list);
  const bool fresh = !_target || _target->area != area;
  // upload() stands first in the next condition because it must run for a fresh target too; the
  // other way round it would be skipped.
  if (fresh) _target = std::make_unique<Target>(area, _smooth);
  // New pixels may lie where others did, so quads that are the same as before may show something else.
  if (upload() || fresh) _changes.forget();
  const std::vector<FrameChanges::Area>& parts = _changes.find(_list, area.width, area.height);
  // The target still holds the last picture, so show() and read() go on working.
  if (parts.empty()) return false;
  // execute() clears each part with this colour.
  glClearColor(0, 0, 0, 1);
  prepare(*_target);
  for (const FrameChanges::Area& part : parts) execute(*_target, part);
  return true;
}

// Needs a draw() before it, which makes the target. The whole window is cleared, since the copy
// covers only the area; a scissor or colour mask left over from execute() would limit that
// clearing.
void GlRenderer::show() {
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  glDisable(GL_SCISSOR_TEST);
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  _target->copyTo(0);
}

void GlRenderer::prepare(const Target& target) {
  glBindFramebuffer(GL_FRAMEBUFFER, target.frame);
  // The viewport adds the offset of the area, so the corners need not know it. The scissor doesn't
  // follow the viewport; execute() adds the offset there itself.
  glViewport(target.area.x, target.area.y, target.area.width, target.area.height);
  glEnable(GL_BLEND);

  const auto& corners = _list.corners();
  const std::size_t quads = corners.size() / 4;
  // Must come before the indexes are filled: the index buffer is reached through the vertex array.
  glBindVertexArray(_layout);
  // The indexes depend only on the number of quads, so they are kept and grow ahead of need: 100
  // quads make room for 4096, and 5000 make room for 10000.
  if (quads > _quads) {
    _quads = std::max<std::size_t>(quads * 2, 4096);
    std::vector<std::uint32_t> indexes;
    indexes.reserve(_quads * 6);
    // Two triangles for each quad, sharing the diagonal from its first to its third corner. The
    // second quad gets 4, 5, 6 and 4, 6, 7.
    for (std::uint32_t corner = 0; corner < _quads * 4; corner += 4)
      for (const std::uint32_t step : {0, 1, 2, 0, 2, 3}) indexes.push_back(corner + step);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indexes.size() * 4), indexes.data(), GL_STATIC_DRAW);
  }
  glBindBuffer(GL_ARRAY_BUFFER, _corners);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size() * sizeof(DrawList::Corner)), corners.data(),
               GL_STREAM_DRAW);

  for (const Program::Shader& shader : {_program->plain, _program->look, _program->mask}) {
    glUseProgram(shader.name);
    glUniform2f(shader.screen, 2 / static_cast<float>(target.area.width), 2 / static_cast<float>(target.area.height));
  }
  glUseProgram(_program->mask.name);
  // With several samples the alpha decides how many of them are covered, so only faint pixels are
  // dropped. With one sample a pixel is in or out, and half is the border.
  glUniform1f(_program->mask.least, target.samples > 0 ? 0.1f : 0.5f);

  // One box for each step, in the same order, so that execute() can use one index for both.
  _boxes.clear();
  for (const DrawList::Step& step : _list.steps()) _boxes.emplace_back(corners.subspan(step.first * 4, step.count * 4));
}

/// The step without the quads before the first and after the last one that lies in the area.
DrawList::Step GlRenderer::trimmedTo(const FrameChanges::Area& area, DrawList::Step step) const {
  const auto misses = [&](std::uint32_t quad) { return !Box(_list.corners().subspan(quad * 4, 4)).meets(area); };
  while (step.count > 0 && misses(step.first + step.count - 1)) --step.count;
  // Quads within the run stay even if they miss, since a step is one unbroken range. Of quads 10
  // to 14 with only 12 and 13 in the area, the line above drops 14 and this one 10 and 11, which
  // leaves first = 12 and count = 2. The count may reach 0.
  for (; step.count > 0 && misses(step.first); --step.count) ++step.first;
  return step;
}

void GlRenderer::execute(const Target& target, const FrameChanges::Area& part) {
  FrameChanges::Area seen = part;
  // A clip is cut with the part and not with the clip before it, so each Clip step replaces the
  // last one.
  const auto cut = [&](int left, int bottom, int right, int top) {
    seen = {std::max(left, part.left), std::max(bottom, part.bottom), std::min(right, part.right),
            std::min(top, part.top)};
    // GL refuses a negative size, which a clip wholly outside the part would give.
    glScissor(target.area.x + seen.left, target.area.y + seen.bottom, std::max(seen.right - seen.left, 0),
              std::max(seen.top - seen.bottom, 0));
  };
  glEnable(GL_SCISSOR_TEST);
  cut(part.left, part.bottom, part.right, part.top);
  // Clearing obeys the masks for colour and stencil, so both are opened before it. The stencil
  // test must be off for the first steps, which lie under no mask.
  glDisable(GL_STENCIL_TEST);
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  glStencilMask(0xFF);
  glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
  // The number of nested masks. Each has a bit of the stencil.
  int depth = 0;
  // The bits that must be set where something is drawn.
  unsigned maskBits = 0;
  // Draw steps that miss are left out, but mask steps always run, because the depth and the bits
  // must stay in balance for whatever follows.
  for (std::size_t i = 0; i < _boxes.size(); ++i) {
    const DrawList::Step& step = _list.steps()[i];
    const int* clip = step.clip;
    if (step.kind == DrawList::Step::Kind::Clip)
      cut(clip[0], clip[1], clip[0] + clip[2], clip[1] + clip[3]);
    else if (step.kind != DrawList::Step::Kind::Draw)
      execute(step, depth, maskBits);
    else if (_boxes[i].meets(seen))
      execute(trimmedTo(seen, step), depth, maskBits);
  }
}

// Mask steps move through three states: BeginMask draws the shape into a stencil bit, UseMask
// draws what it cuts, EndMask returns to the outer mask. `depth` and `maskBits` live through one
// pass over the list; here they are changed only by mask steps.
void GlRenderer::execute(const DrawList::Step& step, int& depth, unsigned& maskBits) {
  // The stencil has 8 bits a pixel.
  constexpr int kDeepest = 8;
  // Compares the bits of all open masks at once. With an ordinary mask around an inverted one,
  // depth is 2 and maskBits is 01: drawn is where the first bit is set and the second is not.
  const auto testMasks = [&] {
    if (depth == 0) return glDisable(GL_STENCIL_TEST);
    glEnable(GL_STENCIL_TEST);
    glStencilFunc(GL_EQUAL, static_cast<GLint>(maskBits), (1u << depth) - 1);
    glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
  };
  using Kind = DrawList::Step::Kind;
  switch (step.kind) {
    case Kind::BeginMask: {
      if (depth == kDeepest) throw std::logic_error("Masks are nested too deeply");
      const unsigned bit = 1u << depth;
      // Clearing obeys this mask, so only the new bit is emptied and the outer masks stay.
      glStencilMask(bit);
      glClearStencil(0);
      glClear(GL_STENCIL_BUFFER_BIT);
      glEnable(GL_STENCIL_TEST);
      // The new mask counts only within the outer ones.
      glStencilFunc(GL_EQUAL, static_cast<GLint>(maskBits | bit), bit - 1);
      // Writes the bit where the test passes. At depth 1 inside an ordinary mask the reference is
      // 11: only its low bit is compared, and only its high bit is written, because of
      // glStencilMask.
      glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
      glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
      // An inverted mask leaves its bit at 0 here, so later tests pass where the shape was not
      // drawn.
      if (!step.inverted) maskBits |= bit;
      ++depth;
      glEnable(GL_SAMPLE_ALPHA_TO_COVERAGE);
      _masking = true;
      return;
    }
    case Kind::UseMask:
      glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
      glStencilMask(0);
      glDisable(GL_SAMPLE_ALPHA_TO_COVERAGE);
      testMasks();
      _masking = false;
      return;
    // The bit stays in the stencil, but nothing compares it any more, and the next mask at this
    // depth clears it first.
    case Kind::EndMask:
      --depth;
      maskBits &= (1u << depth) - 1;
      testMasks();
      return;
    case Kind::Clip:
    case Kind::Draw:
      break;
  }
  // Trimming may have left no quads.
  if (step.count == 0) return;
  // While a mask's shape is drawn its look doesn't matter, as only alpha is used. A look below 0
  // means none.
  const Program::Shader& shader = _masking ? _program->mask : step.look >= 0 ? _program->look : _program->plain;
  glUseProgram(shader.name);
  const PageTexture& page = _pages[static_cast<std::size_t>(step.page)];
  glBindTexture(GL_TEXTURE_2D, page.name);
  // Set for each step, because pages differ in size and each program has its own copy of the
  // value.
  glUniform2f(shader.page, 1 / (16.0f * static_cast<float>(page.width)), 1 / (16.0f * static_cast<float>(page.height)));
  if (!_masking && step.look >= 0) {
    const Look& look = _list.looks()[static_cast<std::size_t>(step.look)];
    const auto& [mults, offsets] = look.colors;
    glUniform4f(shader.mults, mults.x, mults.y, mults.z, mults.w);
    glUniform4f(shader.offsets, offsets.x, offsets.y, offsets.z, offsets.w);
    glUniform1f(shader.gray, look.gray);
    glUniform1f(shader.covers, look.blend == Blend::Add ? 0 : 1);
  }
  setBlend(step.blend);
  // Six indexes of four bytes for each quad: first = 10 starts at byte 240.
  glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(step.count * 6), GL_UNSIGNED_INT,
                 reinterpret_cast<const void*>(static_cast<std::size_t>(step.first) * 6 * 4));
}

Bitmap GlRenderer::read() const { return _target ? read(*_target) : Bitmap(); }

// Leaves the window's frame bound, so whoever draws on into a target must bind it again, as
// prepare() does.
Bitmap GlRenderer::read(const Target& target) {
  // Without a graphics card the copy doesn't wait for what is still being drawn.
  glFinish();
  // A buffer with several samples a pixel can't be read, so its finished pixels are copied to one without.
  const Area area = target.area;
  GLuint frame = 0, pixels = 0;
  glGenFramebuffers(1, &frame);
  glGenRenderbuffers(1, &pixels);
  glBindFramebuffer(GL_FRAMEBUFFER, frame);
  glBindRenderbuffer(GL_RENDERBUFFER, pixels);
  // As large as the target with its offset, since copyTo() keeps the position. The format must
  // match too, or GL won't resolve the samples.
  glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, area.x + area.width, area.y + area.height);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, pixels);
  target.copyTo(frame);

  Bitmap bitmap(area.width, area.height);
  glPixelStorei(GL_PACK_ALIGNMENT, 4);
  glReadPixels(area.x, area.y, area.width, area.height, GL_RGBA, GL_UNSIGNED_BYTE, bitmap.pixels.data());
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  glDeleteRenderbuffers(1, &pixels);
  glDeleteFramebuffers(1, &frame);

  // GL gives the lowest row first, a Bitmap starts with the top one. Rows are swapped from both
  // ends inwards; of five rows, 0 goes with 4 and 1 with 3, and the middle one stays.
  const std::ptrdiff_t row = static_cast<std::ptrdiff_t>(area.width) * 4;
  const auto line = [&](int y) { return bitmap.pixels.begin() + y * row; };
  for (int low = 0, high = area.height - 1; low < high; ++low, --high)
    std::swap_ranges(line(low), line(low + 1), line(high));
  return bitmap;
}

// Draws everything in one part, without asking FrameChanges, and smooths edges even if the window
// doesn't.
Bitmap GlRenderer::capture(Size visible, float scale, const Paint& paint) {
  const int width = std::max(1, static_cast<int>(std::ceil(visible.width * scale)));
  const int height = std::max(1, static_cast<int>(std::ceil(visible.height * scale)));
  const Target target({0, 0, width, height}, true);
  // The visible size is worked out again from the rounded pixels, so that the scale stays exact. A
  // width of 10.3 at scale 2 gives 21 pixels, and the list then gets 10.5 instead of a slightly
  // stretched 10.3.
  _list.begin({static_cast<float>(width) / scale, static_cast<float>(height) / scale}, width, height);
  paint(_list);
  // The uploads are taken only once, so the next draw() wouldn't hear of them; it must be told
  // here to draw everything again.
  if (upload()) _changes.forget();
  glClearColor(0, 0, 0, 0);
  prepare(target);
  execute(target, {0, 0, width, height});
  return read(target);
}

}  // namespace qel
