#pragma once

#include <optional>
#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/gameplay/minigame/model/MiniGameStall.h"

namespace qel {

/// The fairground's wheel. A game's car turns to the card when it is tapped; a stall that is away is a shut car that
/// names its day.
class MiniGameMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenFairground& data);
  void resumeWithData(const Payload&) override;

 private:
  struct Car {
    // a MiniGameType
    std::string type;
    // Of its row
    std::string id;
    // Degrees clockwise from the card, while the first one stands there.
    float angle = 0;
    Node* node = nullptr;
    const char* picture = "";
  };
  void addCars();
  void choose(std::size_t car, bool atOnce);
  void turnTo(float degrees);
  /// The wheel follows the finger, and goes on to the nearest car.
  void drag(const Touch& touch);
  void refresh();
  void showCar(const Car& car) const;
  void showCard();
  void showPrizes(const MiniGameStall& stall);
  void askClub();
  void showClubBest();
  /// When a stall that is away comes back; "" for one that is here.
  std::string whenBack(const Car& car) const;
  /// What else there is to know of the game; "" for nothing.
  std::string noteOn(const Car& car, const std::optional<MiniGameStall>& stall) const;
  void onClickHelp();
  void onClickPlay();
  void onClickBest();
  void onClickPrizes();
  /// More to win than what the card shows, which a tap opens. Of other games a tap tells what each prize is.
  bool hasPrizeList() const;
  const Car& chosen() const { return _cars[_chosen]; }

  std::vector<Car> _cars;
  std::size_t _chosen = 0;
  float _turned = 0;
  bool _dragged = false;
};

}  // namespace qel
