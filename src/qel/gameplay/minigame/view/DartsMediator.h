#pragma once

#include <memory>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/gameplay/minigame/controller/DartsSystem.h"
#include "qel/gameplay/minigame/model/darts/DartsPlay.h"
#include "qel/utils/Countdown.h"

namespace qel {

class MiniGameHost;

/// The screen of darts, with two parts: a start view about the activity, and the game, where Mirenda throws at a wheel
/// with Durrick on it.
class DartsMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenMiniGame& data);
  void onRemove() override;

 private:
  void showPlay(bool shown);

  // the start view
  void setupStart();
  void refreshStartView();
  void refreshTimesView();
  void onClickReward();

  // the game
  MiniGamePlay& makePlay(int seed);
  void refreshPlayView();
  void show(float seconds);
  void showLevel();
  void showWheel();
  void showFlyingDart();
  void showMoments();
  void showRewards();
  void addDart(double place);
  void addPrize(const DartsPlay::Prize& prize);
  void flyPrize(const std::string& reward);
  void breakWheel();
  void finale(std::function<void()> then);
  void say(std::string_view key);

  std::string _activityId;
  DartsSystem& _dartsSystem = get<DartsSystem>();
  MiniGameHost* _host = nullptr;
  std::unique_ptr<DartsPlay> _play;
  std::vector<Node*> _prizes;
  // How many darts are drawn on the wheel.
  std::size_t _darts = 0;
  // The seconds that the clock shows; -1 before the play.
  int _second = -1;
  int _bgSoundEffectId = -1;
  Countdown _timer;
};

}  // namespace qel
