#pragma once

#include <memory>

#include "story/Click.h"
#include "story/nodes/FrontNode.h"

namespace qel {

class GuideWidget;

/// The hand of a tutorial, and a bubble with the tutorial's text beside the target of the hand.
class GuideCueNode : public FrontNode {
 public:
  using Config = StageNodeProps;
  struct Show {
    Click::Text data;
    // The position of the bubble.
    StoryPosition position;
    FIELDS(data, position)
  };
  GuideCueNode(RootNode& scene, std::string id, const Config& config);
  ~GuideCueNode() override;

  /// Points at `area`, which is given in the screen's space.
  void point(const Rect& area, const Click::Args& cue);
  void moveTo(const Rect& area);
  /// Shows only the bubble.
  void showText(const Show& args);

  /// The first text is set before the node knows how large the screen is, so the bubble is placed again.
  void laidOut() override { placeBubble(); }

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  void say(const Click::Say& words);
  /// Where the hand comes from: 1 to 7, see GuideWidget.
  int handFrom() const;
  void placeHand();
  /// Whether the target is at the lower edge of the screen.
  bool isLow() const;
  void placeBubble();
  /// The area of a bubble with this middle, moved so that the whole bubble is on the screen.
  Rect bubbleAt(Vec2 middle);
  /// The area of the bubble on this side of the target: "left", "right", "up" or "down".
  Rect bubbleBeside(std::string_view side);
  std::unique_ptr<GuideWidget> _hand;
  Click::Args _cue;
  // The area of the target, in this node's space.
  Rect _area;
};

}  // namespace qel
