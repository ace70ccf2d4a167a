#pragma once

#include <string>

#include "story/nodes/FrontNode.h"

namespace qel {

/// Lets the player choose an answer. The choice becomes the variable "curOptionId" of the run, and joins the list
/// "option", which the code that started the story can read.
class OptionNode : public FrontNode {
 public:
  struct Config : StageNodeProps {
    // Any text here, such as "portrait", shows the player's head on each answer.
    std::string style;
    template <class F>
    void fields(F& f) {
      StageNodeProps::fields(f);
      f("style", style);
    }
  };
  struct Speak {
    // The answers are the records of the table "Option" that have this `Lib`.
    std::string option;
    // The most answers that are shown; 0 shows all.
    int optionNums = 0;
    FIELDS(option, optionNums)
  };
  OptionNode(RootNode& scene, std::string id, const Config& config);
  void speak(const Speak& args, ActionDefinition::Done done);
  bool onTouch(const Touch&) override { return true; }
  bool hits(Vec2) const override { return _done != nullptr; }

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  void choose(const std::string& id, Node& chosen);
  ActionDefinition::Done _done;
};

}  // namespace qel
