#pragma once

#include <optional>
#include <string>
#include <vector>

#include "story/nodes/FrontNode.h"
#include "story/nodes/PortraitNode.h"
#include "story/nodes/TalkBox.h"
#include "story/nodes/TypedWords.h"

namespace qel {

/// The dialogue of a scene: a box with the text, page by page, and the puppets that speak. The speaker is lit up. One
/// tap completes a page, the next tap shows the next page.
class DialogueNode : public FrontNode {
 public:
  using Config = StageNodeProps;
  struct Portrait : PortraitNode::Config {
    std::string id;
    template <class F>
    void fields(F& f) {
      PortraitNode::Config::fields(f);
      f("id", id);
    }
  };
  struct Speak {
    // The side of the name: "left" or "right", or "center" for narration.
    std::string location = "left";
    // A text key
    std::string name;
    // Ids of the speaking puppets. The first one is lit up, all others are not.
    std::optional<std::vector<std::string>> speakings;
    // Text keys, one a page.
    std::vector<std::string> content;
    // A point of the statistics, and an id of the table "Sound".
    std::string staticPoint, audio;
    // Seconds after which the story goes on without a tap; 0 for never.
    float duration = 0;
    FIELDS(location, name, speakings, content, staticPoint, audio, duration)
  };
  struct Hide {
    bool clearPortrait = false;
    FIELDS(clearPortrait)
  };
  DialogueNode(RootNode& scene, std::string id, const Config& config);

  void addPortrait(const Portrait& args);
  void removePortrait(const Portrait& args);
  void clearPortraits();
  ActionDefinition::Stop speak(const Speak& args, ActionDefinition::Done done);
  /// Hides the box, and with `clearPortrait` the puppets.
  void hideBox(const Hide& args);
  /// Hides box and puppets, and ignores the rest of a burst of taps. Tutorials end a dialogue with it.
  void reset();

  bool onTouch(const Touch& touch) override;
  bool completeText() override;
  bool hits(Vec2) const override { return _done != nullptr; }

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  std::vector<PortraitNode*> portraits() const;
  void activeSpeakings(const std::vector<std::string>& speakings);
  void showBox(const Speak& args);
  bool standsInTheMiddle(std::string_view portrait) const;
  bool next();
  void setTalking(bool talks);

  Node& _layout;
  // The box that shows now: "speech" or "narration".
  Node* _box = nullptr;
  TypedWords _words{[this] { letterSound(client(), !_speaker.empty()); }};
  std::vector<std::string> _pages;
  std::size_t _page = 0;
  std::string _speaker;
  ActionDefinition::Done _done;
  Connection _timeout;
  // Whether the box has already come up from below. Later texts show it in its place at once.
  bool _opened = false;
};

}  // namespace qel
