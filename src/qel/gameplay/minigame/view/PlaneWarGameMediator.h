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

/// The screen of the kite fight. The flyer, Fletta, hangs on her kite and moves with the finger.
class PlaneWarGameMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenMiniGame& data);

 private:
  MiniGamePlay& makePlay(int seed);
  void show(float seconds);
  void showFlyer(float seconds);
  void showEnemies();
  void showBullets();
  void showMoments();
  void refreshScorePanel();
  void refreshRewardPanel();
  Node& addEnemy(const BasicsPlaneEnemy& enemy);
  /// Shows how a beaten enemy falls, and the points for it.
  void dropEnemy(int number, int score);
  void breakBoss();
  void showNews(std::string_view key);
  void finale(std::function<void()> then);
  /// The rewards that the player has collected in this play, as far as today's limits allow them.
  Amounts caughtRewards() const;

  MiniGameHost* _host = nullptr;
  PlaneWarBgFactory* _background = nullptr;
  // The kite fight that runs.
  std::unique_ptr<PlaneWarController> _flight;
  // By the numbers of the enemies and bullets.
  std::map<int, Node*> _enemies, _bullets;
  // The boss; null while there is none.
  Node* _boss = nullptr;
  // A row of "MiniPlanePoint"
  std::string _point;
  int _score = -1;
  // The game's plays and prizes when this play began. Empty at a point of the campaign.
  std::optional<MiniGameState> _stateAtStart;
};

}  // namespace qel
