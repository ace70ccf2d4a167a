/*
 * Shows one player's head from data it keeps; the tap handler is connected once and reads that
 * data when the tap comes, so `refresh` can switch to another player without connecting again.
 */
#include "qel/gameplay/common/PlayerHeadWidget.h"

#include "qel/gameplay/common/IconFactory.h"

namespace qel {

PlayerHeadWidget::PlayerHeadWidget(Client& client, Node& view, Data data) : BaseWidget(client, view) {
  onTap(view, [this] { dispatch(EVT_SHOW_PLAYER_INFO, {_data.rid, _data.showType, _data.extraData}); });
  refresh(std::move(data));
}

void PlayerHeadWidget::refresh(Data data) {
  _data = std::move(data);
  view().setTouchable(!_data.rid.empty());
  Node& window = child("head");
  // Without this, each refresh would stack another portrait on the last.
  window.removeChildren();
  auto portrait = get<IconFactory>().createPlayerIcon(_data.id, window.size().width, _data.frameId);
  portrait->setPosition(window.size().width / 2, window.size().height / 2);
  window.add(std::move(portrait));
  child("level").setVisible(_data.level > 0);
  setText("level.number", std::to_string(_data.level));
  child("vip").setVisible(_data.vipLevel > 0);
  setText("vip.number", "V" + std::to_string(_data.vipLevel));
}

}  // namespace qel
