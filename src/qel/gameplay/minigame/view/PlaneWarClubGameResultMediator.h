#pragma once

#include "qel/gameplay/minigame/view/MiniGameResultMediator.h"

namespace qel {

/// The card after a kite fight. Who has brought the big kite down may let the server fly.
inline constexpr Popup<MiniGameCard, MiniGameAgain> kPlaneWarClubGameResultView{"PlaneWarClubGameResultView"};

class PlaneWarClubGameResultMediator : public MiniGameResultMediator {
 public:
  using MiniGameResultMediator::MiniGameResultMediator;
  void enterWithData(const MiniGameCard& data);

 private:
  void refreshPlays() override;
  void onClickSweep();
  void sweep();
};

}  // namespace qel
