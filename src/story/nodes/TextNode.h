#pragma once

#include <string>

#include "story/StageNode.h"

namespace qel {

class Narration;

/// A caption that appears letter by letter and waits for a tap.
class TextNode : public StageNode {
 public:
  using Config = StageNodeProps;
  struct TypeOut {
    // A text key
    std::string content;
    // Seconds a character
    float interval = 0.06f;
    FIELDS(content, interval)
  };
  struct SetText {
    // The text itself, not a key.
    std::string content;
    FIELDS(content)
  };
  TextNode(RootNode& scene, std::string id, const Config& config);

  void setVolatileProps(const StageNodeProps& props) override;
  ActionDefinition::Stop typeOut(const TypeOut& args, ActionDefinition::Done done);
  void setText(const SetText& args);

  bool completeText() override;

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  Narration& _narration;
};

}  // namespace qel
