#pragma once

#include <string_view>

#include "engine/Skin.h"
#include "engine/widgets/Label.h"

namespace qel {

/// A square to tick, with its text (the child "name") beside it. A tap on either changes it.
class CheckBox : public Node {
 public:
  explicit CheckBox(std::string_view text = {}, Surface surface = Surface::Night);

  /// changed() signals only what the player does, not this.
  void setOn(bool on) { _on = on; }
  bool on() const { return _on; }
  Signal<bool>& changed() { return _changed; }
  Label& caption() { return *_caption; }

  void tap() override;
  bool onTouch(const Touch& touch) override;
  Size naturalSize(float limit) override;
  void laidOut() override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 private:
  /// Chooses the constructor for clone(), which makes no children, because those of the original are copied.
  struct ForClone {};
  explicit CheckBox(ForClone) {}
  void toggle();
  bool _on = false;
  Picture _tick = Skin::sign("tick", 24, Color::hex(0x3D1A30));
  Label* _caption = nullptr;
  Signal<bool> _changed;
};

}  // namespace qel
