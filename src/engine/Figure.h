#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/Node.h"

namespace qel {

/// A cut-paper puppet: a hero, a monster, a passer-by. Its point 0, 0 is the ground between its feet; it looks right.
/// An unknown id gets a puppet of its own from its name, always the same one.
class Figure : public Node {
 public:
  explicit Figure(std::string_view id, float scale = 1);

  /// "idle", "run", "attack" ...; the old movement runs over into the new one. Unknown names play "idle".
  void play(std::string_view animation, bool loop = false);
  const std::string& animation() const;
  float duration(std::string_view animation) const;
  void setPose(std::string_view pose);
  void setFace(std::string_view eyes, std::string_view mouth);
  void setSpeed(float factor);
  float speed() const;

  [[nodiscard]] Connection onEnd(std::function<void()> callback);
  /// A moment that the movement names: "hit", "step", "throw".
  [[nodiscard]] Connection onCue(std::function<void(std::string_view cue)> callback);

  /// Of the whole puppet with its hat, at scale 1.
  float height() const;
  /// Where a part is now, in this node's space: "head", "handN", "weapon".
  Vec2 joint(std::string_view name) const;

  void update(float seconds) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  struct Puppet;
  std::shared_ptr<Puppet> _puppet;
};

/// A hero's head in a round window, or a whole place behind a screen, as one picture node.
std::unique_ptr<Node> makePortrait(std::string_view id, float diameter);

/// Scenery: "jingjichang", "school" ... with its layers, floor and lights. `horizon` in design pixels from the top.
class Place : public Node {
 public:
  enum class View { Battle, Home, Dialogue, Map };
  Place(std::string_view name, View view);
  /// Moves the layers by their depth, for scrolling and for the camera.
  void setScroll(float x);
  void update(float seconds) override;

 private:
  struct Scenery;
  std::shared_ptr<Scenery> _scenery;
};

}  // namespace qel
