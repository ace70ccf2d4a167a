#include "qel/gameplay/chat/view/ChatShareEnterWidget.h"

#include "engine/Layout.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"

namespace qel {

ChatShareEnterWidget::ChatShareEnterWidget(Client& client, Node& view, Data data)
    : BaseWidget(client, view), _data(std::move(data)) {
  const auto choose = [this](std::function<void()> clicked) {
    if (!clicked) return;
    clicked();
    setVisible(false);
  };
  onTap("worldbtn", [this, choose] { choose(_data.onWorldShareClicked); });
  onTap("clubbtn", [this, choose] { choose(_data.onClubShareClicked); });
  child("clubbtn").setVisible(get<ChatSystem>().mayTalkIn(ChatTabType::kUnion));
  // Behind both buttons, and over all that stands around them.
  constexpr Size kAround{2400, 2000};
  auto& cover = this->view().make<Button>("", Button::Rank::Bare);
  cover.setKey(Key::Back);
  cover.setZ(-1).setSize(kAround).setAnchor({0.5f, 0.5f});
  cover.setPosition(view.size().width / 2, view.size().height / 2);
  onTap(cover, [this] { setVisible(false); });
}

void ChatShareEnterWidget::updateTimes(MessageType kind) {
  const auto* times = get<ChatSystem>().getChat().getChatShare().getShareData(static_cast<int>(kind));
  if (!_data.showTimes || !times) return;
  child("times").setVisible(true);
  setText("times",
          text("ChatShare_12", Value::map({{"num1", times->getRemainTimes()}, {"num2", times->getMaxTimes()}})));
}

void showChatShare(ScreenPart& screen, MessageType type, const Value& object) {
  const auto share = [&screen, object, type](ChatTabType tab) {
    return [&screen, object, type, tab] { screen.get<ChatShareSystem>().chatShare(object, tab, type); };
  };
  if (Node* old = screen.view().find("chatShare")) old->remove();
  Node& card = screen.view().add(loadLayout(ChatShareEnterWidget::kLayout));
  card.setName("chatShare").setZ(100);
  auto& widget = screen.bindWidget<ChatShareEnterWidget>(card, {.showTimes = true,
                                                                .onWorldShareClicked = share(ChatTabType::kWorld),
                                                                .onClubShareClicked = share(ChatTabType::kUnion)});
  widget.updateTimes(type);
}

}  // namespace qel
