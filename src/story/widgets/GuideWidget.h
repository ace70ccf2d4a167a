#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "qel/base/BaseWidget.h"

namespace qel {

/// Shows a beginner where to act: a ring that pulses and a hand that taps, or a hand that drags. The middle of the
/// widget is the place to touch.
class GuideWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/PianoGuideWidget.csb";
  struct Data {
    // "click" or "drag".
    std::string style = "click";
    // 1 to 7: where the hand comes from.
    std::optional<int> arrowPos;
  };
  /// Which parts show: the ring or frame, and the hand.
  struct Shown {
    bool hasEffect = true, hasHand = true;
  };
  GuideWidget(Client& client, Node& view, Data data);

  /// The style "big" frames the whole target, "embattle" shows neither ring nor hand, others show both. `offset` moves
  /// the hand.
  void updateView(std::string_view style, int arrowPos = 3, Vec2 offset = {}, std::optional<Shown> shown = {});
  /// 1 to 7: where the hand comes from.
  void placeHand(int arrowPos, Vec2 offset = {});
  /// Sets the size of the frame that the style "big" shows.
  void setFrame(Size size);

 private:
  bool _drags;
};

}  // namespace qel
