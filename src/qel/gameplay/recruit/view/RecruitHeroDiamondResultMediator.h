#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/recruit/api.h"
#include "qel/gameplay/recruit/controller/DrawnCard.h"
#include "qel/gameplay/recruit/controller/RecruitDraws.h"

namespace qel {

class DrawPriceWidget;

/// Turns over the cards of the newest draw, one after another. A hero steps onto the stage as soon as his card is
/// turned. The player can draw again from the same pool in this screen.
class RecruitHeroDiamondResultMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const ShowDraw& data);
  void didFinishLaunching() override;
  void onBack() override;

 private:
  void deal(Recruit::LastDraw draw);
  void layCards();
  void fillFront(Node& front, const Reward& reward, const DrawnCard& drawn);
  void turnNext();
  void turn(std::size_t place, const DrawnCard& drawn);
  void finish();
  /// The hero whom a single draw has brought for the first time; "" otherwise.
  std::string newHero() const;
  /// The text that tells what the hero pieces of a single draw are for; "" when it has brought something else.
  std::string useOfSnippets() const;
  void refreshPrice();
  void onClickAgain();

  Recruit::LastDraw _draw;
  // The number of draws in this screen, with the present one.
  int _calls = 0;
  bool _wasLeft = false;
  std::size_t _turned = 0;
  // A free draw was offered in this screen, so no button with a price may take its place.
  bool _wasFree = false;
  // Some cards still lie face down.
  bool _busy = true;
  DrawPriceWidget* _price = nullptr;
};

}  // namespace qel
