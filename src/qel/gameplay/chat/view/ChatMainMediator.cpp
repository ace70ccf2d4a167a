/*
 * Runs the chat window, which shows one channel at a time according to the open tab. On entry it
 * binds the widgets, buttons and events, and then selects the first tab. Selecting goes through
 * the tab controller to showTab(), which stores the tab and refreshes what depends on it. From
 * there buildList() decides between messages and a notice for a closed or empty tab. The list and
 * the input line have to be bound before the first tab is selected, because showTab() uses both.
 */
#include "qel/gameplay/chat/view/ChatMainMediator.h"

#include <algorithm>
#include <array>
#include <utility>

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/CheckBox.h"
#include "engine/widgets/Sprite.h"
#include "legs/GameConfigs.h"
#include "qel/base/Events.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/chat/view/ChatMessageList.h"
#include "qel/gameplay/chat/view/ChatOperatorWidget.h"
#include "qel/gameplay/chat/view/ChatViews.h"
#include "qel/gameplay/common/CampCrest.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/setting/model/PlayerHeadRow.h"
#include "qel/gameplay/teambattle/api.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"
#include "qel/utils/TabController.h"

namespace qel {
namespace {

// What differs from tab to tab. `unlock` names the system that must be unlocked before the tab is
// shown; "" asks for none.
struct TabLook {
  ChatTabType tab;
  const char *icon, *title, *unlock;
  // A text key for an empty tab where the player can't write.
  const char* empty;
  // A text key for the button that leads to other players; "" for none.
  const char* action;
};
// lookOf() takes the tab's number minus one as the index, so the entries have to stand in the
// order of ChatTabType, without gaps.
constexpr std::array kTabs{
    TabLook{ChatTabType::kWorld, "worldStage", "Chat_World", "", "Empty_Corked", ""},
    TabLook{ChatTabType::kUnion, "club", "Chat_Club", "", "Empty_Corked", "Chat_Join"},
    TabLook{ChatTabType::kTeam, "friends", "Chat_Team", "TeamBattle_System", "Empty_Corked", "Chat_ToFourHands"},
    TabLook{ChatTabType::kTeamBattle, "fourHands", "Chat_Partners", "TeamBattle_System", "Empty_Partners",
            "Chat_ToFourHands"},
    TabLook{ChatTabType::kDateBattle, "arena", "Chat_Duels", "DateBattle", "Empty_Duels", "DateBattle_UI1"},
    TabLook{ChatTabType::kCamp, "camp1", "Chat_Camp", "", "Empty_Corked", ""},
    TabLook{ChatTabType::kSystem, "star", "Chat_News", "", "Empty_News", ""}};

const TabLook& lookOf(ChatTabType tab) { return kTabs[static_cast<std::size_t>(tab) - 1]; }

}  // namespace

void ChatMainMediator::enterWithData(const ShowChat& data) {
  _data = data;
  keep(_system.followMessages());
  onTap("panel.main.btn_close", [this] {
    // The window stays open when the stage warns of unfinished text.
    if (!client().stage().warnOfUnfinishedText()) close();
  });
  onTap("panel.main.datebattle", &ChatMainMediator::onClickDateBattle);
  onTap("panel.main.redpocket", &ChatMainMediator::onClickRedPocket);
  onTap("panel.main.unread", [this] { _list->scrollToNewest(); });
  onTap("panel.main.closed.btn_join", &ChatMainMediator::onClickJoin);
  // The channel is a function that reads _tab when it is called, so one input line serves all
  // tabs.
  _operator = &bindWidget<ChatOperatorWidget>(
      "panel.main.operator", {.emoji = &child("panel.emoji"), .viewType = ChatViewType::kChat, .channel = [this] {
                                return std::string(tabTypeToChannelId(_tab));
                              }});
  _list =
      &bindWidget<ChatMessageList>("panel.main.list", {data.bCloseBattle, [this](int count) { showUnread(count); }});
  // A touch on the messages closes the emoji.
  for (Node* beside : {&_list->view(), &child("panel.main")})
    keep(beside->touched().connect([this](Node&, const Touch&) { _operator->hideEmoji(); }));
  auto& onlySelf = view().child<CheckBox>("panel.main.onlyself");
  onlySelf.setOn(_system.isOnlyShowSelf());
  keep(onlySelf.changed().connect([this](bool only) { onOnlySelf(only); }));
  setUpTabs();
  child("panel.main.datebattle").setVisible(isShown(ChatTabType::kDateBattle));
  redPoint("panel.main.datebattle", [this] { return _system.isHasDateBattleRed(); });
  child("panel.main.redpocket").setVisible(static_cast<bool>(SystemKeeper(world()).isUnlock("Unlock_PayRedPocket")));
  showPockets();
  Movements::slideIn(child("panel"), {-child("panel").size().width, 0});

  mapEvent(EVT_CHAT_NEW_MESSAGE, &ChatMainMediator::showNewMessages);
  // The player may have joined or left a club or a team.
  mapEvent(EVT_CHAT_HISTORY, [this](const None&) {
    // Remembers the reader's place, because showTab() builds the list anew and buildList() passes
    // this message on to it.
    _data.message = _list->firstVisible();
    showTab(_tab);
  });
  mapEvent(EVT_CHAT_VIEW_CLOSE, [this](const None&) { close(); });
  mapEvent(EVT_CHAT_REFRESH_OLDMSG, [this](const ChatMessageChanged& changed) { _list->redraw(changed.message); });
  mapEvent(EVT_REDPOCKET_SEND_SUCC, &ChatMainMediator::onRedPocketSent);
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &ChatMainMediator::showPockets);

