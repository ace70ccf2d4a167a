#pragma once

#include <optional>
#include <string>
#include <vector>

#include "qel/base/widgets/LoopGroupWidget.h"
#include "qel/base/widgets/LoopWidget.h"
#include "story/nodes/FillNode.h"

namespace qel {

class Sprite;

/// A picture on the stage.
class ImageNode : public StageNode {
 public:
  struct Config : StageNodeProps {
    std::string image;
    template <class F>
    void fields(F& f) {
      StageNodeProps::fields(f);
      f("image", image);
    }
  };
  struct Change {
    std::string image;
    template <class F>
    void fields(F& f) {
      f("image", image);
    }
  };
  ImageNode(RootNode& scene, std::string id, const Config& config);
  void changeTexture(const Change& args);

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  Sprite& _sprite;
};

/// The scenery of the scene, as a node: "changeTexture" brings other scenery, and everybody stays where they are.
class BackgroundNode : public StageNode {
 public:
  using Config = StageNodeProps;
  BackgroundNode(RootNode& scene, std::string id, const Config&) : StageNode(scene, std::move(id)) {}
  void changeTexture(const ImageNode::Change& args);

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }
};

/// Goods or a currency, as players know them.
class ItemIconNode : public StageNode {
 public:
  struct Config : StageNodeProps {
    std::string itemId;
    template <class F>
    void fields(F& f) {
      StageNodeProps::fields(f);
      f("itemId", itemId);
    }
  };
  ItemIconNode(RootNode& scene, std::string id, const Config& config);
};

/// Groups others.
class ContainerNode : public StageNode {
 public:
  using Config = StageNodeProps;
  ContainerNode(RootNode& scene, std::string id, const Config&) : StageNode(scene, std::move(id)) {}
};

enum class CameraMoveType { kHorizontal = 1, kVertical, kBoth };

/// Pans and zooms the whole stage. It never looks beyond the scenery.
class CameraNode : public StageNode {
 public:
  using Config = StageNodeProps;
  struct Move {
    std::vector<float> position;       // a point of the screen that comes to its middle
    std::vector<float> deltaPosition;  // or how far the camera goes; the stage then goes the other way
    std::string focus;                 // or a node to look at
    bool oneshot = false;              // looks once, and does not follow it
    float duration = 0;
    CameraMoveType moveType = CameraMoveType::kHorizontal;
    template <class F>
    void fields(F& f) {
      f("position", position), f("deltaPosition", deltaPosition), f("focus", focus), f("oneshot", oneshot);
      f("duration", duration), f("moveType", moveType);
    }
  };
  struct Scale {
    float scale = 1, duration = 0;
    template <class F>
    void fields(F& f) {
      f("scale", scale), f("duration", duration);
    }
  };
  CameraNode(RootNode& scene, std::string id, const Config&) : StageNode(scene, std::move(id)) {}
  ActionDefinition::Stop moveTo(const Move& args, ActionDefinition::Done done);
  ActionDefinition::Stop moveBy(const Move& args, ActionDefinition::Done done);
  ActionDefinition::Stop scaleTo(const Scale& args, ActionDefinition::Done done);
  ActionDefinition::Stop movingshot(const Move& args, ActionDefinition::Done done);
  void update(float seconds) override;

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  ActionDefinition::Stop pan(Vec2 from, Vec2 way, const Move& args, ActionDefinition::Done done);
  /// Where the stage may stand, so that it still covers the screen.
  Vec2 within(Vec2 position, float scale) const;
  std::optional<Vec2> wayTo(const std::string& node) const;
  Move _follows;
  /// Where moveBy wanted the stage, also beyond the edge of the scenery: the way back begins there, or it would end
  /// beyond the place where the camera was at first.
  std::optional<Vec2> _wanted;
};

/// Skips the rest of a scene. Nothing is asked, and nothing is lost: the story counts as seen.
class SkipButtonNode : public FrontNode {
 public:
  using Config = StageNodeProps;
  SkipButtonNode(RootNode& scene, std::string id, const Config& config);
  void tap() override { onClickSkip(); }
  void onClickSkip();
};

/// The way out of a tutorial that waits for something that doesn't come.
class GuideSkipButtonNode : public FrontNode {
 public:
  using Config = StageNodeProps;
  GuideSkipButtonNode(RootNode& scene, std::string id, const Config& config);
  void showFor(const std::string& waitType);
  void onClickSkip();

 private:
  std::string _waitType;
};

/// Pictures that pass by without end.
class LoopNode : public StageNode {
 public:
  struct Strip {
    std::string res;
    std::vector<float> startPos, size;
    std::optional<float> speedRatio, interval, speed;
    std::optional<int> loopDir;
    template <class F>
    void fields(F& f) {
      f("res", res), f("startPos", startPos), f("size", size), f("speedRatio", speedRatio), f("interval", interval);
      f("speed", speed), f("loopDir", loopDir);
    }
  };
  struct Config : StageNodeProps {
    int loopDir = 1;
    float interval = 0, speed = 0;
    std::vector<Strip> loopNodes;
    template <class F>
    void fields(F& f) {
      StageNodeProps::fields(f);
      f("loopDir", loopDir), f("interval", interval), f("speed", speed), f("loopNodes", loopNodes);
    }
  };
  LoopNode(RootNode& scene, std::string id, const Config& config);
  void play() { _group->play(); }
  void stop() { _group->stop(); }
  void reverse() { _group->reverse(); }

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  LoopGroupWidget* _group;
};

/// A sound of the scene. It ends with it.
class AudioNode : public StageNode {
 public:
  struct Config : StageNodeProps {
    std::string fileName;  // an id of the table "Sound"; by default the node's own
    template <class F>
    void fields(F& f) {
      StageNodeProps::fields(f);
      f("fileName", fileName);
    }
  };
  struct Play {
    bool isLoop = false;
    template <class F>
    void fields(F& f) {
      f("isLoop", isLoop);
    }
  };
  AudioNode(RootNode& scene, std::string id, const Config& config);
  void play(const Play& args);
  void stop();
  void pause();
  void resume();

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  std::string _sound;
  int _playback = -1;
};

}  // namespace qel
