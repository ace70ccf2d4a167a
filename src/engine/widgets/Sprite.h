#pragma once

#include <string_view>

#include "engine/Node.h"
#include "engine/Picture.h"

namespace qel {

/// Shows a picture. Its size is the picture's unless it is set; a picture with insets then stretches as a nine-slice.
class Sprite : public Node {
 public:
  Sprite() = default;
  explicit Sprite(Picture picture) { setPicture(std::move(picture)); }
  explicit Sprite(std::string_view name);

  void setPicture(Picture picture);
  void setPicture(std::string_view name);
  const Picture& picture() const { return _picture; }

  /// Shows only a part: a bar from one side, or a sector clockwise from the top.
  enum class Fill { Whole, FromLeft, FromRight, FromBottom, FromTop, Radial };
  void setFill(Fill fill, float share);
  float fillShare() const { return _share; }

  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 private:
  void drawSector(Renderer& renderer, const Transform& world, const Look& look) const;

  Picture _picture;
  Fill _fill = Fill::Whole;
  float _share = 1;
};

}  // namespace qel