  ChatTabType first = ChatTabType::kWorld;
  // A number outside the range, such as 0, leaves the world tab chosen.
  if (data.tabType >= 1 && data.tabType <= static_cast<int>(ChatTabType::kEnd))
    first = static_cast<ChatTabType>(data.tabType);
  // A given message outranks tabType. The loop doesn't stop at a match, so the last fitting tab in
  // kTabs wins: a message in both the world and the union channel opens the union tab.
  if (const Message* message = _system.getChat().getMessageById(data.message))
    for (const TabLook& look : kTabs)
      if (const auto& ids = message->getChannelIds(); std::ranges::find(ids, tabTypeToChannelId(look.tab)) != ids.end())
        first = look.tab;
  // The world tab is a sound fallback, since isShown() has no condition for it. The selection
  // comes before the check of mayWrite(), which goes by the open tab.
  _tabs->selectTabByTag(static_cast<int>(isShown(first) ? first : ChatTabType::kWorld));
  if (data.writes && mayWrite()) _operator->beginLine();
}

// The camp tab depends on the player's group alone. Duels can be switched off by the game's
// configuration even when their system is unlocked; the other tabs go by their `unlock` entry.
bool ChatMainMediator::isShown(ChatTabType tab) const {
  if (tab == ChatTabType::kCamp) return !world().get<Player>().getGroupId().empty();
  if (tab == ChatTabType::kDateBattle && world().get<GameConfigs>().has("closeDateBattle")) return false;
  const std::string_view unlock = lookOf(tab).unlock;
  return unlock.empty() || static_cast<bool>(SystemKeeper(world()).isUnlock(unlock));
}

void ChatMainMediator::setUpTabs() {
  std::vector<Node*> buttons;
  for (const TabLook& look : kTabs) {
    Node& button = child("panel.tabs.tab_" + std::to_string(static_cast<int>(look.tab)));
    button.setVisible(isShown(look.tab));
    const std::string camp = world().get<Player>().getGroupId();
    // "camp1" from the table is used only while the player has no group; otherwise the crest of
    // his own camp replaces it.
    const std::string icon = look.tab == ChatTabType::kCamp && !camp.empty() ? campCrest(camp) : look.icon;
    button.child<Sprite>("icon").setPicture(Pictures::icon(icon, 34));
    buttons.push_back(&button);
    redPoint(button, [this, tab = look.tab] {
      // Duels count invitations not yet seen, whichever tab is open. The other tabs get a red
      // point only while they aren't open and the player may talk there.
      if (tab == ChatTabType::kDateBattle) return _system.getChat().getDateBattle().getHomeDateBattleMapCount() > 0;
      return tab != _tab && _system.mayTalkIn(tab) && _system.hasUnread(tabTypeToChannelId(tab));
    });
  }
  _tabs = &autoManageObject(std::make_unique<TabController>(client(), std::move(buttons), [this](int tab) {
    showTab(static_cast<ChatTabType>(tab));
    return true;
  }));
}

// Moves the panel out to the left by its own width, the way it came in.
void ChatMainMediator::willBeClosed(Payload&) {
  child("panel").run(moveBy(0.18f, {-child("panel").size().width, 0}).eased(Ease::inQuad));
}

// Goes through the tab controller instead of calling showTab(), so that the buttons follow.
// Nothing is rebuilt when the tab is open already.
void ChatMainMediator::jumpToChannelByType(ChatTabType tab) {
  if (tab != _tab) _tabs->selectTabByTag(static_cast<int>(tab));
}

void ChatMainMediator::showTab(ChatTabType tab) {
  // Set first, because the steps below read _tab and not the parameter.
  _tab = tab;
  setText("panel.main.title", text(lookOf(tab).title));
  child("panel.main.onlyself").setVisible(tab == ChatTabType::kTeamBattle);
  _operator->hideEmoji();
  showPockets();
  buildList();
  child("panel.main.operator").setVisible(mayWrite());
  markInvitationsSeen();
}

