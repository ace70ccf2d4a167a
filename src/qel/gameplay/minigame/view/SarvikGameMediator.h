#pragma once

#include <memory>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/gameplay/minigame/model/sarvik/SarvikGameController.h"
#include "qel/gameplay/minigame/view/FieldThings.h"
#include "qel/gameplay/minigame/view/RunningStrip.h"

namespace qel {

class Figure;
class MiniGameHost;

/// The screen of Sarvik's Run. The street is folded over, so everything on its upper half hangs upside down.
class SarvikGameMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenMiniGame& data);

 private:
  MiniGamePlay& makePlay(int seed);
  void show(float seconds);
  void showPlayer(float seconds);
  void showEnd(const std::function<void()>& then);
  void showAnnouncement(std::string_view words);
  void showEnemies();
  void showEvent(const SarvikGameController::Event& event);
  void updataEnergy(int energy);
  void updataScore(int score);

  MiniGameHost* _host = nullptr;
  std::unique_ptr<SarvikGameController> _game;
  std::vector<RunningStrip> _near, _far;
  std::unique_ptr<FieldThings> _things;
  Figure* _player = nullptr;
  SarvikModelState _state = SarvikModelState::kNone;
  // Sarvik's rotation during his unique skill, in degrees.
  float _rotation = 0;
};

}  // namespace qel
