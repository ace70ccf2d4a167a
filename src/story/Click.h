#pragma once

#include <optional>
#include <string>
#include <vector>

#include "story/Arguments.h"
#include "story/BehaviorNodes.h"
#include "story/GuideMask.h"

namespace qel {

/// Points at something on the screen, and goes on when the player taps it. The tap does there what a tap does.
///
/// Without a mask everything else can be tapped, too, and whoever does so is left alone.
///
/// What has gone holds nobody: after a moment the player's hands are free until it is back, and a step that can't be
/// skipped is over.
class Click : public BaseBehaviorNode {
 public:
  struct Text {
    // A text key; where the bubble is: "left", "right", "up", "down"
    std::string str, style = "up";
    FIELDS(str, style)
  };
  /// A bubble at a place of its own, with somebody who says it.
  struct Say {
    std::string content, name, guider;
    StoryPosition position;
    std::vector<float> anchorPoint;
    // With the Seat War's sign.
    bool isCampWar = false;
    FIELDS(content, name, guider, position, anchorPoint, isCampWar)
  };
  struct Args {
    // A key of the guide targets: "home.stage_btn"
    std::string click;
    GuideMask mask{.touchMask = true};
    std::vector<float> clickSize, offset, textOffset;
    std::optional<Text> text;
    std::optional<Say> say;
    int arrowPos = 3;
    bool hasHand = true, hasEffect = true;
    std::string guideAudio, statisticPoint;
    float duration = 0;
    FIELDS(click, mask, clickSize, offset, textOffset, text, say, arrowPos, hasHand, hasEffect, guideAudio,
           statisticPoint, duration)
  };
  explicit Click(Args args) : _args(std::move(args)) {}
  void abort(std::optional<BehaviorResult> result = {}) override;

 protected:
  std::optional<BehaviorResult> start() override;

 private:
  void follow(float seconds);
  void miss(float seconds);
  void tapped();
  void clear();
  Args _args;
  Connection _following, _timeout;
  // Now; ever
  bool _shown = false, _found = false;
  // Seconds
  float _missed = 0;
};

}  // namespace qel
