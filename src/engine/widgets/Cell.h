#pragma once

#include <string_view>

#include "engine/Skin.h"
#include "engine/widgets/Label.h"

namespace qel {

/// A square for goods: paper in the colour of a quality, a window with a picture in it, as many notches as the quality
/// is high, and the number of things (the child "count").
class Cell : public Node {
 public:
  explicit Cell(float side = 96);

  void setPicture(Picture picture) { _picture = std::move(picture); }
  /// Shows the icon of this name, from the art data or drawn by its kind.
  void setIcon(std::string_view id);
  /// Sets the quality, from 1 to 6; 0 is an empty place.
  void setQuality(int quality) { _quality = quality; }
  int quality() const { return _quality; }
  void setCount(std::string_view text);
  void setChosen(bool chosen);
  void setLocked(bool locked);
  void setRedPoint(bool shown) { _redPoint = shown; }
  bool redPoint() const { return _redPoint; }

  Node& setSize(Size size) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 private:
  /// Chooses the constructor for clone(), which makes no children, because those of the original are copied.
  struct ForClone {};
  explicit Cell(ForClone) {}
  Picture _picture, _lock;
  int _quality = 0;
  bool _chosen = false, _locked = false, _redPoint = false;
  Label* _count = nullptr;
};

}  // namespace qel
