#pragma once

#include "engine/Skin.h"
#include "engine/widgets/Label.h"

namespace qel {

/// A small round mark that tells of something new, on the upper right corner of the node that it marks.
class RedPoint : public Node {
 public:
  /// A green point marks what the player may do, but need not.
  enum class Kind : std::uint8_t { Red, Green };
  explicit RedPoint(Kind kind = Kind::Red) : _kind(kind) { setSize({20, 20}); }
  /// Sets how many new things there are. One is a point without a number, more than 99 are "99+".
  void setNumber(int number);
  static void paint(Renderer& renderer, const Transform& world, const Look& look, Vec2 middle, Kind kind = Kind::Red,
                    float width = 20);
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 private:
  Kind _kind;
  // Null until there is a number of 2 or more.
  Label* _number = nullptr;
};

}  // namespace qel
