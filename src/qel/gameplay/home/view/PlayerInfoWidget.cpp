#include "qel/gameplay/home/view/PlayerInfoWidget.h"

#include "engine/widgets/Bar.h"
#include "qel/base/Events.h"
#include "qel/base/widgets/PlayerHeadWidget.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {

PlayerInfoWidget::PlayerInfoWidget(Client& client, Node& view)
    : BaseWidget(client, view), _head(addWidget<PlayerHeadWidget>(child("head_icon"))) {
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &PlayerInfoWidget::updateView);
  updateView();
}

void PlayerInfoWidget::updateView() {
  const Player& player = world().get<Player>();
  setText("name_text", player.getNickName());
  _head.refresh({.id = player.getHeadId(), .frameId = player.getHeadFrame(), .level = player.getLevel()});
  const double needed = static_cast<double>(player.getNeedExp());
  view().child<Bar>("expbar").setPercent(
      needed > 0 ? static_cast<float>(100.0 * static_cast<double>(player.getExp()) / needed) : 100);
}

}  // namespace qel
