/*
 * Builds a picker of emoji by cloning template nodes of its view. The constructor makes all pages
 * at once from the list as it is then, so emoji that are loaded later don't appear. After that,
 * only the dots are redrawn, on every change of page.
 */
#include "qel/gameplay/chat/view/ChatEmojiWidget.h"

#include "engine/Pictures.h"
#include "engine/widgets/PageView.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/chat/api.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

// How many emoji stand in a row, and how many rows on a page.
struct PickerLook {
  std::size_t perRow, rows;
};
// By ChatViewType.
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
  // The enum starts at 1 and the array at 0, so kFriend reads kLooks[1], with 6 emoji in a row.
  const PickerLook& look = kLooks[static_cast<int>(_data.viewType) - 1];
  const auto& emoji = get<ChatSystem>().getChat().getEmojiPackage().getEmojiList();
  auto& pages = view().child<PageView>("PageView");
  const std::size_t onPage = look.perRow * look.rows;
  for (std::size_t i = 0; i < emoji.size(); ++i) {
    // A new page begins at each multiple of onPage. With 5 by 2, that is at 0, 10 and 20, so 23
    // emoji make three pages.
    Node& page = i % onPage ? *pages.content().children().back()
                            : pages.content().add(view().child("page" + std::to_string(look.perRow)).clone());
    Node& cell = page.add(view().child("cell").clone());
    cell.child<Sprite>("icon").setPicture(Pictures::icon(emoji[i].picture, 46));
    // The code is copied into the handler, which therefore doesn't depend on the emoji list
    // staying unchanged.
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
