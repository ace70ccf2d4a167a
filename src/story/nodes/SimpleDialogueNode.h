/*
 * Declares a talk panel that reacts to touches just while a line waits for its done callback.
 */
#pragma once

#include <string>

#include "story/nodes/FrontNode.h"
#include "story/nodes/TalkBox.h"
#include "story/nodes/TypedWords.h"

namespace qel {

/// A plain panel with somebody's head and words, for talk over other screens.
class SimpleDialogueNode : public FrontNode {
 public:
  using Config = StageNodeProps;
  struct Speak {
    std::string content, name, modelId;
    FIELDS(content, name, modelId)
  };
  SimpleDialogueNode(RootNode& scene, std::string id, const Config& config);
  void speak(const Speak& args, ActionDefinition::Done done);
  bool onTouch(const Touch& touch) override;
  // The place of the touch doesn't matter: a tap anywhere serves the waiting line.
  bool hits(Vec2) const override { return _done != nullptr; }

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  // The client is looked up when a sound is due, not while the node is built.
  TypedWords _words{[this] { letterSound(client()); }};
  // Set from speak() until the line ends; it also marks that a line is waiting.
  ActionDefinition::Done _done;
};

}  // namespace qel
