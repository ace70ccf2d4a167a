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

/// The screen of the Backdrop Dash. The moving background is a painted cloth between two rollers, which show how much
/// of the way is done.
class BreakoutGameMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenMiniGame& data);

 private:
  MiniGamePlay& makePlay(int seed);
  std::string modelOf(std::string_view enemyId) const;
  void onTouchRoad(Vec2 at);
  void useCard(std::size_t card);
  void show(float seconds);
  void showRole();
  void showFoes();
  void showHurt(std::string_view enemyId);
  /// Shows Tarvik's health for a few seconds.
  void showLife();
  void showCards();
  void showStars();
  bool isKept(const Value& condition) const;
  std::vector<MiniGameStar> stars() const;
  void showBoss();
  void say(Node& who, std::string_view key);
  /// Shows how a play ends, with or without a victory over the boss, then calls `then`.
  void showEnd(const std::function<void()>& then);
  void throwBoss(const std::function<void()>& then);

  MiniGameHost* _host = nullptr;
  std::string _pointId;
  std::unique_ptr<BreakoutGame> _game;
  std::unique_ptr<FieldThings> _foes;
  std::optional<RunningStrip> _backdrop;
  std::vector<BreakoutSkillCard*> _cards;
  Figure* _role = nullptr;
  Figure* _boss = nullptr;
  // The figure to which the speech bubble belongs.
  const Node* _speaker = nullptr;
  NewBreakoutRoleObject::Bump _bump = NewBreakoutRoleObject::Bump::kNone;
  bool _playsAttack = false;
  int _act = 0;
  // What each star asks for.
  Value _conditions;
};

}  // namespace qel
