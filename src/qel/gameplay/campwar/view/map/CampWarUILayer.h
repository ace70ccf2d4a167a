#pragma once

#include <map>

#include "qel/gameplay/campwar/view/map/CampWarSeatLayer.h"

namespace qel {

/// The camp's flags, and from near the names of larger seats. A name that the screen's edge would cut, or that a panel
/// covers, is hidden.
class CampWarUILayer : public CampWarSeatLayer {
 public:
  CampWarUILayer(const CampWarMapContext& context, Node& view);

 protected:
  void showGrid(Node& on, int place) override;

 private:
  void showWholeNames();

  // By their places
  std::map<int, Node*> _names;
};

}  // namespace qel
