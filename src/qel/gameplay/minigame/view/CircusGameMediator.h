#pragma once

#include <memory>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/gameplay/minigame/model/circus/CircusGame.h"
#include "qel/gameplay/minigame/view/FieldThings.h"

namespace qel {

class Figure;
class MiniGameHost;

/// The screen of Hoops. Each hoop is a sheet of burning paper, and Tandru leaves a hole in it.
class CircusGameMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenMiniGame& data);

 private:
  MiniGamePlay& makePlay(int seed);
  void askBest();
  void requestResult(const Value& report, std::function<void(const Value& answer)> answered);
  void show(float seconds);
  void showRole();
  void showEnd(const std::function<void()>& then);
  void showObstacles();
  void showRing(const FireRingBigEnemy& ring, float x);
  void showEvent(const CircusGame::Event& event);

  MiniGameHost* _host = nullptr;
  std::string _activityId;
  std::unique_ptr<CircusGame> _game;
  // Nodes behind Tandru and before him, because he jumps between the two halves of a hoop.
  std::unique_ptr<FieldThings> _behind, _front;
  Figure* _role = nullptr;
  std::string _state;
};

}  // namespace qel
