#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/adventure/controller/AdventureSystem.h"
#include "qel/gameplay/adventure/controller/UnreportedHits.h"

namespace qel {

class AdventureBg;
class AdventureEnemy;
class CostWidget;
class Figure;
class TopInfoWidget;

/// The screen of the Road Show: the cart with its goods and boxes, the fight with the enemy who blocks the road, and
/// the boss of the stop.
class AdventureStageMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void didFinishLaunching() override;
  void resumeWithData(const Payload&) override;
  void willBeCovered() override { report(); }
  void onRemove() override;

 private:
  const AdventureStage& stage() const { return get<AdventureSystem>().stage(); }
  /// The vigour that is left after all hits, also those that the server doesn't know of yet.
  std::int64_t vigour() const;
  void refresh();
  void showCart();
  void showBoss();
  void showRack();
  void showHitButtons();
  void showHeroes();
  void tick();

  // the enemy who blocks the road
  /// Shows the enemy that the server has named. The one before goes first.
  void showCurrentEnemy();
  void addEnemy();
  void onEnemyGone();
  void setWalking(bool rolling);
  /// One of the heroes makes a movement, with all that it does to the enemy.
  void playMovement(int number, std::string_view movement);
  void hitByPlayer();
  void hitByHeroes();
  /// Fires the unique skill that was asked for, once an enemy stands there and the server knows of all hits before it.
  void playUniqueSkill();
  void showHit(const AdventureHit& hit);
  /// Tells the server of the hits since the last time.
  void report();
  void showRewards(const protocol::adventure::EnemyRewards& spoils);
  /// What became of the boxes that an answer tells of; "" for none.
  std::string boxText(const protocol::adventure::EnemyRewards& spoils) const;

  void onClickBox(int slot);
  void onClickBoss();
  void showBossRewards();
  void onClickAll();
  bool isRackFull() const;
  void spendAllVigour();
  void offerNewPoint();

  TopInfoWidget* _top = nullptr;
  AdventureBg* _background = nullptr;
  CostWidget *_bossPrice = nullptr, *_allPrice = nullptr;
  AdventureEnemy* _enemy = nullptr;
  std::int64_t _enemyNumber = -1;
  // The stop where the enemy stands.
  std::string _enemyPoint;
  // Which heroes are shown, with the stop and its fight: they are only made anew when this changes.
  std::string _shownHeroes;
  std::vector<Figure*> _heroes;
  UnreportedHits _hits;
  // The player has asked for the unique skill.
  bool _wantsUniqueSkill = false;
};

}  // namespace qel
