#pragma once

#include <string>
#include <vector>

#include "story/StageNode.h"

namespace qel {

class Label;
class Panel;

/// A caption that types itself out.
class TextNode : public StageNode {
 public:
  using Config = StageNodeProps;
  struct TypeOut {
    std::string content;     // a text key
    float interval = 0.06f;  // seconds a character
    template <class F>
    void fields(F& f) {
      f("content", content), f("interval", interval);
    }
  };
  struct SetText {
    std::string content;  // as it stands
    template <class F>
    void fields(F& f) {
      f("content", content);
    }
  };
  TextNode(RootNode& scene, std::string id, const Config& config);

  void setVolatileProps(const StageNodeProps& props) override;
  ActionDefinition::Stop typeOut(const TypeOut& args, ActionDefinition::Done done);
  void setText(const SetText& args);

  bool hurry() override;

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  void write(const std::string& words);
  Panel& _card;
  Label& _label;
  ActionDefinition::Done _typed;
};

/// Tells something between two scenes, one text after another, in the player's time: a tap completes, the next goes on.
class AsideNode : public StageNode {
 public:
  using Config = StageNodeProps;
  struct Play {
    std::vector<std::string> texts;
    template <class F>
    void fields(F& f) {
      f("texts", texts);
    }
  };
  AsideNode(RootNode& scene, std::string id, const Config& config);

  void play(const Play& args, ActionDefinition::Done done);
  bool hurry() override;

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  void next();
  void read();
  Panel& _card;
  Label& _label;
  std::vector<std::string> _texts;
  std::size_t _next = 0;
  bool _typing = false;
  ActionDefinition::Done _done;
};

/// A card on threads: where we are now, and when.
class ChangeMapAnimNode : public StageNode {
 public:
  using Config = StageNodeProps;
  struct Play {
    std::string bgRes, placeName, time;
    template <class F>
    void fields(F& f) {
      f("bgRes", bgRes), f("placeName", placeName), f("time", time);
    }
  };
  ChangeMapAnimNode(RootNode& scene, std::string id, const Config& config);
  void play(const Play& args, ActionDefinition::Done done);

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }
};

/// The eight troupes of the Cup, who is out, and the one that this is about.
class FinalEightAnimNode : public StageNode {
 public:
  using Config = StageNodeProps;
  struct Play {
    std::string teamName;      // a text key
    int weedOutNums = 0;       // how many are out, from the end of the cards
    std::vector<std::string> cardData;
    template <class F>
    void fields(F& f) {
      f("teamName", teamName), f("weedOutNums", weedOutNums), f("cardData", cardData);
    }
  };
  FinalEightAnimNode(RootNode& scene, std::string id, const Config& config);
  void play(const Play& args, ActionDefinition::Done done);

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }
};

}  // namespace qel
