#pragma once

#include "qel/gameplay/minigame/view/MiniGameResultMediator.h"

namespace qel {

/// The card after a play of hop: whoever has been far may go straight to a roof.
inline constexpr Popup<MiniGameCard, MiniGameAgain> kJumpResultView{"JumpResultView"};

class JumpResultMediator : public MiniGameResultMediator {
 public:
  using MiniGameResultMediator::MiniGameResultMediator;
  void enterWithData(const MiniGameCard& data);
  void onRemove() override;

 private:
  void onClickAgain() override;
  void refreshPlays() override;
};

}  // namespace qel
