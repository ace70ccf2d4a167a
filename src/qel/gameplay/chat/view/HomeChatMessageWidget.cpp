/*
 * Shows the latest lines of one chat channel as a strip on another screen, newest on top, with
 * buttons that lead into the full chat. buildList draws the list anew, updateNewMessage adds lines
 * at the top, and addOlder adds some at the bottom when the player scrolls there. They share
 * _taken, the ids already dealt with, and _scrollsItself, which keeps the scroll handler quiet
 * while code changes the list. Folding, a new choice of sources and arriving history all end in
 * buildList.
 */
#include "qel/gameplay/chat/view/HomeChatMessageWidget.h"

#include <algorithm>

#include "common/Utf8.h"
#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/Stage.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "qel/gameplay/chat/view/ChatMessageList.h"
#include "qel/gameplay/chat/view/TopChatMessageWidget.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

// Both count messages, not rows: one that canShow refuses uses up a place without giving a line.
constexpr std::size_t kLinesAtFirst = 10, kOlderAtOnce = 3;
// In pixels: how near the end older messages are added, and how far a finger may move in a tap.
constexpr float kNearEnd = 10, kTapSlack = 10;

/// The strip has no input line. Typing or pressing Enter opens the chat instead.
class TypingReceiver : public Node, public TextReceiver {
 public:
  explicit TypingReceiver(std::function<void()> open) : _open(std::move(open)) {}
  void focus() override { _open(); }
  void resume() override { _open(); }
  void leave() override {}
  // Typed text is dropped here; it is focus, resume or Enter that opens the chat.
  void onText(std::string_view) override {}
  void onComposition(std::string_view) override {}
  bool onKey(Key key) override {
    if (key == Key::Enter) _open();
    return key == Key::Enter;
  }

 private:
  std::function<void()> _open;
};

/// Shortens a text so that it fits into one line of `room` pixels, and ends with "…".
void setShortened(Label& label, const std::string& words, float room) {
  label.setWrapWidth(0);
  label.setText(words);
  // Cuts whole characters, so a UTF-8 sequence is never split: "Hello" becomes "Hell…", then
  // "Hel…". One character stays even if it is still too wide.
  for (std::size_t length = utf8Length(words); label.textSize().width > room && length > 1;)
    label.setText(std::string(utf8Part(words, 0, --length)) + "…");
}

}  // namespace

HomeChatMessageWidget::HomeChatMessageWidget(Client& client, Node& view, Data data)
    : BaseWidget(client, view), _data(std::move(data)) {
  _system.listen(_data.channelId);
  auto& list = view.child<ScrollView>("chat_bg.listVIew");
  keep(list.scrolled().connect([this, &list] {
    // With a range of 200 and an offset of 195, only 5 pixels are left, so older messages are
    // added.
    if (!_scrollsItself && list.range().y - list.offset().y < kNearEnd) addOlder();
  }));
  const auto open = [this](bool writes) {
    get<Audio>().play("Se_Click_Open_1");
    openChat(_data.tabType, writes);
  };
  onTap("chat_bg", [open] { open(false); });
  keep(list.touched().connect([open](Node&, const Touch& touch) {
    // A finger that has moved 10 pixels up or down still taps; beyond that it was scrolling, and
    // the chat stays closed.
    if (touch.phase == Touch::Phase::Ended && std::abs(touch.at.y - touch.start.y) <= kTapSlack) open(false);
  }));
  _typing = &view.make<TypingReceiver>([open] { open(true); });
  // Hidden until fold(false) shows it.
  _typing->setVisible(false);
  onTap("pullBtn", [this] { fold(!_folded); });
  onTap("choosePanel", [this] {
    popup(kChooseChannelView, {_system.getChat().getChannel(_data.channelId)->getFilterRules(), _data.channelId});
  });
  onTap("datebattle", [this] {
    child("datebattle").setVisible(false);
    openChat(ChatTabType::kDateBattle);
  });
  // Opens the chat on the tab with the red pocket.
  onTap("redpocket", [this] {
    popup(kChatMainView, {.message = _system.findUnReceivedRedPocket(), .bCloseBattle = _data.bCloseBattle});
  });

  mapEvent(EVT_CHAT_NEW_MESSAGE, [this](const None&) {
    updateNewMessage();
    updateDateBattle();
    updateRedPocket();
  });
  mapEvent(EVT_CHAT_UPDATE_HOME_DATEBATTLE, &HomeChatMessageWidget::updateDateBattle);
  mapEvent(EVT_CHAT_UPDATE_HOME_REDPOCKET, &HomeChatMessageWidget::updateRedPocket);
  mapEvent(EVT_CHAT_CHOOSE_CHAT_CHANNEL, [this](const ChatSources& chosen) {
    // The event carries the channel id that was given to the popup, so a choice made for another
    // channel is ignored.
    if (chosen.channelId == _data.channelId) updateView(chosen.rules);
  });
  mapEvent(EVT_CHAT_HISTORY, [this](const None&) { updateView(); });
  buildList();
  updateDateBattle();
  updateRedPocket();
}

