#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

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

/// A layer with something for each seat. Only seats that have changed are drawn anew.
class CampWarSeatLayer : public CampWarLayerBase {
 public:
  using CampWarLayerBase::CampWarLayerBase;
  void refresh() override;
  void refreshGrid(int place) override;
  /// Everything of a seat hangs on this node; its middle is that of the floor.
  Node& getGridView(int place) const { return *_grids.at(static_cast<std::size_t>(place)); }

 protected:
  virtual void showGrid(Node& on, int place) = 0;

 private:
  std::vector<Node*> _grids;
  std::string _layoutId;
};

/// A kind of layer. The table of all, from the lowest, is CampWarLayerRegist's.
struct CampWarLayerKind {
  std::string_view name;
  std::unique_ptr<CampWarLayerBase> (*creator)(const CampWarMapContext& context, Node& view);
};
const std::vector<CampWarLayerKind>& CampWarLayerRegist();

}  // namespace qel
