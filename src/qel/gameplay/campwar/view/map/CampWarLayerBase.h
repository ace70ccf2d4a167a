#pragma once

#include <string_view>

#include "engine/Node.h"
#include "qel/base/BaseWidget.h"
#include "qel/gameplay/campwar/view/map/CampWarMapContext.h"

namespace qel {

/// A piece of paper on a node, sharp also from near.
Node& putPaper(Node& on, std::string_view picture, float size, Vec2 at = {});

/// One sheet of the hall's picture, over all that lie below it: see CampWarLayerRegist.
class CampWarLayerBase : public BaseWidget {
 public:
  CampWarLayerBase(const CampWarMapContext& context, Node& view) : BaseWidget(context.client, view), context(context) {}

  /// Everything anew: the player comes nearer, or another hall is shown.
  virtual void refresh() = 0;
  /// What one seat shows has changed.
  virtual void refreshGrid(int /*place*/) {}
  /// Armies have set out or come to rest.
  virtual void refreshMarches() {}

 protected:
  const CampWarMapContext& context;
};

}  // namespace qel
