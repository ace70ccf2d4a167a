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

class BuffPapers;
class Clip;
class ConfigReader;
struct Tempo;
namespace record {
struct AddEffect;
}

/// A fighter on the ground: its puppet, its plate, and how both move. It knows no rules; whoever shows the record tells
/// it what to do, in battle time.
class BattleRoleObject {
 public:
  struct Surroundings {
    ConfigReader& config;
    const GroundMapper& mapper;
    // For the puppet, and for what hangs above it.
    Node &ground, &plates;
    std::shared_ptr<const Tempo> tempo;
    /// Finds a place near the one that is wanted on which nobody stands.
    std::function<Vec2(const BattleRoleObject&, Vec2 wanted)> findRoom;
    /// It has begun a movement.
    std::function<void(BattleRoleObject&)> moved;
  };
  BattleRoleObject(const BattleRoleModel& model, const Surroundings& surroundings);
  ~BattleRoleObject();

  /// How large a puppet is painted, so that nobody covers a face or a plate behind; times the "Zoom" of its row in
  /// "BattleModel".
  static float scaleOf(ConfigReader& config, std::string_view figure);
  /// The order in which puppets are drawn: the nearer ones last. A record may send them anywhere.
  static int depthAt(float viewY) { return static_cast<int>(1000 - 2 * std::clamp(viewY, -1000.0f, 1000.0f)); }

  const std::string& id() const { return _id; }
  bool isLeft() const { return _left; }
  /// False from its fall, or its flight, on.
  bool isLive() const { return _live; }
  bool isBusy() const { return !_performance.steps.empty(); }

  // --- coming and going; times in milliseconds
  /// "init" runs in from its side, "reinforce" comes down on its threads; others stand there at once, in a puff.
  void appear(const record::SpawnAnimation& style);
  void enter(double duration);
  /// Has taken the place of its other form, and goes home from there.
  void followFrom(Vec2 place);
  void perform(const record::Animation& animation);
  /// Its skill is over: it goes home as soon as its performance is, at once when that was cut short.
  void endPerformance(bool aborted);
  void fold();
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
  /// A clip at a point of the figure, in shares of its size; after so many rounds it goes, with 0 it stays.
  Clip& addSolidEffect(std::string_view anim, int loop, Vec2 point, bool front);

  // --- what a movement does to those whom it strikes. Ways are in steps of a cell, upwards and forwards
  void switchState(std::string_view movement);
  void thrown(Vec2 force);
  void shiftPosition(Vec2 speed, Vec2 acceleration, float seconds);
  void offsetPosition(Vec2 offset) { _forces.push(inPixels(offset)); }
  void shake(float seconds) { _forces.shake(seconds); }
  /// Stands as the movement has it at that moment, until it makes another one.
  void freezeFrame(std::string_view movement, float seconds);
  void shadowVisible(bool visible) { _shadow->setVisible(visible); }
  /// Like a picture in an old film: grey, and still.
  void setFilmed(bool filmed);
  /// Somebody holds it there; nothing lets go.
  void carryTo(std::optional<Vec2> place) { _carried = place; }
  /// The skill that did all this to it is over.
  void tryResetState();

  // --- blows
  /// One of several in its performance: the puppet strikes again so that every hit can be seen.
  void blow(Vec2 at);
  /// Strength from 0 to 1.
  void flinch(float strength, bool critical, bool deadly);
  void flash(Color color);
  void setDimmed(bool dimmed);
  void setTarget(bool target) { _plate->setTarget(target); }
  /// Where its health and its states are read, on the ground's plates.
  Rect plateArea() const;
  /// Its health and the face below, which nothing that takes long to read should hide.
  Rect faceArea() const;

  /// How things stand with it.
  void refresh(const BattleRoleModel& model, double time);
  void advance(double milliseconds);

  // --- points in the layer that holds the ground
  Vec2 feet() const { return _body->position(); }
  Vec2 head() const;
  Vec2 middle() const;
  Vec2 home() const { return _home; }
  /// Where it is going, or stands.
  Vec2 destination() const { return _motion.destination(); }
  /// What is left of its way there.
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
  void goOn(double milliseconds);
  /// Body, shadow and plate stand where its way and all forces have brought it.
  void arrange();
  /// Neither a frozen puppet moves, nor one in an old film.
  void stiffen();

  std::string _id;
  const Surroundings& _around;
  bool _left;
  bool _live = true;
  Node* _shadow;
  Node* _body;
  Figure* _figure;
  BuffPapers* _papers;
  RolePlate* _plate;
  Vec2 _home;
  float _height = 0;
  float _growth = 1;

  RoleMotion _motion;
  RoleForces _forces;
  Performance _performance;
  bool _away = false;
  // Milliseconds since its fall.
  std::optional<double> _folded;
  bool _frozen = false, _filmed = false, _icy = false, _dizzy = false, _dimmed = false;
  std::optional<Vec2> _carried;
};

}  // namespace qel
