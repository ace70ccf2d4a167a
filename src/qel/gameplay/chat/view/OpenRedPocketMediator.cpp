/*
 * Shows the red pocket of one chat message and lets the player open it. The popup keeps only the
 * message's id and looks the message up anew at each redraw, so it draws what the chat holds at
 * that moment. A tap sends a request, and the result comes back as an event that redraws the
 * popup. After a success there is also an animation and, a little later, perhaps the offer to
 * thank the sender. Which of the three panels appears is worked out from the pocket's data each
 * time, not remembered.
 */
#include "qel/gameplay/chat/view/OpenRedPocketMediator.h"

#include "engine/widgets/Label.h"
#include "legs/TimeUtil.h"
#include "qel/base/AlertView.h"
#include "qel/gameplay/chat/model/RedPocket.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/friends/api.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"

namespace qel {

// `_message` must be set before refresh() and the handlers use it. The events carry the id of the
// message they concern, so news of another pocket leaves this popup alone.
void OpenRedPocketMediator::enterWithData(const ChatMessageRef& data) {
  _message = data.message;
  onTap("main.closed.Button_open", [this] {
    get<Audio>().play("Se_Alert_New_Reward");
    _system.requestOpenRedPacket(_message);
  });
  mapEvent(EVT_REDPOCKET_OPEN_SUCC, [this](const ChatMessageChanged& changed) {
    if (changed.message == _message) onOpened();
  });
  // A failed try redraws as well: if no share is left by now, the closed panel gives way to the
  // late one.
  mapEvent(EVT_REDPOCKET_OPEN_FAIL, [this](const ChatMessageChanged& changed) {
    if (changed.message == _message) refresh();
  });
  mapEvent(EVT_CHAT_REFRESH_OLDMSG, [this](const ChatMessageChanged& changed) {
    if (changed.message == _message) refresh();
  });
  refresh();
  // refresh() closes the popup when the message is unknown, hence the second lookup with a null
  // test. This sound is for a pocket that the player had opened before.
  if (const Message* shown = message(); shown && state(*shown) == State::Opened) get<Audio>().play("Se_Pop_Common");
}

void OpenRedPocketMediator::willBeClosed(Payload&) { dispatch(EVT_CHAT_REFRESH_OLDMSG, {_message}); }

// The player's own reward is tested first. If he took the last share, 0 are left, yet he gets
// Opened and not Late. Without a reward, 2 shares left give Closed and 0 give Late.
OpenRedPocketMediator::State OpenRedPocketMediator::state(const Message& message) const {
  const RedPocket pocket(message);
  if (!pocket.getSelfReward(world().get<Player>().getRid()).isNull()) return State::Opened;
  return pocket.getLeftOpenTimes() > 0 ? State::Closed : State::Late;
}

void OpenRedPocketMediator::refresh() {
  const Message* shown = message();
  // Hiding all three first lets a redraw go from one state to another without leaving the former
  // panel on the screen.
  for (const char* panel : {"main.closed", "main.opened", "main.late"}) child(panel).setVisible(false);
  // The message may be so old that it isn't known any more.
  if (!shown) {
    showTip(text("PayRedPocket_Gone"));
    return close();
  }
  const RedPocket pocket(*shown);
  const int left = pocket.getLeftOpenTimes();
  const State now = state(*shown);
  const char* panel = now == State::Closed ? "main.closed" : now == State::Opened ? "main.opened" : "main.late";
  child(panel).setVisible(true);
  showSender(panel, *shown);
  if (now == State::Closed) {
    setText("main.closed.tag.leftnum",
            text("PayRedPocket_UI6", Value::map({{"remainingNum", left}, {"total", shown->getParams()["total"]}})));
    setText("main.closed.blessing", text("PayRedPocket_Wishes1") + " " + text("PayRedPocket_Wishes2"));
    // showReceivers() knows only the opened and the late panel, so a closed pocket must not get
    // that far.
    return;
  }
  if (now == State::Opened) {
    // Opened means that this reward isn't null. Only its first entry is shown.
    const Value& own = pocket.getSelfReward(world().get<Player>().getRid());
    setText("main.opened.mine.amount", GameStyle::amountText(own.at(0)["amount"].integer()));
    setText("main.opened.leftnum",
            left
                ? text("PayRedPocket_UI6", Value::map({{"remainingNum", left}, {"total", shown->getParams()["total"]}}))
                : text("PayRedPocket_Gone"));
  }
  showReceivers(pocket);
}

void OpenRedPocketMediator::showSender(std::string_view panel, const Message& message) {
  const Value& sender = RedPocket(message).getSenderInfo();
  Node& card = child(std::string(panel) + ".Panel_playerinfo");
  card.child<Label>("name").setText(sender["nickname"].text());
  card.child<Label>("clubName").setText(sender["clubName"].text());
  card.child("club").setVisible(!sender["clubName"].text().empty());
  Node& head = card.child("Panel_head");
  // refresh() can run several times while the popup is open, so the former icon has to go before a
  // new one is added.
  head.removeChildren();
  Node& icon = head.add(get<IconFactory>().createPlayerIcon(sender["headImg"].text(), 52, sender["headFrame"].text()));
  icon.setPosition(head.size().width / 2, head.size().height / 2);
}

// Finds its list by the panel that is visible, so refresh() must have shown the right one before.
void OpenRedPocketMediator::showReceivers(const RedPocket& pocket) {
  const char* panel = child("main.opened").visible() ? "main.opened.ListView.rows" : "main.late.ListView.rows";
  Node& rows = child(panel);
  rows.removeChildren();
  int index = 0;
  for (const Value& one : pocket.getReceivers().items()) {
    // `index` is raised before the comparison, so getBestIndex() counts from 1. The best row is
    // marked only when no share is left, because a later player could still get more: with best
    // index 2, the second row stands out at 0 left, but not at 3.
    const bool best = ++index == pocket.getBestIndex() && pocket.getLeftOpenTimes() == 0;
    Node& row = rows.add(child(best ? "Panel_cell_best" : "Panel_cell").clone());
    // The time comes in milliseconds and is formatted from seconds.
    row.child<Label>("time").setText(TimeUtil::localDate("%H:%M", one["time"].integer() / 1000));
    row.child<Label>("playername").setText(one["nickname"].text());
    row.child<Label>("amount").setText(GameStyle::amountText(one["rewards"].at(0)["amount"].integer()));
  }
}

void OpenRedPocketMediator::onOpened() {
  refresh();
  Movements::pop(child("main.opened.mine"));
  // The player sees first what he has found.
  after(1.5f, [this] { offerToThank(); });
}

void OpenRedPocketMediator::offerToThank() {
  // Looked up again, because time has passed since the opening and the message may be gone.
  const Message* shown = message();
  if (!shown || !_system.IsBestLuckMySelf(*shown) || _system.isMySend(*shown)) return;
  // A copy, because the callbacks below use it long after this method has returned.
  const Value sender = _system.getChat().getSender(shown->getSenderId());
  if (!sender.isMap() || sender["paper"].present()) return;
  popup(kAlertView,
        {.title = text("PayRedPocket_UI10"),
         .content = text("PayRedPocket_UI8", Value::map({{"nickName", sender["nickname"]}})),
         .okText = text("RedPocket_OK"),
         .cancelText = text("VIP_BEST_GIFT_DES11"),
         .sureBtn = true,
         .cancelBtn = true},
        [this, sender](const AlertAnswer& answer) {
          if (answer.response != AlertResponse::kOK) return;
          get<FriendSystem>().requestSimpleFriendInfo(
              sender["id"].text(), bind([this, sender](const protocol::friends::Friendship& bond) {
                // The chat's sender lacks the bond with the player, so the answer's `isFriend` and
                // `close` are added before he goes into the recent friends.
                Value met = sender;
                met.set("rid", sender["id"]);
                met.set("isFriend", bond.isFriend);
                met.set("close", bond.close);
                get<FriendSystem>().addRecentFriend(met);
                // Comes after addRecentFriend(), so that the sender is in the list when the view
                // opens on it.
                get<FriendSystem>().tryEnter({.tabType = kRecent,
                                              .selectFriendIndex = 1,
                                              .subTabType = 2,
                                              .placeholderText = text("PayRedPocket_UI9")});
              }));
        });
}

}  // namespace qel
