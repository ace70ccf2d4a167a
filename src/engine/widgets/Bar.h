#pragma once

#include <string_view>

#include "engine/Node.h"

namespace qel {

class PaperBrush;

/// A bar that fills: health, experience, loading. After setSteps() it is a row of small papers, of which some are lit.
class Bar : public Node {
 public:
  enum class Kind : std::uint8_t { Gold, Health, Foe, Rage };

  explicit Bar(Kind kind = Kind::Gold);
  static Kind kindNamed(std::string_view look);

  /// The share that is filled, from 0 to 100.
  void setPercent(float percent);
  float percent() const { return _percent; }
  void setKind(Kind kind) { _kind = kind; }
  void setSteps(int steps) { _steps = steps; }

  /// The parts of a bar's drawing, for other widgets with a track that fills, such as Slider.
  struct Tones {
    Color top, bottom;
  };
  static Tones tonesOf(Kind kind);
  static void drawSlot(PaperBrush& brush, const Rect& area);
  static void drawFilling(PaperBrush& brush, const Rect& area, Tones tones);

  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 private:
  Kind _kind;
  int _steps = 0;
  float _percent = 0;
};

}  // namespace qel
