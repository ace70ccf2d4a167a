#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/recruit/api.h"
#include "qel/gameplay/recruit/controller/DrawnCard.h"
#include "qel/gameplay/recruit/controller/RecruitDraws.h"

namespace qel {

class DrawPriceWidget;

/// Turns over the cards of the newest draw, one after another. For a card with a hero, a screen presents the hero
/// before the next card turns. The player can draw again from the same pool.
class RecruitHeroDiamondResultMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const ShowDraw& data);
  void didFinishLaunching() override;
  void onBack() override;

 private:
  void showDraw(Recruit::LastDraw draw);
  void dealCards();
  void fillFront(Node& front, const Reward& reward, const DrawnCard& drawn);
  void turnNext();
  void turn(std::size_t place, const DrawnCard& drawn);
  void finish();
  /// The hero whom a single draw has brought for the first time; "" otherwise.
  std::string newHero() const;
  /// The text that tells what the hero pieces of a single draw are for; "" when it has brought something else.
  std::string useOfPieces() const;
  void showTips();
  void refreshPrice();
  void onClickAgain();

  Recruit::LastDraw _draw;
  // How many draws this screen has shown, with the present one.
  int _drawsShown = 0;
  // Whether the first draw was made earlier, but never shown to its end.
  bool _wasLeft = false;
  // How many cards were turned over.
  std::size_t _turned = 0;
  // Whether this screen has offered a free draw. Then no button with a price may take its place.
  bool _wasFree = false;
  // Whether some cards still lie face down.
  bool _busy = true;
  DrawPriceWidget* _price = nullptr;
};

}  // namespace qel
