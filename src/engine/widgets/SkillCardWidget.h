#pragma once

#include <string_view>

#include "engine/Skin.h"
#include "engine/widgets/Label.h"

namespace qel {

/// A skill as a card to play: its window has the colour of its cost, from 1 to 3. While the player has too little
/// energy for it, the card lies dark side up; it turns over when that changes. A card with a title shows it at its
/// foot.
class SkillCardWidget : public Node {
 public:
  explicit SkillCardWidget(Size size = {49, 76});

  void setPicture(Picture picture) { _picture = std::move(picture); }
  /// A small picture that is repeated behind the skill's, to show whose card it is.
  void setPattern(Picture pattern) { _pattern = std::move(pattern); }
  void setCost(int cost);
  /// Marks a cost that is higher than the skill's own.
  void setRaised(bool raised);
  void setTitle(std::string_view title);
  void setPayable(bool payable);
  bool payable() const { return _payable; }

  Node& setSize(Size size) override;
  void update(float seconds) override;
  void drawTree(Renderer& renderer, const Transform& world, const Look& look) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 private:
  /// Chooses the constructor for clone(), which makes no children, because those of the original are copied.
  struct ForClone {};
  explicit SkillCardWidget(ForClone) {}
  /// Gives the texts the colours for the lit side of the card, or for the dark one.
  void showSide(bool lit);
  void placeTexts();
  void drawPaper(PaperBrush& brush, const Rect& window) const;
  void drawPattern(Renderer& renderer, const Transform& world, const Look& look, const Rect& window) const;
  void drawTag(PaperBrush& brush) const;

  Picture _picture, _pattern;
  int _cost = 1;
  bool _raised = false;
  bool _payable = true;
  // The lit side of the card lies up.
  bool _lit = true;
  // 0 to 1 while the card turns over.
  float _turning = 1;
  Label* _costLabel = nullptr;
  Label* _title = nullptr;
};

}  // namespace qel
