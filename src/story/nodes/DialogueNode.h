#pragma once

#include <optional>
#include <string>
#include <vector>

#include "story/nodes/FrontNode.h"
#include "story/nodes/PortraitNode.h"
#include "story/nodes/TalkBox.h"
#include "story/nodes/TypedWords.h"

namespace qel {

/// The talk of a scene: a box with the words, page after page, and the puppets that speak them. Whoever speaks stands
/// in the light. One tap completes a page, the next one turns it.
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
    // Of the name: "left", "right", or "center" for words that nobody speaks.
    std::string location = "left";
    // A text key
    std::string name;
    // The first one is lit, all others are not.
    std::optional<std::vector<std::string>> speakings;
    // Text keys, one a page.
    std::vector<std::string> content;
    std::string staticPoint, audio;
    // Seconds after which the story goes on without a tap.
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
  /// The box goes; puppets stay unless told.
  void hideBox(const Hide& args);
  void reset();

  bool onTouch(const Touch& touch) override;
  bool hurry() override;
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
  // The one that shows now.
  Node* _box = nullptr;
  TypedWords _words{[this] { letterSound(client(), !_speaker.empty()); }};
  std::vector<std::string> _pages;
  std::size_t _page = 0;
  std::string _speaker;
  ActionDefinition::Done _done;
  Connection _timeout;
  // The box has risen once; later it stands there at once.
  bool _opened = false;
};

}  // namespace qel
