/*
 * Offers to share an object with the world or the club, on a small card near the last tap.
 * showChatShare() replaces any earlier card, binds the widget with a callback for either channel,
 * fills in the remaining shares and then places the card. A choice runs its callback and hides the
 * card, which stays in the view until the next offer removes it.
 */
#include "qel/gameplay/chat/view/ChatShareEnterWidget.h"

#include <algorithm>

#include "engine/Layout.h"
#include "engine/Stage.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"

namespace qel {

ChatShareEnterWidget::ChatShareEnterWidget(Client& client, Node& view, Data data)
    : BaseWidget(client, view), _data(std::move(data)) {
  const auto choose = [this](std::function<void()> clicked) {
    // A button without a callback leaves the card open.
    if (!clicked) return;
    clicked();
    setVisible(false);
  };
  onTap("worldbtn", [this, choose] { choose(_data.onWorldShareClicked); });
  onTap("clubbtn", [this, choose] { choose(_data.onClubShareClicked); });
  child("clubbtn").setVisible(get<ChatSystem>().mayTalkIn(ChatTabType::kUnion));
  onTap("beside", [this] { setVisible(false); });
}

void ChatShareEnterWidget::updateTimes(MessageType kind) {
  const auto* times = get<ChatSystem>().getChat().getChatShare().getShareData(static_cast<int>(kind));
  // The numbers stay as the layout has them if the owner didn't ask for them or this kind has no
  // share data.
  if (!_data.showTimes || !times) return;
  child("times").setVisible(true);
  setText("times",
          text("ChatShare_12", Value::map({{"num1", times->getRemainTimes()}, {"num2", times->getMaxTimes()}})));
}

namespace {

/// Moves the offer beside the button that was tapped, to the side that has more room.
void placeBesideFinger(Node& view, const Stage& stage) {
  // Half of the widest button that opens the offer.
  constexpr float kAside = 85;
  const Stage::Tap& tap = stage.lastTap();
  // A key was pressed, and no finger has shown where the button is.
  if (tap.age > 0) return;
  adjustLayoutAround(view);
  Node& card = view.child("backimg");
  const Rect screen = stage.safeArea().grown(-8);
  // With a card 200 wide, its middle goes 185 to the side of the tap, so its near edge is 85 away.
  // Half the height keeps the card's upper and lower edges on the screen.
  const float aside = kAside + card.size().width / 2, high = card.size().height / 2;
  placeAt(card, view.fromWorld({tap.at.x + (tap.at.x < screen.center().x ? aside : -aside),
                                std::clamp(tap.at.y, screen.y + high, screen.top() - high)}));
}

}  // namespace

void showChatShare(ScreenPart& screen, MessageType type, const Value& object) {
  if (type == MessageType::kReport)
    if (const auto unlock = SystemKeeper(screen.world()).isUnlock("ReportShare"); !unlock) screen.showTip(unlock.tip);
  const auto share = [&screen, object, type](ChatTabType tab) {
    // The object is copied because the tap comes after this call; the screen is held by reference
    // and must outlive the card.
    return [&screen, object, type, tab] { screen.get<ChatShareSystem>().chatShare(object, tab, type); };
  };
  if (Node* old = screen.view().find("chatShare")) old->remove();
  Node& card = screen.view().add(loadLayout(ChatShareEnterWidget::kLayout));
  card.setName("chatShare").setZ(100);
  auto& widget = screen.bindWidget<ChatShareEnterWidget>(card, {.showTimes = true,
                                                                .onWorldShareClicked = share(ChatTabType::kWorld),
                                                                .onClubShareClicked = share(ChatTabType::kUnion)});
  widget.updateTimes(type);
  placeBesideFinger(card, screen.client().stage());
}

}  // namespace qel
