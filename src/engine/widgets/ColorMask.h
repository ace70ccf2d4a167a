#pragma once

#include <deque>
#include <functional>
#include <vector>

#include "engine/Node.h"

namespace qel {

/// A sheet of one colour over all that lies behind it. The sheet can dim, fade, flash, or show what it covers as a
/// negative. A new effect ends the one that runs.
class ColorMask : public Node {
 public:
  ColorMask();

  /// One coloured flash of flashScreen(). Its times are in frames.
  struct Flash {
    Color color = Color::hex(0xFFFFFF);
    float alpha = 1;
    float fadein = 0, duration = 1, fadeout = 0;
    bool colorInvert = false;
  };

  /// Fades to a colour and an opacity from 0 to 255 in so many seconds, or takes them at once.
  void changeMaskLayer(Color color, float opacity, float seconds = 0, std::function<void()> onEnd = {});
  /// Shows everything behind the sheet as its negative for so many seconds.
  void setMaskColorInvert(float seconds);
  /// Shows the flashes one after the other. In the end the sheet is clear.
  void flashScreen(const std::vector<Flash>& flashes, float framesPerSecond, std::function<void()> onEnd = {});
  void clear();

  void update(float seconds) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  struct Step {
    Color color;
    // Opacity at the beginning and at the end of the step
    float from, to;
    float seconds;
    bool inverts = false;
  };
  void beginEffect(std::function<void()> onEnd);

  std::deque<Step> _steps;
  std::function<void()> _onEnd;
  Color _color;
  float _opacity = 0, _elapsed = 0;
  bool _inverts = false;
};

}  // namespace qel
