#pragma once

#include <map>

#include "qel/gameplay/campwar/view/map/CampWarSeatLayer.h"

namespace qel {

/// The camp's flags, and from near the names that people use. One that is cut by the screen's edge or lies under a card
/// isn't shown: half a name says nothing.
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
