#pragma once

#include <string>

#include "story/nodes/FrontNode.h"
#include "story/nodes/TalkBox.h"
#include "story/nodes/TypedWords.h"

namespace qel {

/// A dialogue of two speakers while a battle waits. Each has a side, and stays visible while the other one answers.
class BattleDialogueNode : public FrontNode {
 public:
  using Config = StageNodeProps;
  struct Speak {
    std::string content, name, modelId;
    bool isLeft = true;
    FIELDS(content, name, modelId, isLeft)
  };
  /// A variable of the story: seconds after which a complete line goes on by itself. Without the variable lines wait
  /// for a tap, and so they do after the player's first tap.
  static constexpr std::string_view kLineSeconds = "lineSeconds";

  BattleDialogueNode(RootNode& scene, std::string id, const Config& config);
  void speak(const Speak& args, ActionDefinition::Done done);
  void hideBoth(ActionDefinition::Done done);
  bool onTouch(const Touch& touch) override;
  bool hits(Vec2) const override { return _done != nullptr; }

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  void goOn();

  // The models that were last shown on each side.
  std::string _left, _right;
  Node* _speaking = nullptr;
  TypedWords _words{[this] { letterSound(client()); }};
  ActionDefinition::Done _done;
  Connection _timeout;
};

}  // namespace qel
