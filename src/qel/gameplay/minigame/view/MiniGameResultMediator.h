#pragma once

#include <optional>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/minigame/model/MiniGameStall.h"
#include "qel/gameplay/minigame/view/MiniGamePopups.h"

namespace qel {

class Clip;

/// The card after a play: the fairground's photographer has caught the player, the score stands on the photograph, and
/// beside it what that has won and the way to another play. Games with more to offer here derive from it.
class MiniGameResultMediator : public AnsweringPopup<MiniGameAgain> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const MiniGameCard& data);
  /// A finger that was still playing would close it by mistake.
  void onTouchMaskLayer() override {}
  void onBack() override { close(); }

 protected:
  /// Another play, or the way to buy one.
  virtual void onClickAgain();
  /// Draws it anew, with another result.
  void showResult(const MiniGameCard& card);
  const MiniGameCard& card() const { return _card; }
  virtual void refreshPlays();

 private:
  void takePhoto();
  void showStars();
  std::optional<MiniGameStall> about() const;
  bool isGood() const;
  void showRosettes();
  void showRewards();
  std::string whyNothing() const;
  MiniGameCard _card;
  Clip* _photo = nullptr;
};

}  // namespace qel
