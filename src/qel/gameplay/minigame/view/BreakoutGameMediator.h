#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/gameplay/minigame/model/breakout/BreakoutGame.h"
#include "qel/gameplay/minigame/view/FieldThings.h"
#include "qel/gameplay/minigame/view/MiniGamePopups.h"
#include "qel/gameplay/minigame/view/RunningStrip.h"

namespace qel {

class BreakoutSkillCard;
class Figure;
class MiniGameHost;

/// Backdrop Dash: the street is painted on a cloth between two rollers, and the rollers are the way.
class BreakoutGameMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenMiniGame& data);

 private:
  MiniGamePlay& build(int seed);
  std::string modelOf(std::string_view enemyId) const;
  void onTouchRoad(Vec2 at);
  void useCard(std::size_t card);
  void show(float seconds);
  void showRole();
  void showFoes();
  void showHurt(std::string_view enemyId);
  /// For a while, what he has left.
  void showLife();
  void showCards();
  void showStars();
  bool isKept(const Value& condition) const;
  std::vector<MiniGameStar> stars() const;
  void showBoss();
  void say(Node& who, std::string_view key);
  /// What becomes of Ostrin, once Tarvik stands before him.
  void meetBoss(const std::function<void()>& then);
  void throwBoss(const std::function<void()>& then);

  MiniGameHost* _host = nullptr;
  std::string _pointId;
  std::unique_ptr<BreakoutGame> _game;
  std::unique_ptr<FieldThings> _foes;
  std::optional<RunningStrip> _cloth;
  std::vector<BreakoutSkillCard*> _cards;
  Figure* _role = nullptr;
  Figure* _boss = nullptr;
  // Whose the bubble is.
  const Node* _speaker = nullptr;
  NewBreakoutRoleObject::Bump _bump = NewBreakoutRoleObject::Bump::kNone;
  bool _strikes = false;
  int _act = 0;
  // Of the three stars.
  Value _conditions;
};

}  // namespace qel
