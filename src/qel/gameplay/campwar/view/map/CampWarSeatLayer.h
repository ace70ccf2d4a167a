#pragma once

#include <string>
#include <vector>

#include "qel/gameplay/campwar/view/map/CampWarLayerBase.h"

namespace qel {

/// A layer with something for each seat. Only seats that have changed are drawn anew.
class CampWarSeatLayer : public CampWarLayerBase {
 public:
  using CampWarLayerBase::CampWarLayerBase;
  void refresh() override;
  void refreshGrid(int place) override;
  /// The node that holds everything of a seat. Its position is the middle of the seat's floor.
  Node& getGridView(int place) const { return *_grids.at(static_cast<std::size_t>(place)); }

 protected:
  virtual void showGrid(Node& on, int place) = 0;

 private:
  std::vector<Node*> _grids;
  std::string _layoutId;
};

}  // namespace qel
