#pragma once

#include <optional>
#include <string>
#include <vector>

#include "story/Arguments.h"
#include "story/BehaviorNodes.h"

namespace qel {

class GuideWidget;
class MaskNode;

/// How the screen is kept from the player while a tutorial waits or points.
struct GuideMask {
  bool touchMask = false, noSkip = false;
  float opacity = 0;
  template <class F>
  void fields(F& f) {
    f("touchMask", touchMask), f("noSkip", noSkip), f("opacity", opacity);
  }
};

/// Waits until a screen reports a signal. Behind a mask that keeps all touches there is a way out after five seconds.
class Wait : public BaseBehaviorNode {
 public:
  struct Args {
    std::string wait;
    std::optional<GuideMask> mask;
    float duration = 0;  // seconds after which it goes on anyway
    template <class F>
    void fields(F& f) {
      f("wait", wait), f("mask", mask), f("duration", duration);
    }
  };
  explicit Wait(Args args) : _args(std::move(args)) {}
  void abort(std::optional<BehaviorResult> result = {}) override;

 protected:
  std::optional<BehaviorResult> start() override;

 private:
  void stopWaiting();
  Args _args;
  Connection _listening, _skipOffer, _timeout, _leaving;
};

/// Points at something on the screen, and goes on when the player taps it. The tap does there what a tap does.
///
/// What has gone holds nobody: after a moment the player's hands are free until it is back, and a step that can't be
/// skipped is over.
class Click : public BaseBehaviorNode {
 public:
  struct Text {
    std::string str, style = "up";  // a text key; where the bubble is: "left", "right", "up", "down"
    template <class F>
    void fields(F& f) {
      f("str", str), f("style", style);
    }
  };
  /// A bubble at a place of its own, with somebody who says it.
  struct Say {
    std::string content, name, guider;
    StoryPosition position;
    std::vector<float> anchorPoint;
    bool isCampWar = false;
    template <class F>
    void fields(F& f) {
      f("content", content), f("name", name), f("guider", guider), f("position", position);
      f("anchorPoint", anchorPoint), f("isCampWar", isCampWar);
    }
  };
  struct Args {
    std::string click;  // a key of the guide targets: "home.stage_btn"
    GuideMask mask{.touchMask = true};
    std::vector<float> clickSize, offset, textOffset;
    std::optional<Text> text;
    std::optional<Say> say;
    int arrowPos = 3;
    bool hasHand = true, hasEffect = true;
    std::string guideAudio, statisticPoint;
    float duration = 0;
    template <class F>
    void fields(F& f) {
      f("click", click), f("mask", mask), f("clickSize", clickSize), f("offset", offset), f("textOffset", textOffset);
      f("text", text), f("say", say), f("arrowPos", arrowPos), f("hasHand", hasHand), f("hasEffect", hasEffect);
      f("guideAudio", guideAudio), f("statisticPoint", statisticPoint), f("duration", duration);
    }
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
  Connection _following, _skipOffer, _timeout;
  bool _shown = false, _found = false;  // now; ever
  float _missed = 0;                    // seconds
};

/// Runs an action of a node each time an event comes; blocked, the story waits for the first one.
class AddEventListener : public BaseBehaviorNode {
 public:
  struct Args {
    std::string addEventListener, id, target, listener;  // the event; the node and its action
    bool blocked = false, oneshot = false;
    template <class F>
    void fields(F& f) {
      f("addEventListener", addEventListener), f("id", id), f("target", target), f("listener", listener);
      f("blocked", blocked), f("oneshot", oneshot);
    }
  };
  explicit AddEventListener(Args args) : _args(std::move(args)) {}
  void abort(std::optional<BehaviorResult> result = {}) override;

 protected:
  std::optional<BehaviorResult> start() override;

 private:
  Args _args;
};

/// Keeps all touches between two steps, or lets them through again.
void maskScreen(StoryContext& context, bool masked);

}  // namespace qel
