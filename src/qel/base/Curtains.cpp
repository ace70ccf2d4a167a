/*
 * Draws the two curtains and moves them between open and closed. close() and open() only set a
 * direction and a starting point, and update() does the moving frame by frame, so a movement can
 * turn round halfway without a jump. Callbacks given to close() wait in a list until nothing
 * behind can be seen, and opening is held back while pictures are still being painted.
 */
#include "qel/base/Curtains.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/Pictures.h"
#include "engine/Renderer.h"
#include "engine/Stage.h"
#include "qel/base/Client.h"
#include "qel/utils/Audio.h"

namespace qel {

namespace {

constexpr float kClosingSeconds = 0.26f;
constexpr float kOpeningSeconds = 0.34f;
// Seconds. Then the curtains open even if some pictures behind them still aren't painted.
constexpr float kLongestWait = 3;
constexpr int kFolds = 9;
constexpr Color kCloth = Color::hex(0x7C2458);
constexpr Color kFold = Color::hex(0x36144A);
constexpr Color kEdge = Color::hex(0xFFB98A);

/// Draws one of the two curtains, `closed` from 0 to 1. A curtain that is drawn aside keeps all its folds, but
/// narrower.
void drawHalf(Renderer& renderer, const Transform& world, const Look& look, const Rect& area, float closed, bool left) {
  // The extra 6 make the closed halves overlap, so no gap shows in the middle. On an area 1136
  // wide each half is 568 + 6 = 574 wide: the left one ends at 574, the right one begins at 562.
  const float width = closed * (area.width / 2 + 6);
  // Share 0 is the outer side of the area and 1 the inner edge of the curtain, so the same strips
  // serve both halves, mirrored.
  const auto x = [&](float share) { return left ? area.x + width * share : area.right() - width * share; };

  std::vector<Vertex> corners;
  std::vector<std::uint16_t> indexes;
  const auto strip = [&](float from, float to, Color start, Color end) {
    const auto first = static_cast<std::uint16_t>(corners.size());
    const auto lower = [](Color color) { return color.mixed(kFold, 0.45f); };
    corners.insert(corners.end(), {{{x(from), area.y}, {}, lower(start)},
                                   {{x(to), area.y}, {}, lower(end)},
                                   {{x(to), area.top()}, {}, end},
                                   {{x(from), area.top()}, {}, start}});
    for (const int corner : {0, 1, 2, 0, 2, 3}) indexes.push_back(static_cast<std::uint16_t>(first + corner));
  };
  for (int fold = 0; fold < kFolds; ++fold) {
    const float from = static_cast<float>(fold) / kFolds, step = 1.0f / kFolds;
    strip(from, from + step * 0.35f, kFold, kCloth);
    strip(from + step * 0.35f, from + step * 0.75f, kCloth, kCloth.mixed(kEdge, 0.12f));
    strip(from + step * 0.75f, from + step, kCloth.mixed(kEdge, 0.12f), kFold);
  }
  // The bright hem stays 4 units wide however narrow the curtain gets, and fills it below that.
  // The check for 0 avoids a division by zero when fully open.
  const float edge = width > 0 ? std::min(1.0f, 4 / width) : 0;
  strip(1 - edge, 1, kEdge, kEdge);
  renderer.mesh(nullptr, corners, indexes, world, look);
}

}  // namespace

void drawCurtains(Renderer& renderer, const Transform& world, const Look& look, const Rect& area, float share) {
  for (const bool left : {true, false}) drawHalf(renderer, world, look, area, share, left);
}

Curtains::Curtains(Client& client) : _client(client) { setName("curtains").setAnchor({0, 0}); }

void Curtains::onEnter() { stage()->setCovered(true); }

void Curtains::close(std::function<void()> closed) {
  if (_closing && _share >= 1) return closed();
  _waiting.push_back(std::move(closed));
  if (_closing) return;
  // _share is still 1 when open() was called but is waiting for pictures. Nothing moves then, so
  // there is no sound, yet the callbacks wait for the closing time to pass.
  if (_share < 1) _client.get<Audio>().play("Se_drapes_shut");
  _closing = true;
  _from = _share;
  _time = 0;
  setVisible(true);
  needUpdates(true);
}

void Curtains::open() {
  if (!_closing) return;
  _closing = false;
  _waited = 0;
  _from = _share;
  _time = 0;
  needUpdates(true);
}

void Curtains::update(float seconds) {
  if (_time >= 1) return needUpdates(false);
  if (!_closing && _share >= 1) {
    // The screen behind the curtains asks for its pictures when it is first drawn, so at least one frame has to pass.
    _waited += seconds;
    // On the first update after open() both numbers are equal, on the second _waited is larger. A
    // stage that nobody watches skips the whole wait.
    const bool isDrawn = _waited > seconds;
    if (stage()->isWatched() && (!isDrawn || (Pictures::arePainting() && _waited < kLongestWait))) return;
    _client.get<Audio>().play("Se_drapes_open");
  }
  if (!_closing) stage()->setCovered(false);
  // Time counts as a share of the movement, capped at 1 for long frames: 0.13 seconds of closing
  // make 0.5.
  _time = std::min(1.0f, _time + seconds / (_closing ? kClosingSeconds : kOpeningSeconds));
  _share = _closing ? _from + (1 - _from) * Ease::inQuad(_time) : _from * (1 - Ease::outCubic(_time));
  if (_time < 1) return;
  needUpdates(false);
  if (!_closing) {
    setVisible(false);
    return;
  }
  stage()->setCovered(true);
  // The list is emptied before the callbacks run, because one of them may call open() and close()
  // again, which would add to the list during the loop.
  const auto waiting = std::move(_waiting);
  _waiting.clear();
  for (const auto& closed : waiting) closed();
}

void Curtains::draw(Renderer& renderer, const Transform& world, const Look& look) {
  const Size screen = stage()->size();
  drawCurtains(renderer, world, look, {0, 0, screen.width, screen.height}, _share);
}

}  // namespace qel
