/*
 * Shows a player and sends him a friend request with the words that the edit box holds at the tap.
 * The popup keeps its own copy of the player, because the tap comes long after the entering call
 * and still needs his id. The tap itself doesn't close the popup; the success event does, so until
 * then the words stay in the box.
 */
#include "qel/gameplay/friends/view/FriendAddPopMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/EditBox.h"
#include "qel/base/widgets/InputTips.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"
#include "qel/utils/Audio.h"

namespace qel {

void FriendAddPopMediator::enterWithData(const Friend& data) {
  _friend = data;
  setText("main.name", data.nickName);
  setText("main.level", text("Friend_Level", Value::map({{"level", data.level}})));
  setText("main.club", data.unionName.empty() ? text("Rank_Text3") : data.unionName);
  setText("main.combat", GameStyle::amountText(static_cast<std::int64_t>(data.topHeroesCombat)));
  Node& head = child("main.head");
  addWidget<PlayerHeadWidget>(head, {.id = data.headId, .frameId = data.headFrameId, .vipLevel = data.vipLevel})
      .view()
      .setPosition(head.size().width / 2, head.size().height / 2);

  auto& box = view().child<EditBox>("main.message");
  box.setMaxLength(world().config().constant("Friend_Apply_MaxWords").asInt());
  box.setText(get<FriendSystem>().getRecommendMessage(data.recommendType, data.recommendFactor));
  tellInputLimits(*this, box);
  treatAsSuggestion(*this, box);
  onTap("main.btn_apply", &FriendAddPopMediator::onClickApply);
  // The event names no player, so the success of any friend request closes this popup.
  mapEvent(EVT_FRIEND_ADD_SUCC, [this](const None&) { close(); });
}

void FriendAddPopMediator::onClickApply() {
  get<Audio>().play("Se_Click_Common_1");
  get<FriendSystem>().requestAddFriend(_friend.rid, view().child<EditBox>("main.message").text());
}

}  // namespace qel
