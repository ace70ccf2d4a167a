#pragma once

#include <string>

#include "story/nodes/FrontNode.h"
#include "story/nodes/TalkBox.h"
#include "story/nodes/TypedWords.h"

namespace qel {

/// Two who shout at each other while a battle waits: each has a side, and stays in sight while the other answers.
class BattleDialogueNode : public FrontNode {
 public:
  using Config = StageNodeProps;
  struct Speak {
    std::string content, name, modelId;
    bool isLeft = true;
    FIELDS(content, name, modelId, isLeft)
  };
  /// A variable of the story: seconds after which a whole line goes on by itself. Without it, and from the first tap
  /// on, lines wait for a tap.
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

  // Who was last shown there.
  std::string _left, _right;
  Node* _speaking = nullptr;
  TypedWords _words{[this] { letterSound(client()); }};
  ActionDefinition::Done _done;
  Connection _timeout;
};

}  // namespace qel
