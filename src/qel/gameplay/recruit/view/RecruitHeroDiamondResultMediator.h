#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/recruit/api.h"
#include "qel/gameplay/recruit/controller/DrawnCard.h"
#include "qel/gameplay/recruit/controller/RecruitDraws.h"

namespace qel {

class DrawPriceWidget;

/// Turns over the cards of the newest draw, one after another. A hero steps onto the stage as soon as its card lies
/// open. Another draw from the same pool follows on the same table.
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
  /// The one hero that a single draw has brought for the first time; "" otherwise.
  std::string newHero() const;
  /// What the Snippets of a single draw are for; "" where it brought something else.
  std::string useOfSnippets() const;
  void refreshPrice();
  void onClickAgain();

  Recruit::LastDraw _draw;
  // On this table, with the present one.
  int _calls = 0;
  bool _wasLeft = false;
  std::size_t _turned = 0;
  // A free call was offered on this table. Nothing that costs comes up in its place.
  bool _wasFree = false;
  // Some cards still lie face down.
  bool _busy = true;
  DrawPriceWidget* _price = nullptr;
};

}  // namespace qel