// Leaves out red pockets, which have their own button on the strip. The callers rely on the order
// from oldest to newest.
std::vector<const Message*> HomeChatMessageWidget::messages() const {
  std::vector<const Message*> messages = _system.getShowMessage(_data.channelId);
  std::erase_if(messages, [](const Message* message) { return message->getType() == MessageType::kRedPocket; });
  return messages;
}

// A player in a camp sees a ClubRecruit message only if its sender is in the same camp. A player
// without one sees them all.
bool HomeChatMessageWidget::canShow(const Message& message) const {
  const std::string& camp = world().get<Player>().getGroupId();
  if (message.getParams()["messageSubType"].view() != "ClubRecruit" || camp.empty()) return true;
  return _system.getChat().getSender(message.getSenderId())["groupId"].view() == camp;
}

void HomeChatMessageWidget::buildList() {
  // The layout comes first, because lines are shortened to the list's width.
  adjustLayoutAround(view());
  // Set until the list is complete, as scrolling from code could otherwise call addOlder halfway
  // through.
  _scrollsItself = true;
  auto& list = view().child<ScrollView>("chat_bg.listVIew");
  list.content().removeChildren();
  const std::vector<const Message*> all = messages();
  const std::size_t first = all.size() > kLinesAtFirst ? all.size() - kLinesAtFirst : 0;
  _taken.clear();
  // With 25 messages, `first` is 15: all[24] is added first and stands on top, all[15] comes last.
  for (std::size_t i = all.size(); i > first; --i) addMessage(*all[i - 1], false);
  if (ChatChannel* channel = _system.getChat().getChannel(_data.channelId)) channel->setNewMessageCnt(0);
  // Looks at the rows and not at _taken, because refused messages are taken but leave no row.
  child("chat_bg.silence").setVisible(list.content().children().empty());
  adjustLayoutAround(list);
  list.scrollTo({});
  _scrollsItself = false;
}

// Takes the id even if the message is refused, so that it isn't looked at again as new or older.
// Returns whether a row was added.
bool HomeChatMessageWidget::addMessage(const Message& message, bool onTop) {
  _taken.insert(message.getId());
  if (!canShow(message)) return false;
  addRow(message, onTop);
  return true;
}

void HomeChatMessageWidget::addRow(const Message& message, bool onTop) {
  auto& list = view().child<ScrollView>("chat_bg.listVIew");
  Node& content = list.content();
  child("chat_bg.silence").setVisible(false);
  std::unique_ptr<Node> line = child("row").clone();
  // `add` gives `line` away, so the rest of the method works through this reference.
  Node& row = *line;
  const auto add = [&] { content.add(std::move(line)); };
  onTop ? addOnTop(content, add) : add();
  auto& name = row.child<Label>("name");
  name.setText(speakerOf(*this, message));
  name.setVisible(!name.text().empty());
  // In a list 300 wide, a name of 86 leaves 300 - 86 - 14 = 200 for the words. However long the
  // name, they get at least 60.
  const float room = std::max(list.size().width - (name.visible() ? name.textSize().width + 14 : 0), 60.0f);
  auto& words = row.child<Label>("text");
  if (_folded) {
    setShortened(words, chatLine(*this, message), room);
  } else {
    words.setWrapWidth(room);
    words.setText(chatLine(*this, message));
  }
  const ChatChannel* channel = _system.getChat().getChannel(_data.channelId);
  // The last child is the oldest line. For a row that was just added at the bottom, that is the
  // row itself.
  if (channel && static_cast<int>(content.children().size()) > channel->getCapacity())
    content.children().back()->remove();
}

void HomeChatMessageWidget::addOlder() {
  if (_taken.empty()) return;
  const std::vector<const Message*> all = messages();
  // Copied before the loop, because addMessage puts smaller ids into _taken. If 40 is the smallest
  // and 30 to 39 are waiting, one call takes 39, 38 and 37.
  const std::int64_t oldest = *_taken.begin();
  _scrollsItself = true;
  std::size_t added = 0;
  for (std::size_t i = all.size(); i > 0 && added < kOlderAtOnce; --i) {
    if (all[i - 1]->getId() >= oldest) continue;
    ++added;
    addMessage(*all[i - 1], false);
  }
  if (added) adjustLayoutAround(view());
  _scrollsItself = false;
}

