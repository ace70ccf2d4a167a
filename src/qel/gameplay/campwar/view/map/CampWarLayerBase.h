#pragma once

#include <string_view>

#include "engine/Node.h"
#include "qel/base/BaseWidget.h"
#include "qel/gameplay/campwar/view/map/CampWarMapContext.h"

namespace qel {

/// Adds a picture to a node that stays sharp when the camera is near.
Node& addSharpPicture(Node& on, std::string_view picture, float size, Vec2 at = {});

/// One layer of the hall's picture. CampWarLayerRegist has them in their order.
class CampWarLayerBase : public BaseWidget {
 public:
  CampWarLayerBase(const CampWarMapContext& context, Node& view) : BaseWidget(context.client, view), context(context) {}

  /// Draws everything anew, because the player has come nearer or sees another hall.
  virtual void refresh() = 0;
  /// What one seat shows has changed.
  virtual void refreshGrid(int /*place*/) {}
  /// Armies have set out or come to rest.
  virtual void refreshMarches() {}

 protected:
  const CampWarMapContext& context;
};

}  // namespace qel
