/*
 * Counts down the time that an invitation to a duel still waits, and offers to cancel it. Neither
 * the button nor the end of the countdown closes the widget: one sends a request, the other shows
 * a tip. It closes when a player sync finds a message id of 0.
 */
#include "qel/gameplay/chat/view/DateBattleToastWidget.h"

#include "config/ConfigReader.h"
#include "engine/Layout.h"
#include "engine/Note.h"
#include "engine/Stage.h"
#include "legs/TimeUtil.h"
#include "qel/base/Events.h"
#include "qel/base/ScreenLayers.h"
#include "qel/gameplay/chat/api.h"

namespace qel {

void DateBattleToastWidget::show(Client& client) {
  Node& node = addFilling(screenLayer(client, ScreenLayer::Guide), loadLayout(kLayout));
  // The widget lives as long as its node.
  Note<std::unique_ptr<DateBattleToastWidget>>::on(node).value = std::make_unique<DateBattleToastWidget>(client, node);
}

DateBattleToastWidget::DateBattleToastWidget(Client& client, Node& view) : BaseWidget(client, view) {
  onTap("main.button", [this] {
    auto& system = get<ChatSystem>();
    system.requestCancelDate(system.getChat().getDateBattle().getMessageId());
  });
  // The player's data tell when the invitation was cancelled, accepted, or is over by the server's clock.
  mapEvent(EVT_PLAYER_SYNCHRONIZED, [this](const Value&) {
    if (get<ChatSystem>().getChat().getDateBattle().getMessageId() == 0) close();
  });
  // The end is worked out once: sent at 1000 with a wait of 300, it is 1300, so at 1240 there are
  // 60 left.
  const std::int64_t ends = get<ChatSystem>().getChat().getDateBattle().getDateSendTime() +
                            world().config().constant("DateBattle_WaitTime").integer();
  _countdown.start(
      client.stage().scheduler(), [this, ends] { return static_cast<double>(ends - world().get<TimeUtil>().now()); },
      [this](double left) {
        setText("main.Text_time", TimeUtil::formatTime("${MM}:${SS}", left));
        if (left <= 0) showTip(text("DateBattle_Tip2"));
      });
}

void DateBattleToastWidget::close() {
  _countdown.stop();
  // Removing the node ends the widget's life too, so this comes last.
  view().remove();
}

}  // namespace qel
