#include "qel/gameplay/chat/view/ChatOperatorWidget.h"

#include "common/Utf8.h"
#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/EditBox.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/chat/api.h"
#include "qel/utils/Audio.h"

namespace qel {

ChatOperatorWidget::ChatOperatorWidget(Client& client, Node& view, Data data)
    : BaseWidget(client, view), _data(std::move(data)) {
  auto& field = this->view().child<EditBox>("text");
  field.setMaxLength(static_cast<int>(world().config().constant("Chat_Max_Words").integer(80)));
  keep(field.events().connect([this](EditBox::Event event) {
    if (event == EditBox::Event::Return) say();
    if (event == EditBox::Event::Exceeded) showTooLong();
  }));
  onTap("btn_send", &ChatOperatorWidget::say);
  if (_data.emoji) {
    _emoji = &bindWidget<ChatEmojiWidget>(*_data.emoji,
                                          {_data.viewType, [this](const std::string& words) { write(words); }});
    onTap("btn_emoji", [this] { _emoji->isVisible() ? _emoji->setVisible(false) : _emoji->showView(); });
  }
}

void ChatOperatorWidget::setHint(const std::string& hint) { view().child<EditBox>("text").setHint(hint); }

void ChatOperatorWidget::hideEmoji() {
  if (_emoji) _emoji->setVisible(false);
}

void ChatOperatorWidget::write(const std::string& words) {
  auto& field = view().child<EditBox>("text");
  const std::string line = field.text() + words;
  if (utf8Length(line) > static_cast<std::size_t>(field.maxLength())) return showTooLong();  // half a picture is none
  field.setText(line);
}

void ChatOperatorWidget::showTooLong() {
  showTip(text("Tips_WordNumber_Limit", Value::map({{"number", view().child<EditBox>("text").maxLength()}})));
}

void ChatOperatorWidget::say() {
  auto& field = view().child<EditBox>("text");
  const std::string line = field.text();
  if (line.find_first_not_of(' ') == std::string::npos) return;
  hideEmoji();
  get<ChatSystem>().requestSay(_data.channel(), line, bind([&field, line] {
                                 if (field.text() == line) field.setText("");  // it may hold the next line by now
                               }));
}

// --- the little pictures

namespace {

struct PickerLook {
  std::size_t perRow, rows;
};
constexpr PickerLook kLooks[] = {{5, 2}, {6, 2}};

}  // namespace

ChatEmojiWidget::ChatEmojiWidget(Client& client, Node& view, Data data)
    : BaseWidget(client, view), _data(std::move(data)) {
  onTap("btn_close", [this] {
    get<Audio>().play("se_click_se1");
    setVisible(false);
  });
  initView();
}

void ChatEmojiWidget::initView() {
  const PickerLook& look = kLooks[static_cast<int>(_data.viewType) - 1];
  const auto& emoji = get<ChatSystem>().getChat().getEmojiPackage().getEmojiList();
  auto& pages = view().child<PageView>("PageView");
  const std::size_t onPage = look.perRow * look.rows;
  for (std::size_t i = 0; i < emoji.size(); ++i) {
    Node& page = i % onPage ? *pages.content().children().back()
                            : pages.content().add(view().child("page" + std::to_string(look.perRow)).clone());
    Node& cell = page.add(view().child("cell").clone());
    cell.child<Sprite>("icon").setPicture(Pictures::icon(emoji[i].picture, 46));
    onTap(cell, [this, words = emoji[i].getText()] { _data.sendMessage(words); });
  }
  keep(pages.pageChanged().connect([this](int) { showDots(); }));
  showDots();
}

void ChatEmojiWidget::showView() {
  view().child<PageView>("PageView").showPage(1, false);
  setVisible(true);
}

void ChatEmojiWidget::showDots() {
  auto& pages = view().child<PageView>("PageView");
  Node& dots = child("dots");
  dots.removeChildren();
  const int count = static_cast<int>(pages.content().children().size());
  for (int page = 1; page <= count; ++page) dots.add(view().child(page == pages.page() ? "dot_on" : "dot").clone());
}

}  // namespace qel
