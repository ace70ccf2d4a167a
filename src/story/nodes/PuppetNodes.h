#pragma once

#include <optional>
#include <string>
#include <vector>

#include "story/StageNode.h"

namespace qel {

class Clip;
class Figure;

/// What marks over a head and words change in a face.
class FaceOwner {
 public:
  virtual ~FaceOwner() = default;
  /// "anger", "sweats" ...; "" gives the own face back.
  void setMark(std::string_view mark);
  /// Where a mark hangs, in the parent's space of the node.
  virtual Vec2 overHead() const = 0;
  Figure& figure() const { return *_figure; }

 protected:
  Figure* _figure = nullptr;
  std::string _eyes, _mouth;  // what the mark makes of the face
};

/// A speaker, half in sight, large. It turns to whoever speaks; out of the screen it goes face first.
class PortraitNode : public StageNode, public FaceOwner {
 public:
  struct Config : StageNodeProps {
    std::string modelId;
    template <class F>
    void fields(F& f) {
      StageNodeProps::fields(f);
      f("modelId", modelId);
    }
  };
  PortraitNode(RootNode& scene, std::string id, const Config& config);

  const std::string& getModeId() const { return _modelId; }
  float getPortraitScale() const { return _portraitScale; }
  int getForward() const { return _forward; }
  void setForward(int forward) { _forward = forward < 0 ? -1 : 1; }
  /// Where it looks, in the parent's space.
  void lookAt(float x) { _looksAt = x; }
  /// Lit and full, or a little smaller and in the half-dark.
  void setSpeaking(bool speaks);
  /// Its mouth moves while its words appear.
  void setTalking(bool talks);

  void setVolatileProps(const StageNodeProps& props) override;
  Vec2 overHead() const override;
  void update(float seconds) override;

 private:
  std::string _modelId;
  float _portraitScale;
  int _forward = 1;
  std::optional<float> _looksAt;
  float _x = 0, _time = 0;
  bool _talks = false;
};

/// A whole puppet that walks and fights.
class RoleModelNode : public StageNode, public FaceOwner {
 public:
  struct Config : StageNodeProps {
    std::string modelId;
    template <class F>
    void fields(F& f) {
      StageNodeProps::fields(f);
      f("modelId", modelId);
    }
  };
  struct Play {
    std::string name = "stand";
    bool loop = false;
    template <class F>
    void fields(F& f) {
      f("name", name), f("loop", loop);
    }
  };
  struct PlayFrames {
    std::string name;
    std::vector<float> frames;  // from, to; 30 a second
    float speed = 1;
    template <class F>
    void fields(F& f) {
      f("name", name), f("frames", frames), f("speed", speed);
    }
  };
  struct Walk {
    float duration = 0;
    StoryPosition position;
    std::vector<float> deltaPosition;
    template <class F>
    void fields(F& f) {
      f("duration", duration), f("position", position), f("deltaPosition", deltaPosition);
    }
  };
  RoleModelNode(RootNode& scene, std::string id, const Config& config);

  void setVolatileProps(const StageNodeProps& props) override;
  Vec2 overHead() const override;
  /// One that loops ends the step at once; others when the movement is over.
  void play(const Play& args, ActionDefinition::Done done);
  /// A part of a movement. It then stands still as it is, so that the next part can follow.
  ActionDefinition::Stop playWithFrame(const PlayFrames& args, ActionDefinition::Done done);
  /// It walks there on its feet, the way it looks.
  ActionDefinition::Stop walk(const Walk& args, ActionDefinition::Done done);
  void update(float seconds) override;

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  Connection _ended;
};

/// An effect, or a mark over somebody's head: it then hangs where the head is, and the face follows.
class AnimationNode : public StageNode {
 public:
  struct Config : StageNodeProps {
    std::string resource;
    template <class F>
    void fields(F& f) {
      StageNodeProps::fields(f);
      f("resource", resource);
    }
  };
  struct Play {
    bool loop = false;
    std::string over;
    template <class F>
    void fields(F& f) {
      f("loop", loop), f("over", over);
    }
  };
  struct PlayFrames {
    std::vector<float> frames;
    float speed = 1;
    template <class F>
    void fields(F& f) {
      f("frames", frames), f("speed", speed);
    }
  };
  AnimationNode(RootNode& scene, std::string id, const Config& config);

  void setVolatileProps(const StageNodeProps& props) override;
  void play(const Play& args, ActionDefinition::Done done);
  void playWithFrame(const PlayFrames& args, ActionDefinition::Done done);
  void update(float seconds) override;

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  FaceOwner* bearer() const;
  Clip& _clip;
  std::string _over;
  Connection _ended;
};

}  // namespace qel
