#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Backdrop.h"
#include "engine/Tempo.h"
#include "engine/widgets/ColorMask.h"
#include "qel/battle/view/BattleCamera.h"
#include "qel/battle/view/BattleGroundCell.h"
#include "qel/battle/view/BattleModel.h"
#include "qel/battle/view/BattleNumbers.h"
#include "qel/battle/view/BattleRoleObject.h"
#include "qel/battle/view/PaperScraps.h"
#include "qel/battle/view/SpeedLines.h"
#include "qel/gameplay/common/SkillTimeline.h"

namespace qel {

/// The ground of a battle: scenery, cells, fighters, and what flies about between them. As large as the screen.
class BattleGroundLayer : public Node {
 public:
  BattleGroundLayer(std::string_view place, const GroundMapper& mapper, std::shared_ptr<const Tempo> tempo,
                    ConfigReader& config);
  ~BattleGroundLayer() override;

  const GroundMapper& mapper() const { return _mapper; }
  BattleCamera& camera() { return _camera; }
  /// The layer for effects and words, in the same coordinates as the fighters' feet.
  Node& effects() { return *_effects; }
  PaperScraps& scraps() { return *_scraps; }
  BattleNumbers& numbers() { return *_numbers; }
  SpeedLines& speedLines() { return *_lines; }
  /// Colours the scenery, never the fighters.
  ColorMask& mask() { return *_mask; }
  /// Plays a clip `loop` times on the stage; with 0 it stays. `at` is in pixels from the middle of the ground's near
  /// edge.
  void addEffectAnim(std::string_view anim, Vec2 at, int z, int loop, bool mirrored);
  /// Shakes the stage as the row `type` of "ShakeScreen" says, multiplied by `force`.
  void shakeScreen(std::string_view type = "1", float force = 1);

  /// Replaces the fighter with the same id, if there is one.
  BattleRoleObject& addRole(const BattleRoleModel& model);
  BattleRoleObject* role(std::string_view id);
  void removeRole(std::string_view id);
  const std::vector<std::unique_ptr<BattleRoleObject>>& roles() const { return _roles; }
  /// Puts all fighters on their cells at once, as the model says: after a skip, or when a battle is joined late.
  void restore(const BattleModel& model);

  /// Darkens everything but the fighters `lit`, while a unique skill plays. Calls are counted: the light comes back
  /// when subGroundBlackCount() was called as often.
  void addGroundBlackCount(const std::vector<std::string>& lit);
  void subGroundBlackCount();
  /// Lights one more fighter while everything else is dark.
  void light(const std::string& role);

  void refresh(const BattleModel& model, const std::string& target);
  void advance(double battleMilliseconds, float realSeconds);

  // --- own cells, for hero cards
  /// Whether a hero card that is dropped at `point`, a point of the screen, is meant for the stage.
  bool isOverOwnSide(Vec2 point) const;
  /// Lights the own cells that are free, while the player carries a hero card. Answers the free cell that is nearest to
  /// `point`, or 0 if that isn't over the own side.
  int showFreeCells(Vec2 point);
  void hideFreeCells();
  /// The cell for a hero who is called by a tap; 0 if there is none. On stages with nine cells the last three stay
  /// free, because the cards of the bench lie over who stands there.
  int firstFreeCell(bool front) const;
  /// Shows a grey figure on a cell, for a hero whose card is carried there or who waits to come. Cell 0 shows none.
  void showCalledHero(std::string_view figure, int cell);
  void hideCalledHero();

  /// An event that a fighter's animation fires at one of its moments, from the table "SkillTimeline".
  Signal<const AnimationEvent&, BattleRoleObject&>& animated() { return _animated; }
  /// A tap on a fighter.
  Signal<const std::string&>& roleTapped() { return _roleTapped; }
  /// A finger rests on the fighter with this id; an empty id when the finger goes.
  Signal<const std::string&>& roleHeld() { return _roleHeld; }
  /// Every touch on the grey figure of showCalledHero().
  Signal<const Touch&>& calledHeroTouched() { return _calledHeroTouched; }
  BattleRoleObject* roleAt(Vec2 screen);

  Node& setSize(Size size) override;
  bool onTouch(const Touch& touch) override;
  void update(float seconds) override;

 private:
  void refreshDarkness();
  Vec2 findRoom(const BattleRoleObject& role, Vec2 wanted) const;
  /// Whether a fighter has this own cell as its home.
  bool isTaken(const BattleGroundCell& cell) const;

  void bindEvents(BattleRoleObject& role);

  GroundMapper _mapper;
  std::shared_ptr<const Tempo> _tempo;
  ConfigReader& _config;
  Backdrop* _place;
  BattleCamera _camera;
  Node* _dark;
  ColorMask* _mask;
  SpeedLines* _lines;
  Node *_ground, *_plates, *_effects;
  PaperScraps* _scraps;
  Figure* _calledHero = nullptr;
  BattleNumbers* _numbers;
  // Left, right
  std::vector<BattleGroundCell*> _cells[2];
  BattleRoleObject::Surroundings _surroundings;
  std::vector<std::unique_ptr<BattleRoleObject>> _roles;
  // Ids of the fighters that stay lit, and how many unique skills keep everything else dark.
  std::vector<std::string> _lit;
  int _darkness = 0;
  // The id of the fighter on whom a finger is; empty without one.
  std::string _touched;
  // Seconds for which the finger has been on `_touched`; -1 without a finger.
  float _held = -1;
  bool _touchesCalledHero = false;
  Signal<const AnimationEvent&, BattleRoleObject&> _animated;
  Signal<const std::string&> _roleTapped, _roleHeld;
  Signal<const Touch&> _calledHeroTouched;
};

}  // namespace qel
