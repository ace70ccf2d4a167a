#include "qel/gameplay/campwar/view/map/CampWarScrollView.h"

#include <utility>

#include "engine/Node.h"
#include "engine/Stage.h"
#include "qel/gameplay/campwar/view/map/CampWarMapContext.h"

namespace qel {

CampWarScrollView::CampWarScrollView(Client& client, Node& view, Data data)
    : BaseWidget(client, view), _data(std::move(data)), _innerLayer(view.make<Node>()), _camera(*_data.context, _innerLayer) {
  _innerLayer.setAnchor({0, 0}).setTouchable(false);
  _innerLayer.setSize(_data.context->mapSize);
  keep(view.touched().connect([this](Node&, const Touch& touch) { onTouch(touch); }));
}

void CampWarScrollView::onTouch(const Touch& touch) {
  constexpr float kClickDistance = 10, kRequestDistance = 20;
  if (touch.phase == Touch::Phase::Began) _dragged = false;
  _dragged |= (touch.at - touch.start).length() > kClickDistance;
  if (touch.phase == Touch::Phase::Moved && _scrollable && _dragged)
    return _camera.lookAtByPixel(_camera.eye() - (touch.at - touch.previous) * (1 / _camera.scale()));
  if (touch.phase != Touch::Phase::Ended) return;
  if (!_dragged) return _data.tapped(_innerLayer.fromWorld(touch.at));
  if (!_scrollable) return;
  const Vec2 center = _camera.eye();
  if ((center - std::exchange(_cameraCenter, center)).length() >= kRequestDistance) _data.onApplyMapData();
}

}  // namespace qel
