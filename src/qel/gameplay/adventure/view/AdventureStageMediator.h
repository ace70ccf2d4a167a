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
  /// The vigour that is left after all hits, also those that are not reported yet.
  std::int64_t vigour() const;
  void refresh();
  void showCart();
  void showBoss();
  void showRack();
  void showHitButtons();
  void showHeroes();
  void tick();

  // the enemy who blocks the road
  /// Shows the enemy in the player's data. If another enemy is still there, it leaves first.
  void showCurrentEnemy();
  void addEnemy();
  void onEnemyGone();
  void setWalking(bool walking);
  /// Plays an animation of one of the heroes, with its effects on the enemy. `number` chooses the hero.
  void playMovement(int number, std::string_view movement);
  void hitByPlayer();
  void hitByHeroes();
  /// Uses the unique skill if the player has asked for it, an enemy can be hit, and all hits before it are reported.
  /// Otherwise the skill waits.
  void playUniqueSkill();
  void showHit(const AdventureHit& hit);
  /// Reports the hits since the last report to the server.
  void report();
  void showRewards(const protocol::adventure::EnemyRewards& gains);
  /// The text that tells what became of the boxes that beaten enemies have left; "" without boxes.
  std::string boxText(const protocol::adventure::EnemyRewards& gains) const;

  void onClickBox(int slot);
  void onClickBoss();
  void showBossRewards();
  void onClickAll();
  bool isRackFull() const;
  void spendAllVigour();
  void offerNewPoint();

  TopInfoWidget* _top = nullptr;
  AdventureBg* _background = nullptr;
  // The prices on the buttons that fight the boss and that spend all vigour on hits.
  CostWidget *_bossPrice = nullptr, *_allPrice = nullptr;
  AdventureEnemy* _enemy = nullptr;
  std::int64_t _enemyNumber = -1;
  // The stop where the enemy stands.
  std::string _enemyPoint;
  // Tells which heroes are shown, with their stop and its next fight. The figures are made anew only when this changes.
  std::string _shownHeroes;
  std::vector<Figure*> _heroes;
  UnreportedHits _hits;
  // The player has asked for the unique skill.
  bool _wantsUniqueSkill = false;
};

}  // namespace qel
