#pragma once

#include <map>
#include <memory>
#include <optional>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/gameplay/minigame/model/plane/PlaneWarController.h"

namespace qel {

class MiniGameHost;
class PlaneWarBgFactory;

/// The kite fight: Fletta hangs on her kite and follows the finger wherever it is.
class PlaneWarGameMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenMiniGame& data);

 private:
  MiniGamePlay& build(int seed);
  void show(float seconds);
  void showFlyer(float seconds);
  void showEnemies();
  void showBullets();
  void showMoments();
  void refreshScorePanel();
  void refreshRewardPanel();
  Node& addEnemy(const BasicsPlaneEnemy& enemy);
  /// It folds and falls, and says what it was worth.
  void dropEnemy(int number, int score);
  void breakBoss();
  void tellNews(std::string_view key);
  void finale(std::function<void()> then);
  /// What was caught and will be paid.
  Amounts found() const;

  MiniGameHost* _host = nullptr;
  PlaneWarBgFactory* _background = nullptr;
  std::unique_ptr<PlaneWarController> _flight;
  // By their numbers
  std::map<int, Node*> _enemies, _bullets;
  // While it is up.
  Node* _boss = nullptr;
  // A row of "MiniPlanePoint"
  std::string _point;
  int _score = -1;
  // As the flight began; nothing on the way of the campaign.
  std::optional<MiniGameStall> _stall;
};

}  // namespace qel
