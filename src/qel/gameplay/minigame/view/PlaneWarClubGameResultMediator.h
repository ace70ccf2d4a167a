#pragma once

#include "qel/gameplay/minigame/view/MiniGameResultMediator.h"

namespace qel {

/// The result card of the kite fight. Players who have beaten the boss once can let the server play.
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
