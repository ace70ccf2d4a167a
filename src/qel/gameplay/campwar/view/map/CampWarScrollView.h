#pragma once

#include <functional>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/campwar/view/map/CampWarCamera.h"

namespace qel {

struct Touch;

/// The hall's picture under the player's finger: dragged while it is larger than the screen, tapped at any time.
class CampWarScrollView : public BaseWidget {
 public:
  struct Data {
    const CampWarMapContext* context = nullptr;
    std::function<void(Vec2 pixel)> tapped;
    /// The player looks at another part, so what is known of it may be old.
    std::function<void()> onApplyMapData;
  };
  CampWarScrollView(Client& client, Node& view, Data data);

  /// The picture itself.
  Node& getInnerLayer() const { return _innerLayer; }
  CampWarCamera& getCamera() { return _camera; }
  void setScrollable(bool scrollable) { _scrollable = scrollable; }

 private:
  void onTouch(const Touch& touch);

  const Data _data;
  Node& _innerLayer;
  CampWarCamera _camera;
  Vec2 _cameraCenter{-1, -1};  // at the last end of a touch
  bool _scrollable = false, _dragged = false;
};

}  // namespace qel
