#pragma once

#include <optional>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/minigame/model/MiniGameState.h"
#include "qel/gameplay/minigame/view/MiniGamePopups.h"

namespace qel {

class Clip;

/// The result card of a play: a photograph with the score, the rewards, and a button for another play. Games that offer
/// more here derive from this class.
class MiniGameResultMediator : public AnsweringPopup<MiniGameAgain> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const MiniGameCard& data);
  /// Taps beside the card don't close it, because the finger may still be playing.
  void onTouchMaskLayer() override {}
  void onBack() override { close(); }

 protected:
  /// Begins another play, or offers to buy one.
  virtual void onClickAgain();
  /// Shows another result on the same card.
  void showResult(const MiniGameCard& card);
  const MiniGameCard& card() const { return _card; }
  virtual void refreshPlays();

 private:
  void takePhoto();
  void showStars();
  std::optional<MiniGameState> gameState() const;
  bool isGood() const;
  void showRosettes();
  void showRewards();
  std::string whyNoReward() const;
  MiniGameCard _card;
  Clip* _photo = nullptr;
};

}  // namespace qel
