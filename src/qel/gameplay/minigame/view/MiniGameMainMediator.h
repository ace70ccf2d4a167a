#pragma once

#include <optional>
#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/gameplay/minigame/model/MiniGameState.h"

namespace qel {

/// The Fairground's main screen: a Ferris wheel with a car for each game, and a card about the chosen game. A tap on a
/// car turns the wheel until this car is beside the card. The car of a game that doesn't visit now is shut, and the
/// card says when the game comes back.
class MiniGameMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenFairground& data);
  void resumeWithData(const Payload&) override;

 private:
  struct Car {
    // a MiniGameType
    std::string type;
    // A row of "ClubGame" or "Activity"; "" for a game without one.
    std::string id;
    // Degrees clockwise from the card, while the first car stands beside the card.
    float angle = 0;
    Node* node = nullptr;
    const char* picture = "";
  };
  void addCars();
  void choose(std::size_t car, bool atOnce);
  void turnTo(float degrees);
  /// Turns the wheel with the finger. When the finger leaves, the nearest car is chosen.
  void drag(const Touch& touch);
  void refresh();
  void showCar(const Car& car) const;
  void showCard();
  void showPrizes(const MiniGameState& state);
  void loadClubData();
  void showClubBest();
  /// The text that says when a game comes back; "" for one that is here.
  std::string whenBack(const Car& car) const;
  /// The card's note about the game, for example when it leaves; "" for none.
  std::string noteOn(const Car& car, const std::optional<MiniGameState>& state) const;
  void onClickHelp();
  void onClickPlay();
  void onClickBest();
  void onClickPrizes();
  /// Whether a tap on the card's prizes opens the list of all goals. For other games the tap tells what the tapped
  /// prize is.
  bool hasPrizeList() const;
  const Car& chosen() const { return _cars[_chosen]; }

  std::vector<Car> _cars;
  std::size_t _chosen = 0;
  // Degrees by which the wheel is turned clockwise.
  float _turned = 0;
  bool _dragged = false;
};

}  // namespace qel
