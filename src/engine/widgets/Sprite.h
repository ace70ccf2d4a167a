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

  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 private:
  Picture _picture;
};

}  // namespace qel
