#pragma once

#include <optional>
#include <string>
#include <vector>

#include "story/Arguments.h"
#include "story/BehaviorNodes.h"
#include "story/GuideMask.h"

namespace qel {

/// Points at a target on the screen, and goes on when the player taps it. The tap also presses the target.
///
/// Without a mask everything else can be tapped, too. When the target disappears by that, the tutorial stops.
///
/// With a mask a target that has disappeared blocks nobody: after a moment the screen takes touches until the target is
/// back. A step that can't be skipped ends instead.
class Click : public BaseBehaviorNode {
 public:
  struct Text {
    // `str` is a text key, `style` the side of the target where the bubble is: "left", "right", "up", "down".
    std::string str, style = "up";
    FIELDS(str, style)
  };
  /// A bubble that can have a position of its own, and the name and face of a speaker.
  struct Say {
    std::string content, name, guider;
    StoryPosition position;
    std::vector<float> anchorPoint;
    // Whether the bubble has the sign of the Seat War.
    bool isCampWar = false;
    FIELDS(content, name, guider, position, anchorPoint, isCampWar)
  };
  struct Args {
    // A key of GuideTargets, such as "home.stage_btn".
    std::string click;
    GuideMask mask{.touchMask = true};
    // All in pixels: `clickSize` replaces the target's own size, `offset` moves the area to tap, `textOffset` the
    // bubble.
    std::vector<float> clickSize, offset, textOffset;
    std::optional<Text> text;
    std::optional<Say> say;
    // 1 to 7: where the hand comes from, see GuideWidget.
    int arrowPos = 3;
    bool hasHand = true, hasEffect = true;
    std::string guideAudio, statisticPoint;
    // Seconds after which the step ends without a tap; 0 for never.
    float duration = 0;
    FIELDS(click, mask, clickSize, offset, textOffset, text, say, arrowPos, hasHand, hasEffect, guideAudio,
           statisticPoint, duration)
  };
  explicit Click(Args args) : _args(std::move(args)) {}
  void abort(std::optional<BehaviorResult> result = {}) override;

 protected:
  std::optional<BehaviorResult> start() override;

 private:
  /// Moves hand and mask to where the target is now. `seconds` have passed since the last call.
  void follow(float seconds);
  void waitForTarget(float seconds);
  void tapped();
  void clear();
  Args _args;
  Connection _following, _timeout;
  // Whether the target is shown now, and whether it was ever found.
  bool _shown = false, _found = false;
  // Seconds since the target was last on the screen.
  float _missingSeconds = 0;
};

}  // namespace qel
