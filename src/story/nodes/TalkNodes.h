#pragma once

#include <string>
#include <vector>

#include "story/nodes/FillNode.h"

namespace qel {

/// A plain panel with somebody's head and words, for talk over other screens.
class SimpleDialogueNode : public FrontNode {
 public:
  using Config = StageNodeProps;
  struct Speak {
    std::string content, name, modelId;
    template <class F>
    void fields(F& f) {
      f("content", content), f("name", name), f("modelId", modelId);
    }
  };
  SimpleDialogueNode(RootNode& scene, std::string id, const Config& config);
  void speak(const Speak& args, ActionDefinition::Done done);
  bool onTouch(const Touch& touch) override;
  bool hits(Vec2) const override { return _done != nullptr; }

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  ActionDefinition::Done _done;
};

/// Two who shout at each other while a battle waits: each has a side, and stays in sight while the other answers.
class BattleDialogueNode : public FrontNode {
 public:
  using Config = StageNodeProps;
  struct Speak {
    std::string content, name, modelId;
    bool isLeft = true;
    template <class F>
    void fields(F& f) {
      f("content", content), f("name", name), f("modelId", modelId), f("isLeft", isLeft);
    }
  };
  BattleDialogueNode(RootNode& scene, std::string id, const Config& config);
  void speak(const Speak& args, ActionDefinition::Done done);
  void hideBoth(ActionDefinition::Done done);
  bool onTouch(const Touch& touch) override;
  bool hits(Vec2) const override { return _done != nullptr; }

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  std::string _left, _right;  // who was last shown there
  Node* _speaking = nullptr;
  ActionDefinition::Done _done;
};

/// Two paper cups and a string between two places. Each line leaves its speaker's cup and is pegged to the string; those
/// before it move up, darker.
class PhoneDialogueNode : public FrontNode {
 public:
  using Config = StageNodeProps;
  struct Line {
    std::string location = "Left", modelId, name, text, type;
    template <class F>
    void fields(F& f) {
      f("location", location), f("modelId", modelId), f("name", name), f("text", text), f("type", type);
    }
  };
  struct Speak {
    std::string modelId, name;
    std::vector<Line> content;
    template <class F>
    void fields(F& f) {
      f("modelId", modelId), f("name", name), f("content", content);
    }
  };
  PhoneDialogueNode(RootNode& scene, std::string id, const Config& config);
  void speak(const Speak& args, ActionDefinition::Done done);
  bool onTouch(const Touch& touch) override;

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  void dress(const Speak& args);
  void next();
  std::vector<Line> _lines;
  std::size_t _next = 0;
  ActionDefinition::Done _done;
};

/// Somebody calls: a cup drops in on its string and shakes. A tap answers; after a while it answers itself.
class PhoneDialogueTipsNode : public FrontNode {
 public:
  using Config = StageNodeProps;
  struct Show {
    std::string modelId, text;  // who calls; the key of the name
    template <class F>
    void fields(F& f) {
      f("modelId", modelId), f("text", text);
    }
  };
  PhoneDialogueTipsNode(RootNode& scene, std::string id, const Config& config);
  void show(const Show& args, ActionDefinition::Done done);
  bool onTouch(const Touch& touch) override;
  bool hits(Vec2) const override { return _done != nullptr; }

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  void answer();
  ActionDefinition::Done _done;
};

}  // namespace qel
