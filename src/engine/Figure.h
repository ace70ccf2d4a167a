#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/Node.h"

namespace qel {

struct Tempo;

/// A cut-paper puppet: a hero, a monster, a passer-by. Its point 0, 0 is the ground between its feet; it looks right,
/// and setScale({-1, 1}) turns it round. An unknown id gets a puppet of its own from its name, always the same one.
class Figure : public Node {
 public:
  /// `scale` is the size at which the figure is painted. A figure made large here stays sharp; one enlarged by
  /// setScale() doesn't.
  explicit Figure(std::string_view id, float scale = 1);
  ~Figure() override;

  const std::string& id() const;

  /// Plays "stand", "run", "skill1" to "skill3", "unique", "hurt", "down", "getup" or "win". Other names for the same
  /// are taken, too ("idle", "attack", "hit1"); unknown ones play "stand". The old movement blends into the new one.
  /// After "down" the figure stays lying; after all other movements it goes on standing.
  void play(std::string_view animation, bool loop = false);
  /// The name that play() was given for the present movement.
  const std::string& animation() const;
  /// The movement behind animation(). For "unique" it is the hero's own, such as "leap".
  std::string movement() const;
  bool playing() const;
  /// In seconds, at speed 1.
  float duration(std::string_view animation) const;
  /// Seconds since the present movement began, at speed 1.
  float elapsed() const;
  /// Calls back each time the present movement reaches this many seconds, at speed 1. The next movement forgets it.
  void atMoment(float seconds, std::function<void()> callback);
  /// Stands still in the pose that a movement reaches after so many seconds.
  void freezeAt(std::string_view animation, float seconds);
  /// Stands still from now on, like a photograph: "stand", "ready", "run", "strike", "cast", "hurt", "down", "win",
  /// "flyback".
  void setPose(std::string_view pose);
  /// Eyes "closed", "shut", "fierce", "sly", "kind", "lash", "wide", "bright", "glow"; a mouth "flat", "smile",
  /// "shout", "smirk", "grin", "wobble". Empty names leave the face to the hero and its movements.
  void setFace(std::string_view eyes, std::string_view mouth);
  /// Shows or hides what the figure holds: its "weapon", or "off", the thing in its other hand.
  void setShown(std::string_view part, bool shown);
  void setSpeed(float factor);
  float speed() const;
  /// Multiplies the figure's speed by one that many nodes share.
  void setTempo(std::shared_ptr<const Tempo> tempo);

  /// Calls back when the movement has run through; one that loops reports every round.
  [[nodiscard]] Connection onEnd(std::function<void()> callback);
  /// Calls back at moments that the movement names. At "act" the blow lands, or what is thrown leaves the hand.
  [[nodiscard]] Connection onCue(std::function<void(std::string_view cue)> callback);
  /// Where thrown things fly to, in this node's space; by default some steps ahead.
  void setTarget(Vec2 target);

  /// The height of the whole puppet with its hat, in this node's space.
  float height() const;
  /// Where a part is now, in this node's space: "head", "torso", "handN" (near), "handF" (far), "legN", "weapon" ...
  Vec2 joint(std::string_view name) const;

  std::unique_ptr<Node> clone() const override;
  void update(float seconds) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  struct State;
  std::unique_ptr<State> _state;
};

/// A hero's head in a round window whose hat sticks out. The node has the size of the window.
std::unique_ptr<Node> makePortrait(std::string_view id, float diameter, Color ring = Color::hex(0x5A55B8));

}  // namespace qel
