#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/adventure/controller/AdventureSystem.h"
#include "qel/gameplay/adventure/controller/RoadBlows.h"

namespace qel {

class AdventureBg;
class AdventureEnemy;
class CostWidget;
class Figure;
class TopInfoWidget;

/// The cart on its road, its goods and boxes, and the fight with the enemy who blocks the way.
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
  void showPower();
  void showCompany();
  void tick();

  // the enemy who blocks the road
  /// Shows the enemy that the server has named. The one before goes first.
  void meetEnemy();
  void sendEnemy();
  void onEnemyGone();
  void setRolling(bool rolling);
  /// One of the heroes makes a movement, with all that it does to the enemy.
  void perform(int number, std::string_view movement);
  void strike();
  void help();
  /// Fires the unique skill that was asked for, once an enemy stands there and the server knows of all hits before it.
  void playShowpiece();
  void land(const AdventureHit& hit);
  /// Tells the server of the hits since the last time.
  void report();
  void tellSpoils(const protocol::adventure::EnemyRewards& spoils);
  /// What became of the boxes that an answer tells of; "" for none.
  std::string luggageText(const protocol::adventure::EnemyRewards& spoils) const;

  void onClickBox(int slot);
  void onClickBoss();
  void showPrize();
  void onClickAll();
  bool isRackFull() const;
  void strikeAll();
  void tellNewPoint();

  TopInfoWidget* _top = nullptr;
  AdventureBg* _road = nullptr;
  CostWidget *_bossPrice = nullptr, *_allPrice = nullptr;
  AdventureEnemy* _enemy = nullptr;
  std::int64_t _enemyNumber = -1;
  // The stop where the enemy stands.
  std::string _enemyPoint;
  // Which heroes are shown, with the stop and its fight: they are only made anew when this changes.
  std::string _shownCompany;
  std::vector<Figure*> _company;
  RoadBlows _blows;
  // The player has asked for the unique skill.
  bool _showpiece = false;
};

}  // namespace qel
