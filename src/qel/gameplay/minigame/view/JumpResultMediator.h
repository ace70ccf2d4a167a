#pragma once

#include "qel/gameplay/minigame/view/MiniGameResultMediator.h"

namespace qel {

/// The result card of Hop. Players who have come far enough can let the server play up to a roof.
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
