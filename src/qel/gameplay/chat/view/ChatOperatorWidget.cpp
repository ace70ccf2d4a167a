/*
 * Lets the player write a line and sends it to the channel that the owner's callback names at that
 * moment. The enter key and the send button both lead to say(), which blocks further sending
 * through _saying until the answer comes. Emoji codes come from the optional emoji widget through
 * write().
 */
#include "qel/gameplay/chat/view/ChatOperatorWidget.h"

#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "engine/Device.h"
#include "engine/widgets/EditBox.h"
#include "qel/base/widgets/InputTips.h"
#include "qel/gameplay/chat/api.h"

namespace qel {

ChatOperatorWidget::ChatOperatorWidget(Client& client, Node& view, Data data)
    : BaseWidget(client, view), _data(std::move(data)) {
  auto& field = this->view().child<EditBox>("text");
  field.setMaxLength(world().config().constant("Chat_Max_Words").asInt());
  keep(field.events().connect([this](EditBox::Event event) {
    if (event == EditBox::Event::Exceeded) showTooLong();
  }));
  field.onEnterKey([this] { say(); });
  onTap("btn_send", &ChatOperatorWidget::say);
  // Without a node for it, _emoji stays null and the emoji button gets no handler here.
  if (_data.emoji) {
    _emoji = &bindWidget<ChatEmojiWidget>(*_data.emoji,
                                          {_data.viewType, [this](const std::string& words) { write(words); }});
    onTap("btn_emoji", [this] { _emoji->isVisible() ? _emoji->setVisible(false) : _emoji->showView(); });
  }
}

void ChatOperatorWidget::suggest(const std::string& line) {
  auto& field = view().child<EditBox>("text");
  field.setText(line);
  treatAsSuggestion(*this, field);
}

void ChatOperatorWidget::beginLine() { view().child<EditBox>("text").focus(); }

void ChatOperatorWidget::hideEmoji() {
  if (_emoji) _emoji->setVisible(false);
}

void ChatOperatorWidget::write(const std::string& words) {
  auto& field = view().child<EditBox>("text");
  // The field would cut off the code of an emoji at its end.
  if (utf8Length(field.text() + words) > static_cast<std::size_t>(field.maxLength())) return showTooLong();
  if (!Device::hasScreenKeyboard()) field.resume();
  field.onText(words);
}

void ChatOperatorWidget::showTooLong() {
  showTip(text("Tips_WordNumber_Limit", Value::map({{"number", view().child<EditBox>("text").maxLength()}})));
}

void ChatOperatorWidget::say() {
  auto& field = view().child<EditBox>("text");
  const std::string line = field.text();
  // A line of nothing but spaces is not sent.
  if (_saying || line.find_first_not_of(' ') == std::string::npos) return;
  hideEmoji();
  _saying = true;
  field.markDone();
  get<ChatSystem>().requestSay(_data.channel(), line, bind([this, &field, line](bool sent) {
                                 // Cleared before the early return below, or the player could not
                                 // send his next line.
                                 _saying = false;
                                 // The player may have begun the next line.
                                 if (field.text() != line) return;
                                 // The field is emptied either way; after a failure the line is
                                 // put back, so that he can try again.
                                 field.setText("");
                                 if (!sent) field.onText(line);
                               }));
}

}  // namespace qel
