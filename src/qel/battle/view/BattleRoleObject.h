#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/Figure.h"
#include "qel/battle/view/BattleRoleModel.h"
#include "qel/battle/view/GroundMapper.h"
#include "qel/battle/view/RoleMotion.h"
#include "qel/battle/view/RolePlate.h"

namespace qel {

struct Tempo;
namespace record {
struct AddEffect;
}

/// A fighter on the ground: its puppet, its plate, and how both move. It knows no rules; whoever shows the record tells
/// it what to do, in battle time.
class BattleRoleObject {
 public:
  /// Finds a place near the one that is wanted on which nobody stands.
  using FindRoom = std::function<Vec2(const BattleRoleObject&, Vec2 wanted)>;
  /// `ground` takes the puppet, `plates` what hangs above it.
  BattleRoleObject(const BattleRoleModel& model, const GroundMapper& mapper, Node& ground, Node& plates,
                   std::shared_ptr<const Tempo> tempo, FindRoom findRoom);
  ~BattleRoleObject();

  /// How large a puppet is painted, so that nobody covers a face or a plate behind.
  static float scaleOf(std::string_view figure);
  /// The order in which puppets are drawn: the nearer ones last.
  static int depthAt(float viewY) { return static_cast<int>(1000 - viewY * 2); }

  const std::string& id() const { return _id; }
  bool isLeft() const { return _left; }
  /// False from its fall, or its flight, on.
  bool isLive() const { return _live; }
  bool isBusy() const { return !_performance.steps.empty(); }

  // --- coming and going; times in milliseconds
  void enter(double duration);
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

  // --- blows
  /// One of several in its performance: the puppet strikes again so that every hit can be seen.
  void blow(Vec2 at);
  /// Strength from 0 to 1.
  void flinch(float strength, bool critical, bool deadly);
  void flash(Color color);
  void setDimmed(bool dimmed);
  void setTarget(bool target) { _plate->setTarget(target); }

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
  bool hits(Vec2 point) const;
  Figure& figure() { return *_figure; }
  float height() const { return _height; }

 private:
  void begin(const PerformStep& step);
  void goHome();
  void place();

  std::string _id;
  std::shared_ptr<const Tempo> _tempo;
  const GroundMapper& _mapper;
  bool _left;
  bool _live = true;
  Node* _body;
  Figure* _figure;
  RolePlate* _plate;
  Vec2 _home;
  FindRoom _findRoom;
  float _height = 0;
  float _growth = 1;

  RoleMotion _motion;
  Performance _performance;
  std::size_t _nextStep = 0;
  double _performed = 0;
  bool _workOver = true;
  bool _away = false;
  bool _folding = false;
  double _folded = 0;
  float _knock = 0;           // pixels, away from whoever struck
  float _air = 0, _lift = 0;  // above the ground, and how fast it rises; a second
};

}  // namespace qel
