#pragma once

#include <string>
#include <vector>

#include "story/nodes/FrontNode.h"
#include "story/nodes/TalkBox.h"
#include "story/nodes/TypedWords.h"

namespace qel {

/// A phone call: two paper cups and a string between two places. The latest line hangs on the string; earlier lines
/// move up and get darker.
class PhoneDialogueNode : public FrontNode {
 public:
  using Config = StageNodeProps;
  struct Line {
    std::string location = "Left", modelId, name, text, type;
    bool isRight() const { return location == "Right"; }
    FIELDS(location, modelId, name, text, type)
  };
  struct Speak {
    std::string modelId, name;
    // The scenery where the caller stands.
    std::string from = "louding";
    std::vector<Line> content;
    FIELDS(modelId, name, from, content)
  };
  PhoneDialogueNode(RootNode& scene, std::string id, const Config& config);
  void speak(const Speak& args, ActionDefinition::Done done);
  bool onTouch(const Touch& touch) override;

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  /// Shows scenery and a puppet at each end of the string.
  void showBothEnds(const Speak& args);
  void showSpeaker(const Line& line);
  void next();
  TypedWords _words{[this] { letterSound(client()); }};
  std::vector<Line> _lines;
  std::size_t _next = 0;
  ActionDefinition::Done _done;
};

}  // namespace qel