void ChatMainMediator::markInvitationsSeen() {
  if (_tab != ChatTabType::kDateBattle) return;
  _system.getChat().clearHomeDateBattleMap();
  // Sent after the set is cleared, so that whoever listens finds a count of 0.
  dispatch(EVT_CHAT_UPDATE_HOME_DATEBATTLE);
  refreshRedPoints();
}

std::string ChatMainMediator::whyClosed() const {
  if (_system.mayTalkIn(_tab)) return {};
  // Only the union tab has a reason of its own; the others share one text.
  return _tab == ChatTabType::kUnion ? "Chat_Text2" : "Chat_Text6";
}

bool ChatMainMediator::isForAnnouncements() const {
  return _tab == ChatTabType::kSystem || _tab == ChatTabType::kTeamBattle || _tab == ChatTabType::kDateBattle;
}

bool ChatMainMediator::mayWrite() const {
  // On the tab for duels players can write, too.
  if (isForAnnouncements() && _tab != ChatTabType::kDateBattle) return false;
  const int room = roomOf(tabTypeToChannelId(_tab)).first;
  // Two separate bars: a lock on the channel's room, and having no chat on this tab at all.
  return !_system.getChat().getLockStateByRoomType(room).present() && whyClosed().empty();
}

// Shows the open tab's channel, or a notice in its place. The notice appears in two cases: the tab
// is closed to the player, or it is open but has no messages to show.
void ChatMainMediator::buildList() {
  const std::string closed = whyClosed();
  const char* channel = tabTypeToChannelId(_tab);
  if (!_system.getChat().getChannel(channel)) _system.getChat().createChannel(channel);
  // The message to jump to is used up here, so later rebuilds don't jump back to it. A closed tab
  // passes "" as its channel.
  _list->showChannel(closed.empty() ? channel : "", std::exchange(_data.message, 0));
  const bool silent = closed.empty() && _system.getShowMessage(channel).empty();
  child("panel.main.closed").setVisible(!closed.empty() || silent);
  // For an open but empty tab: where the player can talk, the text is "Empty_Chat"; elsewhere it
  // is the tab's own text from kTabs.
  const char* silence = mayWrite() && !isForAnnouncements() ? "Empty_Chat" : lookOf(_tab).empty;
  setText("panel.main.closed.why", text(!closed.empty() ? closed : silence));
  // A tab for conversations needs no button when it is just empty.
  const char* action = closed.empty() && !isForAnnouncements() ? "" : lookOf(_tab).action;
  // A player without a club sees "Chat_Join" on the union tab. Once he is in a club that has no
  // messages yet, the action is "" and the button goes.
  child("panel.main.closed.btn_join").setVisible(*action != 0);
  setText("panel.main.closed.btn_join", text(action));
  showSpeaker();
  // Messages on a closed tab stay unread, since the player hasn't been shown them.
  if (closed.empty()) _system.markRead(channel);
}

// Leads to where the open tab's lack can be mended: duels, the club view, or the team battle view
// for the rest.
void ChatMainMediator::onClickJoin() {
  if (_tab == ChatTabType::kDateBattle) return onClickDateBattle();
  if (_tab == ChatTabType::kUnion) {
    if (const auto club = SystemKeeper(world()).isUnlock("Club_System"); !club) return showTip(club.tip);
    if (openLink("view://ClubView&viewType=push")) close();
    return;
  }
  // When that view is on top already, closing the chat is enough.
  if (client().scene().getTopViewName() != kTeamBattleView.name) push(kTeamBattleView);
  close();
}

void ChatMainMediator::showNewMessages() {
  // Invitations that arrive while the duel tab is open count as seen at once.
  markInvitationsSeen();
  // The new messages may have ended the silence, so buildList() decides again whether the notice
  // is still needed.
  if (child("panel.main.closed").visible()) return buildList();
  _list->takeNew();
  _system.markRead(tabTypeToChannelId(_tab));
  showSpeaker();
}

// Each message of another player with known sender data overwrites `hero`, so the last one
// decides. If his head picture belongs to no hero, the result is "" and the line is hidden, even
// when earlier writers had one.
void ChatMainMediator::showSpeaker() {
  std::string hero;
  for (const Message* message : _system.getShowMessage(tabTypeToChannelId(_tab)))
    if (!_system.isMySend(*message))
      if (const Value& sender = _system.getChat().getSender(message->getSenderId()); sender.isMap())
        hero = world().config().row<PlayerHeadRow>(sender["headImg"].text()).heroBelong;
  child("line").setVisible(!hero.empty());
  // The same hero keeps his figure, so his animation doesn't start over with each message.
  if (hero.empty() || (_speaker && _speaker->id() == hero)) return;
  if (_speaker) _speaker->remove();
  _speaker = &child("line.speaker").make<Figure>(hero, 1.15f);
  _speaker->setScale({-1, 1});
  _speaker->play("stand", true);
}

