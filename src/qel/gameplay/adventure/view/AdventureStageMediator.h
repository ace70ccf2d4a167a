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

/// The cart before its painted road, its goods and boxes, and the fight with whoever blocks the way.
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
  /// What is left with all that has been struck.
  std::int64_t vigour() const;
  void refresh();
  void showCart();
  void showBoss();
  void showRack();
  void showPower();
  void showCompany();
  void tick();

  // who blocks the road
  /// Whoever the server says; the one before goes first.
  void meetEnemy();
  void sendEnemy();
  void onEnemyGone();
  void setRolling(bool rolling);
  /// One of the company makes a movement, with all that it does to whoever stands there.
  void perform(int number, std::string_view movement);
  void strike();
  void help();
  /// As soon as somebody stands there, and the server knows of the blows that made it.
  void playShowpiece();
  void land(const AdventureHit& hit);
  /// Tells the server of the blows since the last time.
  void report();
  void tellSpoils(const protocol::adventure::RoadSpoils& spoils);
  /// What became of the boxes that an answer tells of; "" for none.
  std::string luggageText(const protocol::adventure::RoadSpoils& spoils) const;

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
  // The stop where it stands.
  std::string _enemyPoint;
  // With the stop and its fight.
  std::string _shownCompany;
  std::vector<Figure*> _company;
  RoadBlows _blows;
  // The player has asked for it.
  bool _showpiece = false;
};

}  // namespace qel
