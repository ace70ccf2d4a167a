#pragma once

#include <functional>
#include <map>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/campwar/view/map/CampWarCamera.h"

namespace qel {

struct Touch;

/// The hall's picture under the player's fingers: dragged while it is larger than the screen, tapped at any time, made
/// larger and smaller by two fingers or the wheel.
class CampWarScrollView : public BaseWidget {
 public:
  struct Data {
    const CampWarMapContext* context = nullptr;
    std::function<void(Vec2 pixel)> tapped;
    std::function<void(float scale)> zoomed;
    /// Called when the player has moved to another part of the hall, because its data may be old.
    std::function<void()> onApplyMapData;
  };
  CampWarScrollView(Client& client, Node& view, Data data);

  /// The node with the whole picture of the hall, which moves when the player drags it.
  Node& getInnerLayer() const { return _innerLayer; }
  CampWarCamera& getCamera() { return _camera; }
  void setScrollable(bool scrollable) { _scrollable = scrollable; }

 private:
  void onTouch(const Touch& touch);
  void moveFinger(const Touch& touch);
  void zoomAt(Vec2 worldPos, float factor);

  const Data _data;
  Node& _innerLayer;
  CampWarCamera _camera;
  // The camera's eye when the last touch ended.
  Vec2 _cameraCenter{-1, -1};
  std::map<int, Vec2> _fingers;
  bool _scrollable = false, _dragged = false;
};

}  // namespace qel
