#pragma once

#include <memory>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/gameplay/minigame/model/circus/CircusGame.h"
#include "qel/gameplay/minigame/view/FieldThings.h"

namespace qel {

class Figure;
class MiniGameHost;

/// Hoops: each is a sheet of burning paper, and Tandru leaves a hole in his own shape.
class CircusGameMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenMiniGame& data);
  std::string getMusicId() const override { return "Mus_Sarvik_Game"; }

 private:
  MiniGamePlay& build(int seed);
  void show(float seconds);
  void showRole();
  void showObstacles();
  void showEvent(const CircusGame::Event& event);

  MiniGameHost* _host = nullptr;
  int _show = 1;
  std::unique_ptr<CircusGame> _game;
  std::unique_ptr<FieldThings> _behind, _front;  // he leaps between the halves of a hoop
  Figure* _role = nullptr;
  std::string _state;
};

}  // namespace qel
