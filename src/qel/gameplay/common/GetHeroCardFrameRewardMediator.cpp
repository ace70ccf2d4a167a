#include "qel/gameplay/common/GetHeroCardFrameRewardMediator.h"

#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {

void GetHeroCardFrameRewardMediator::enterWithData(const ShowHero& data) {
  _data = data;
  const Reward& frame = data.heroData;
  get<IconFactory>().showPlayer(child("main.card.head"), world().get<Player>().getHeadId(), frame.code);
  setText("main.card.name", world().get<RewardSystem>().getName(frame));
  onTap("main.btn_ok", [this] { close(); });
}

/// Runs the callback in whatever way the popup was closed, because it shows the next reward.
void GetHeroCardFrameRewardMediator::onRemove() {
  if (_data.callback) _data.callback();
}

}  // namespace qel