void HomeChatMessageWidget::updateNewMessage() {
  if (_taken.empty()) return buildList();
  auto& list = view().child<ScrollView>("chat_bg.listVIew");
  // Both are measured before rows are added, since the growth of the range is needed afterwards.
  const float fromTop = list.offset().y, height = list.range().y;
  // buildList clears this flag itself, so the early return in the loop doesn't leave it set.
  _scrollsItself = true;
  bool added = false;
  // With fewer than ten messages taken, no older ones were held back, so the bound is 0. Otherwise
  // anything at or below the smallest taken id is left to addOlder.
  const std::int64_t oldest = _taken.size() < kLinesAtFirst ? 0 : *_taken.begin(), newest = *_taken.rbegin();
  for (const Message* message : messages()) {
    const std::int64_t id = message->getId();
    if (id <= oldest || _taken.contains(id)) continue;
    // The message belongs before known ones, because the sources of a filter channel don't arrive in order.
    if (id < newest) return buildList();
    // addMessage stands before the ||; the other way round, every message after the first added
    // one would be skipped.
    added = addMessage(*message, true) || added;
  }
  if (ChatChannel* channel = _system.getChat().getChannel(_data.channelId)) channel->setNewMessageCnt(0);
  if (added) {
    adjustLayoutAround(list);
    // Keeps the lines being read in place: at offset 50, when the range grows from 200 to 240, the
    // list moves to 90. Within 10 pixels of the top it goes to 0 and shows the new line.
    list.scrollTo({0, fromTop > kNearEnd ? fromTop + list.range().y - height : 0});
    Node& cup = child("cup");
    // The two moves cancel out, so the cup ends where it began. A jump that is still running isn't
    // joined by a second one.
    if (!cup.hasActions()) cup.run(sequence({moveBy(0.08f, {0, 4}), moveBy(0.12f, {0, -4})}));
  }
  _scrollsItself = false;
}

// Without rules this only rebuilds the list; without the channel it does nothing.
void HomeChatMessageWidget::updateView(const ChatChannel::Rules& rules) {
  ChatChannel* channel = _system.getChat().getChannel(_data.channelId);
  if (!channel) return;
  for (const auto& [source, on] : rules) channel->modifyFilterRule(source, on);
  buildList();
}

void HomeChatMessageWidget::updateDateBattle() {
  child("datebattle")
      .setVisible(SystemKeeper(world()).isUnlock("DateBattle") && !_data.bCloseBattle &&
                  _system.getChat().getDateBattle().getHomeDateBattleMapCount() > 0);
}

void HomeChatMessageWidget::updateRedPocket() {
  const bool waits = _system.hasUnReceivedRedPocket();
  child("redpocket").setVisible(waits);
  // _hasRung stays set, so the sound plays once per widget, however many red pockets follow.
  if (!waits || _hasRung) return;
  _hasRung = true;
  get<Audio>().play("Se_Alert_Hongbao");
}

void HomeChatMessageWidget::fold(bool folded) {
  _folded = folded;
  // panelHeight2 is the height of the folded strip, panelHeight1 that of the unfolded one.
  const float height = folded ? _data.panelHeight2 : _data.panelHeight1;
  Node& card = child("chat_bg");
  card.setSize({card.size().width, height});
  // The arrow points to where the strip's edge will move.
  child("pullBtn").setRotation(folded == _data.onTop ? 90.0f : -90.0f);
  // A strip at the top unfolds downwards, so its buttons stay where they are.
  if (!_data.onTop)
    for (const char* button : {"datebattle", "redpocket"})
      child(button).setPosition(child(button).position().x, height + 24);
  const ChatChannel* channel = _system.getChat().getChannel(_data.channelId);
  _typing->setVisible(!folded);
  // Sources can be chosen only in a filter channel, and only while the strip is unfolded.
  child("choosePanel").setVisible(!folded && channel && channel->getType() == ChannelType::kFilter);
  // An unfolded strip shows its lines in full.
  buildList();
}

void HomeChatMessageWidget::openChat(ChatTabType tab, bool writes) {
  // A player without a team is led to the tab where teams are found.
  if (tab == ChatTabType::kTeam && !_system.mayTalkIn(tab)) tab = ChatTabType::kTeamBattle;
  popup(kChatMainView, {.tabType = static_cast<int>(tab), .bCloseBattle = _data.bCloseBattle, .writes = writes});
}

// Only onTop decides which widget is made. Either is handled as a HomeChatMessageWidget, and its
// view is returned under the name chatMessage.
Node& showChatStrip(ScreenPart& screen, const ChatStrip& strip) {
  HomeChatMessageWidget& widget = strip.onTop ? screen.addWidget<TopChatMessageWidget>(screen.view(), strip)
                                              : screen.addWidget<HomeChatMessageWidget>(screen.view(), strip);
  return widget.view().setName("chatMessage");
}

}  // namespace qel
