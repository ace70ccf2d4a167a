/*
 * Describes a red pocket item from its config row and sends it on a tap. The tap only makes the
 * request: the popup stays open until the event of a success closes it.
 */
#include "qel/gameplay/chat/view/SendRedPocketMediator.h"

#include "config/ConfigReader.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

void SendRedPocketMediator::enterWithData(const SendRedPocket& data) {
  const auto item = world().config().row<"Item">(data.id);
  const Value& pocket = item["RedPocketConfig"];
  setText("main.title", text(item["Name"].text()));
  setText("main.desc",
          text("PayRedPocket_What",
               Value::map({{"shares", pocket["shares"]}, {"gold", GameStyle::amountText(pocket["gold"].integer())}})));
  // Every channel other than CLUB gets the text for all.
  setText("main.where", text(pocket["targetChannel"].view() == "CLUB" ? "PayRedPocket_ToClub" : "PayRedPocket_ToAll"));
  setText("main.count", text("PayRedPocket_Held", Value::map({{"num", world().get<Bag>().count(data.id)}})));
  // The id is copied, because `data` is a reference that needn't outlive this call.
  onTap("main.btn_send", [this, id = data.id] { get<ChatSystem>().requestSendRedPocket(id); });
  mapEvent(EVT_REDPOCKET_SEND_SUCC, [this](const RedPocketSent&) { close(); });
}

}  // namespace qel