void ChatMainMediator::showUnread(int count) {
  // With 99 unread the text shows 99, with 100 it shows "99+", and with 0 the button is hidden.
  child("panel.main.unread").setVisible(count > 0);
  setText("panel.main.unread.text",
          text("Chat_Text9", Value::map({{"newMessageCnt", count > 99 ? Value("99+") : Value(count)}})));
}

void ChatMainMediator::onOnlySelf(bool only) {
  if (_tab != ChatTabType::kTeamBattle) return;
  get<Audio>().play("Se_Click_Common_Selected");
  // The choice is kept in the chat system, not here, and enterWithData() reads it back when the
  // window is opened again.
  _system.setIsOnlyShowSelf(only);
  buildList();
}

void ChatMainMediator::onClickDateBattle() {
  // bCloseBattle comes with the data that opened the chat and bars duels for as long as this
  // window lives.
  if (_data.bCloseBattle) return showTip(text("CampWar_Cant_Battle_Tip"));
  jumpToChannelByType(ChatTabType::kDateBattle);
  get<Audio>().play("Se_Click_Common_1");
  popup(kDateBattlePopView);
}

// Takes the first pocket that can be sent as a fallback, and goes on until one fits the open tab.
// With a world pocket before a union one and the union tab open, the world pocket is taken first
// and then replaced. Has to run again when the tab or the bag changes.
void ChatMainMediator::showPockets() {
  const auto& bag = world().get<Bag>();
  _pocket.clear();
  for (const std::string& id : bag.getRedPocketEntryIds()) {
    const ChatTabType tab = tabOfPocket(id);
    if (!_system.mayTalkIn(tab) || (!_pocket.empty() && tab != _tab)) continue;
    _pocket = id;
    if (tab == _tab) break;
  }
  setText("panel.main.redpocket.count", std::to_string(_pocket.empty() ? 0 : bag.count(_pocket)));
}

ChatTabType ChatMainMediator::tabOfPocket(const std::string& itemId) const {
  const Value& pocket = world().config().row<"Item">(itemId)["RedPocketConfig"];
  // Any target other than "CLUB" counts as the world tab.
  return pocket["targetChannel"].view() == "CLUB" ? ChatTabType::kUnion : ChatTabType::kWorld;
}

void ChatMainMediator::onClickRedPocket() {
  get<Audio>().play("Se_Click_Common_2");
  // No pocket chosen although the bag has some: showPockets() found none whose tab the player may
  // talk in.
  if (_pocket.empty() && !world().get<Bag>().getRedPocketEntryIds().empty()) {
    // The tab of clubs leads to one, where the player can send what he has.
    jumpToChannelByType(ChatTabType::kUnion);
    return showTip(text("PayRedPocket_NoClub"));
  }
  if (_pocket.empty()) return explainRedPockets();
  popup(kSendRedPocketView, {_pocket});
  _operator->hideEmoji();
}

// The numbers in the text come from the world red pocket's own configuration, so they follow the
// table.
void ChatMainMediator::explainRedPockets() {
  const Value& pocket = world().config().row<"Item">("IM_RedPocketWorld")["RedPocketConfig"];
  popup(kAlertView,
        {.title = text("PayRedPocket_NoPocketTitle"),
         .content = text(
             "PayRedPocket_NoPocket",
             Value::map({{"shares", pocket["shares"]}, {"gold", GameStyle::amountText(pocket["gold"].integer())}})),
         .okText = isShown(ChatTabType::kDateBattle) ? text("DateBattle_UI1") : "",
         .sureBtn = true},
        [this](const AlertAnswer& answer) {
          // Asked again, because duels may have been closed while the alert was open.
          if (answer.response == AlertResponse::kOK && isShown(ChatTabType::kDateBattle)) onClickDateBattle();
        });
}

void ChatMainMediator::onRedPocketSent(const RedPocketSent& sent) {
  // Needed even though showTab() does the same: when the pocket's tab is open already, the jump
  // below does nothing and the count would stay old.
  showPockets();
  jumpToChannelByType(tabOfPocket(sent.itemId));
}

void ChatMainMediator::showAlertPop(Alert alert) {
  popup(kAlertView, std::move(alert), [this](const AlertAnswer& answer) {
    // The chat closes only when the link could be opened; otherwise the player stays where he is.
    if (answer.response == AlertResponse::kOK && openLink("view://ClubView&viewType=push")) close();
  });
}

}  // namespace qel
