#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/Figure.h"
#include "qel/battle/view/BattleRoleModel.h"
#include "qel/battle/view/GroundMapper.h"
#include "qel/battle/view/RoleForces.h"
#include "qel/battle/view/RoleMotion.h"
#include "qel/battle/view/RolePlate.h"

namespace qel {

class BuffParticles;
class Clip;
class ConfigReader;
struct Tempo;
namespace record {
struct AddEffect;
}

/// A fighter on the ground: its figure, the plate above it, and how both move. It knows no rules: BattleShow tells it
/// what to do. Times are battle time.
class BattleRoleObject {
 public:
  struct Surroundings {
    ConfigReader& config;
    const GroundMapper& mapper;
    // Parents of the figure, and of the plate above it.
    Node &ground, &plates;
    std::shared_ptr<const Tempo> tempo;
    /// Finds a place near the one that is wanted on which nobody stands.
    std::function<Vec2(const BattleRoleObject&, Vec2 wanted)> findRoom;
    /// Called when the fighter begins an animation.
    std::function<void(BattleRoleObject&)> animationBegan;
  };
  BattleRoleObject(const BattleRoleModel& model, const Surroundings& surroundings);
  ~BattleRoleObject();

  /// The scale of a figure, small enough that it covers no face or plate behind it; times the "Zoom" of its row in
  /// "BattleModel".
  static float scaleOf(ConfigReader& config, std::string_view figure);
  /// The z order of a figure: nearer ones are drawn last. Clamped, because a record may place a figure anywhere.
  static int depthAt(float viewY) { return static_cast<int>(1000 - 2 * std::clamp(viewY, -1000.0f, 1000.0f)); }

  const std::string& id() const { return _id; }
  bool isLeft() const { return _left; }
  /// False as soon as the fighter falls or flees.
  bool isLive() const { return _live; }
  bool isBusy() const { return !_performance.steps.empty(); }

  // --- coming and going; times in milliseconds
  /// "reinforce" lets the fighter down from above; with any other style it runs in from its side.
  void appear(const record::SpawnAnimation& style);
  void enter(double duration);
  /// For a fighter that has just transformed: it starts where its former figure stood, and goes home.
  void followFrom(Vec2 place);
  void perform(const record::Animation& animation);
  /// The fighter's skill is over. The fighter goes home when its animation has ended, or at once if the skill was
  /// aborted.
  void endPerformance(bool aborted);
  void fall();
  void flee(double duration);
  void revive();
  void win();

  // --- in scripted battles
  void runTo(Vec2 place, double duration);
  void standAt(Vec2 place);
  /// Faces the enemy, or turns its back.
  void setForward(bool forward);
  void addEffect(const record::AddEffect& effect);
  void removeEffect(std::string_view name);
  /// Adds a clip at a point of the figure, in shares of its size. It goes after `loop` rounds; with 0 it stays.
  Clip& addSolidEffect(std::string_view anim, int loop, Vec2 point, bool front);

  // --- what an attacker's animation does to those whom it hits. Distances are (forwards, upwards), in steps of a cell
  void switchState(std::string_view movement);
  void thrown(Vec2 force);
  void shiftPosition(Vec2 speed, Vec2 acceleration, float seconds);
  void offsetPosition(Vec2 offset) { _forces.push(inPixels(offset)); }
  void shake(float seconds) { _forces.shake(seconds); }
  /// Holds the pose that the animation has after so many seconds, until the figure plays another one.
  void freezeFrame(std::string_view movement, float seconds);
  void shadowVisible(bool visible) { _shadow->setVisible(visible); }
  /// Makes the figure grey and stops it, like a picture in an old film.
  void setFilmed(bool filmed);
  /// Another fighter has grabbed this one and holds it at `place`; without a place it is free again.
  void carryTo(std::optional<Vec2> place) { _carried = place; }
  /// Undoes what a skill did to the figure, because that skill is over.
  void tryResetState();

  // --- blows
  /// Plays a short strike towards `at`, so that each of a skill's hits can be seen.
  void blow(Vec2 at);
  /// `strength` is from 0 to 1.
  void flinch(float strength, bool critical, bool deadly);
  void flash(Color color);
  void setDimmed(bool dimmed);
  void setTarget(bool target) { _plate->setTarget(target); }
  /// The plate with health and buffs, in the coordinates of Surroundings::plates.
  Rect plateArea() const;
  /// The health bar and the face below it, which no long text should cover.
  Rect faceArea() const;

  /// Updates the plate and the look of the figure.
  void refresh(const BattleRoleModel& model, double time);
  void advance(double milliseconds);

  // --- positions, in the coordinates of Surroundings::ground
  Vec2 feet() const { return _body->position(); }
  Vec2 head() const;
  Vec2 middle() const;
  Vec2 home() const { return _home; }
  /// Where the fighter is going; where it stands if it isn't moving.
  Vec2 destination() const { return _motion.destination(); }
  /// The way from where the fighter is now to destination().
  Vec2 wayLeft() const { return _motion.destination() - _motion.place(); }
  Vec2 joint(std::string_view name) const;
  bool hits(Vec2 point) const;
  Figure& figure() { return *_figure; }
  float height() const { return _height; }

 private:
  Vec2 inPixels(Vec2 steps) const;
  void play(std::string_view movement, bool loop = false);
  void begin(const PerformStep& step);
  void goHome();
  void playSteps(double milliseconds);
  /// Places body, shadow and plate where the fighter's way and all forces have brought it.
  void arrange();
  /// Stops and colours the figure while it is frozen or filmed.
  void stiffen();

  std::string _id;
  const Surroundings& _around;
  bool _left;
  bool _live = true;
  Node* _shadow;
  Node* _body;
  Figure* _figure;
  BuffParticles* _particles;
  RolePlate* _plate;
  Vec2 _home;
  float _height = 0;
  float _growth = 1;

  RoleMotion _motion;
  RoleForces _forces;
  Performance _performance;
  // The fighter has left its cell, and goes home when its skill is over.
  bool _away = false;
  // Milliseconds since the fighter has fallen; empty while it stands.
  std::optional<double> _sinceFall;
  // The figure holds a pose, see freezeFrame(); is grey and stopped, see setFilmed(); is frozen or dazed by a buff;
  // stands in the dark.
  bool _frozen = false, _filmed = false, _icy = false, _dazed = false, _dimmed = false;
  std::optional<Vec2> _carried;
};

}  // namespace qel
