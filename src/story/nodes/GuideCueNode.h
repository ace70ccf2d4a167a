#pragma once

#include <memory>

#include "story/Click.h"
#include "story/nodes/FrontNode.h"

namespace qel {

class GuideWidget;

/// The hand of a tutorial, and its words in a bubble beside what the hand points at.
class GuideCueNode : public FrontNode {
 public:
  using Config = StageNodeProps;
  struct Show {
    Click::Text data;
    // Of the bubble
    StoryPosition position;
    FIELDS(data, position)
  };
  GuideCueNode(RootNode& scene, std::string id, const Config& config);
  ~GuideCueNode() override;

  /// `area` is what shall be tapped, on the screen.
  void point(const Rect& area, const Click::Args& cue);
  void moveTo(const Rect& area);
  /// Words alone.
  void showText(const Show& args);

  /// The first words are said before the node knows how large the screen is.
  void laidOut() override { placeBubble(); }

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  void say(const Click::Say& words);
  /// 1 to 7, see GuideWidget
  int handFrom() const;
  void placeHand();
  /// It points at something at the foot of the screen.
  bool low() const;
  void placeBubble();
  /// The place of the words with this middle, kept on the screen.
  Rect bubbleAt(Vec2 middle);
  Rect bubbleBeside(std::string_view side);
  std::unique_ptr<GuideWidget> _hand;
  Click::Args _cue;
  Rect _area;
};

}  // namespace qel
