/*
 * Turns touches and wheel steps into moves of the camera. onTouch keeps the fingers that are down
 * in _fingers and tells drags, pinches and taps apart; pinches and the wheel both end in zoomAt,
 * which limits the scale and reports it through `zoomed`. At the smallest scale zoomAt clears
 * _scrollable, and drags then move nothing.
 */
#include "qel/gameplay/campwar/view/map/CampWarScrollView.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <utility>

#include "config/ConfigReader.h"
#include "engine/Node.h"
#include "engine/Stage.h"
#include "qel/gameplay/campwar/view/map/CampWarMapContext.h"

namespace qel {
namespace {

/// Takes the mouse wheel wherever its parent can be touched, and leaves touches to the nodes below.
class Wheel : public Node {
 public:
  explicit Wheel(std::function<void(float lines)> turned) : _turned(std::move(turned)) {}
  bool onWheel(Vec2 steps) override {
    _turned(steps.y);
    return true;
  }
  bool hits(Vec2 point) const override { return parent()->hits(point); }

 private:
  std::function<void(float)> _turned;
};

}  // namespace

CampWarScrollView::CampWarScrollView(Client& client, Node& view, Data data)
    : BaseWidget(client, view),
      _data(std::move(data)),
      _innerLayer(view.make<Node>()),
      _camera(*_data.context, _innerLayer) {
  // The camera takes the node's position for the picture's lower left corner, so the anchor has to
  // be there.
  _innerLayer.setAnchor({0, 0}).setTouchable(false);
  _innerLayer.setSize(_data.context->mapSize);
  constexpr float kPerLine = 1.15f;
  // Two lines enlarge the picture by 1.15 * 1.15 = 1.3225; negative lines make it smaller.
  Node& wheel = view.make<Wheel>([this](float lines) {
    const Size size = this->view().size();
    zoomAt(this->view().toWorld({size.width / 2, size.height / 2}), std::pow(kPerLine, lines));
  });
  wheel.setAnchor({0, 0});
  keep(view.touched().connect([this](Node&, const Touch& touch) { onTouch(touch); }));
}

void CampWarScrollView::onTouch(const Touch& touch) {
  constexpr float kClickDistance = 10, kRequestDistance = 20;
  // Cleared only by the first finger to land, so lifting the fingers after a pinch or a drag
  // doesn't count as a tap, even where the drag ended at its start.
  if (touch.phase == Touch::Phase::Began && _fingers.empty()) _dragged = false;
  if (touch.phase == Touch::Phase::Ended || touch.phase == Touch::Phase::Canceled)
    _fingers.erase(touch.id);
  else
    moveFinger(touch);
  _dragged |= _fingers.size() > 1 || (touch.at - touch.start).length() > kClickDistance;
  // The eye moves against the finger so that the picture follows it. At a scale of 0.5, a finger
  // that moves 10 moves the eye by 20.
  if (touch.phase == Touch::Phase::Moved && _scrollable && _dragged && _fingers.size() == 1)
    return _camera.lookAtByPixel(_camera.eye() - (touch.at - touch.previous) * (1 / _camera.scale()));
  if (touch.phase != Touch::Phase::Ended) return;
  const Vec2 center = _camera.eye();
  // The eye is compared with the one noted when a touch last ended while the picture could be
  // scrolled, and is noted again whether or not it has moved far enough for a request.
  if (_scrollable && (center - std::exchange(_cameraCenter, center)).length() >= kRequestDistance)
    _data.onApplyMapData();
  if (!_dragged) _data.tapped(_innerLayer.fromWorld(touch.at));
}

/// Notes where a finger is. When two fingers move apart, the picture between them grows.
void CampWarScrollView::moveFinger(const Touch& touch) {
  const auto apart = [this] { return (_fingers.begin()->second - _fingers.rbegin()->second).length(); };
  // Measured before the new position is stored, since the factor is the ratio of the two
  // distances: from 100 to 110 gives 1.1. It stays 0 unless two fingers are down already, so a
  // finger that lands never zooms.
  const float before = _fingers.size() == 2 ? apart() : 0;
  _fingers[touch.id] = touch.at;
  if (before > 1 && _fingers.size() == 2)
    zoomAt((_fingers.begin()->second + _fingers.rbegin()->second) * 0.5f, apart() / before);
}

void CampWarScrollView::zoomAt(Vec2 worldPos, float factor) {
  ConfigReader& config = world().config();
  const float least = static_cast<float>(config.constant("GB_CampScrollSmallScale").number()),
              most = static_cast<float>(config.constant("GB_CampScrollLargeScale").number());
  const float scale = std::clamp(_camera.scale() * factor, least, most);
  // At the lower limit std::clamp returns `least` itself, so the comparison is exact. The hall is
  // then centred instead of zoomed around the point.
  _scrollable = scale > least;
  _scrollable ? _camera.changeInnerScaleByWorldPos(worldPos, scale) : _camera.changeInnerScale(scale);
  _data.zoomed(scale);
}

}  // namespace qel
