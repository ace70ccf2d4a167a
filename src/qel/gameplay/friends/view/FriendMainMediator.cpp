/*
 * Runs the friends screen, whose tabs show lists that `_friends` holds. Opening a tab draws what
 * is already loaded and then requests it anew, and the answer draws it again. Taps bring only a
 * row number, which is looked up in the current list at that moment. The chosen friend is kept as
 * an id instead, since numbers shift when the order of the list changes. Friends appear as dolls
 * with a panel for the chosen one, the other tabs as rows with up to two buttons.
 */
#include "qel/gameplay/friends/view/FriendMainMediator.h"

#include <algorithm>
#include <utility>

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"
#include "engine/widgets/EditBox.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/base/ResetSystem.h"
#include "qel/base/StatisticSystem.h"
#include "qel/base/widgets/InputTips.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"
#include "qel/gameplay/common/TimeAgo.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/setting/model/PlayerLooks.h"

namespace qel {
namespace {

struct TabWords {
  const char* name;
  const char* icon;
  // The text of an empty list.
  const char* empty;
  // What is reported to StatisticSystem when the tab opens; "" for nothing.
  const char* clickPoint;
  // The texts of the buttons in a row. The tab of friends has dolls instead of rows.
  const char* first;
  // An empty caption hides its button.
  const char* second;
};
// Looked up with the tab number minus one, so the order must follow the tab numbers: tab 4 takes
// the fourth entry, with `Friend_Yes` and `Friend_No`.
constexpr TabWords kTabs[] = {
    {"Friend_UI47", "friends", "Empty_Friends", "friend_friend_click", "", ""},
    {"Friend_UI48", "letter", "Empty_Talks", "friend_message_click", "Friend_Duel", "Friend_Write"},
    {"Friend_UI49", "find_glasses", "Empty_FriendSearch", "friend_apply_click", "Friend_Ask", ""},
    {"Friend_UI50", "fourHands", "Empty_FriendRequests", "friend_audit_click", "Friend_Yes", "Friend_No"},
    {"Friend_UI51", "hush", "Empty_Blocked", "", "Friend_Forgive", ""}};

// How many blocked players are loaded at a time.
constexpr int kPage = 20;

/// When a player was last online, such as "Here now" or "3 h ago".
std::string lastSeenText(const Actor& screen, const Friend& one) {
  // Being online wins over a stored time, and 0 must be caught before timeAgo(), because it stands
  // for an unknown time and not for a very old one.
  if (one.online) return screen.text("Friend_Here");
  if (one.lastOfflineTime == 0) return screen.text("Friend_Away");
  return timeAgo(screen.world(), one.lastOfflineTime);
}

}  // namespace

void FriendMainMediator::enterWithData(const ShowFriends& data) {
  // Both are stored before anything is connected: makeTabs() reads the first tab from `_data`, and
  // refresh() needs the wish of the caller to choose a doll.
  _data = data;
  _chosen = data.chosen;
  // Players also come here from other screens, which counts as a visit through the home entrance.
  get<HomeEntrances>().noteVisit("Friend_Entrance");
  connectList();
  connectDolls();
  makeTabs();
  connectNews();
  // Callers who want to write to a player get the conversation at once.
  constexpr int kConversation = 2;
  // The row is looked up in the list of the current tab, so this has to come after makeTabs(). A
  // row outside the list gives null, and the screen just opens without a conversation.
  const Friend* one = data.tabType == kRecent ? playerInRow(data.selectFriendIndex) : nullptr;
  if (one && data.subTabType == kConversation) openConversation(*one);
}

void FriendMainMediator::connectList() {
  auto& rows = view().child<TableView>("main.list");
  rows.onTap("btn_first", [this](int row) { onFirstButton(row); });
  rows.onTap("btn_second", [this](int row) { onSecondButton(row); });
  rows.onTap("", [this](int row) {
    if (const Friend* one = playerInRow(row)) showCard(*one);
  });
  auto& name = view().child<EditBox>("main.search.name");
  tellInputLimits(*this, name);
  name.onEnterKey([this] { search(); });
  onTap("main.search.btn_search", &FriendMainMediator::search);
  onTap("main.empty.btn_go", &FriendMainMediator::leaveEmptyTab);
}

void FriendMainMediator::connectDolls() {
  view().child<TableView>("main.dolls").onTap("", [this](int row) {
    const Friend* one = playerInRow(row);
    // With three friends there are four dolls, and a tap on the fourth finds no player and leads
    // to the search.
    if (!one) return _tabs->selectTabByTag(kFind);
    _chosen = one->rid;
    refresh();
  });
  // Makes a tap handler for the panel of the chosen friend. `_chosen` is read at the tap and not
  // here, so the buttons follow later choices, and nothing happens if he has left the list. The
  // action gets a copy, because it may change the list that the loop is walking through.
  const auto withChosen = [this](void (FriendMainMediator::*action)(const Friend&)) {
    return [this, action] {
      for (const Friend& one : _friends.list(kGame))
        if (one.rid == _chosen) return (this->*action)(Friend(one));
    };
  };
  onTap("main.chosen.btn_duel", withChosen(&FriendMainMediator::duel));
  onTap("main.chosen.btn_gift", withChosen(&FriendMainMediator::takeOrGiveGift));
  onTap("main.chosen.btn_write", withChosen(&FriendMainMediator::openConversation));
  onTap("main.chosen.btn_card", withChosen(&FriendMainMediator::showCard));
  onTap("main.chosen.more.btn_name", withChosen(&FriendMainMediator::rename));
  onTap("main.chosen.more.btn_part", withChosen(&FriendMainMediator::unfriend));
  onTap("main.btn_gifts", &FriendMainMediator::takeAndGiveAllGifts);
}

void FriendMainMediator::makeTabs() {
  std::vector<TabItem> tabs;
  for (int tab = kGame; tab <= kBlackList; ++tab) {
    const TabWords& words = kTabs[tab - 1];
    // `tab` is captured by value, as the loop variable is gone when the red point is asked for.
    tabs.push_back({.tabText = text(words.name), .picture = words.icon, .lock = {}, .redPointFunc = [this, tab] {
                      if (tab == kRecent) return _friends.hasUnread();
                      return tab == kApply && (_friends.getHasNewApplyFriends() || _friends.getFriendApplyCount() > 0);
                    }});
  }
  // Other screens supply `tabType`, so it is forced into the table: 0 opens the first tab and 9
  // the fifth. This keeps each later `tab - 1` in range.
  _tabs =
      &bindWidget<TabBtnWidget>("tabs", {.btnDatas = std::move(tabs),
                                         .onClickTab = [this](int tab) { showTab(tab); },
                                         .selected = std::clamp(_data.tabType, 1, static_cast<int>(std::size(kTabs)))});
}

void FriendMainMediator::connectNews() {
  mapEvent(EVT_REDPOINT_REFRESH, &FriendMainMediator::refresh);
  mapEvent(EVT_FRIENDAPPLY_REFRESH, [this](const None&) {
    // On this tab the player sees a new request at once, so it needs no red point.
    if (_tab == kApply) _friends.setHasNewApplyFriends(false);
    // The results of a search and the blocked players stay as they are.
    if (_tab == kGame || _tab == kRecent || _tab == kApply) requestTab();
  });
  mapEvent(EVT_FRIEND_ADD_SUCC, &FriendMainMediator::requestTab);
  mapEvent(EVT_RESET_DONE, [this](const auto&) {
    // With a new day all friends can get a gift again.
    if (_tab == kGame) requestTab();
  });
  // Friends go online and offline.
  askEvery(30, [this] {
    // The callback is refresh() and not showAnswer(), so this request doesn't count as the answer
    // that the tab is waiting for.
    if (_tab == kGame || _tab == kRecent)
      _friends.requestFriends(bind([this] { refresh(); }), Service::Waiting::Hidden);
  });
}

// `_tab` changes first, because refresh() and requestTab() below work on whatever tab it names.
void FriendMainMediator::showTab(int tab) {
  _tab = tab;
  if (*kTabs[tab - 1].clickPoint) get<StatisticSystem>().send(kTabs[tab - 1].clickPoint, "clickpoint");
  if (tab == kApply) _friends.setHasNewApplyFriends(false);
  setText("main.title", text(kTabs[tab - 1].name));
  child("main.search").setVisible(tab == kFind);
  // Until the answer comes, an empty list may only mean that nothing is loaded, so refresh() keeps
  // the picture of the empty list hidden.
  _answered = false;
  refresh();
  client().stage().protect(child("main.chosen"));
  requestTab();
  // Comes after the flag for new requests is cleared above, so that the red points are asked with
  // the new state. This screen listens too and draws once more.
  dispatch(EVT_REDPOINT_REFRESH);
}

// Also runs again for news while a tab is open. The blocked players start over with the first
// block, and the search repeats with the words still in its field.
void FriendMainMediator::requestTab() {
  const auto done = bind([this] { showAnswer(); });
  if (_tab == kFind)
    search();
  else if (_tab == kBlackList)
    _friends.requestFriendBlackList(1, kPage, done);
  else
    _friends.requestFriends(bind([this] {
      // Drawn before the second request goes out. What that one finds lets showEmpty() tell
      // whether there is any real player to write to, hence the second refresh().
      showAnswer();
      // Without a friend who reads messages, looks for players who do.
      if (_tab == kRecent && !firstRealFriend()) _friends.requestFind("", bind([this] { refresh(); }));
    }));
}

void FriendMainMediator::search() {
  auto& field = view().child<EditBox>("main.search.name");
  field.markDone();
  _friends.requestFind(field.text(), bind([this] { showAnswer(); }));
}

void FriendMainMediator::showAnswer() {
  _answered = true;
  refresh();
}

// Rows count from 1, so row 1 is `list[0]`, and with three players rows 0 and 4 give null. The
// pointer leads into the list itself and is good only until that list changes, so whoever needs
// the player longer must copy him.
const Friend* FriendMainMediator::playerInRow(int row) const {
  const auto& list = _friends.list(_tab);
  return row >= 1 && row <= static_cast<int>(list.size()) ? &list[static_cast<std::size_t>(row - 1)] : nullptr;
}

void FriendMainMediator::refresh() {
  const auto& list = _friends.list(_tab);
  const auto here = std::ranges::count_if(list, [](const Friend& one) { return one.online; });
  // The number is friends online on the tab of friends and the asked count on the tab of requests.
  // Elsewhere it is 0, which hides it.
  const auto count = _tab == kGame ? here : _tab == kApply ? _friends.getAskedCount() : 0;
  child("main.here").setVisible(count > 0);
  setText("main.here.number", text(_tab == kGame ? "Friend_HereNow" : "Friend_HeldOut", Value::map({{"num", count}})));
  child("main.btn_gifts").setVisible(_tab == kGame && !list.empty());
  // Beside few rows there is still room for the picture of the empty list.
  constexpr std::size_t kFew = 2;
  // On the tabs with rows, two rows still leave the picture visible and three hide it. The dolls
  // need the room, so there a single friend is enough to hide it. The words below appear only with
  // no rows at all.
  child("main.empty").setVisible(_answered && list.size() <= kFew && (list.empty() || _tab != kGame));
  child("main.empty.words").setVisible(list.empty());
  // Hidden by default; showEmpty() turns it on for the tabs where it leads somewhere.
  child("main.empty.btn_go").setVisible(false);
  const bool hasFriends = _tab == kGame && !list.empty();
  child("main.dolls").setVisible(hasFriends);
  child("main.chosen").setVisible(hasFriends);
  child("main.list").setVisible(!hasFriends);
  if (hasFriends) {
    // The chosen id can be missing, for example after that friend was removed. Then the row that
    // the caller asked for is taken, or else the first friend. `front()` is valid because the list
    // isn't empty here.
    if (std::ranges::none_of(list, [this](const Friend& one) { return one.rid == _chosen; }))
      _chosen = (playerInRow(_data.selectFriendIndex) ? *playerInRow(_data.selectFriendIndex) : list.front()).rid;
    view()
        .child<TableView>("main.dolls")
        // One doll more than friends: it leads to the search.
        .show(
            list.size() + 1, [this](Node& doll, int row) { fillDoll(doll, row); }, true);
    // The rows are hidden while there are dolls, so they needn't be filled.
    return showChosen();
  }
  if (list.empty()) showEmpty();
  view()
      .child<TableView>("main.list")
      .show(
          list.size(),
          [this](Node& row, int number) {
            if (const Friend* one = playerInRow(number)) fillRow(row, *one);
            // Counted anew for each row, since a block may have arrived meanwhile. With 20 players
            // loaded, drawing row 20 requests the block that starts at 21.
            const int loaded = static_cast<int>(_friends.list(_tab).size());
            // The last loaded row is visible, so more are needed.
            if (_tab == kBlackList && number == loaded && _friends.hasMoreBlocked())
              _friends.requestFriendBlackList(loaded + 1, kPage, bind([this] { refresh(); }));
          },
          true);
}

void FriendMainMediator::leaveEmptyTab() {
  const Friend* writesBack = _tab == kRecent ? firstRealFriend() : nullptr;
  // Set before the tab changes, so that the tab of friends opens with him chosen.
  if (writesBack) _chosen = writesBack->rid;
  _tabs->selectTabByTag(writesBack ? kGame : kFind);
}

// Looks through the friends whatever tab is open. The pointer leads into their list, so it mustn't
// be kept.
const Friend* FriendMainMediator::firstRealFriend() const {
  const auto& friends = _friends.list(kGame);
  const auto found = std::ranges::find_if(friends, [](const Friend& one) { return !one.isNeighbour; });
  return found == friends.end() ? nullptr : &*found;
}

// On the tab of conversations there are three cases. With a real friend, the tab's own text
// appears and the button leads to him. Without one, the button leads to the search. If the search
// has found only neighbours, the button is left out, because nobody there could read a message.
void FriendMainMediator::showEmpty() {
  const bool noRealFriend = _tab == kRecent && !firstRealFriend();
  const auto& others = _friends.list(kFind);
  // The check for an empty list is needed because `all_of` is true for no elements, and a search
  // that hasn't been answered would look like one with only neighbours.
  const bool noRealPlayer = noRealFriend && !others.empty() && std::ranges::all_of(others, &Friend::isNeighbour);
  setText("main.empty.words", text(noRealPlayer   ? "Empty_TalksAlone"
                                   : noRealFriend ? "Empty_TalksPaper"
                                                  : kTabs[_tab - 1].empty));
  child("main.empty.btn_go").setVisible(_tab == kGame || (_tab == kRecent && !noRealPlayer) || _tab == kApply);
  setText("main.empty.btn_go", text(_tab == kRecent && !noRealFriend ? "Friend_Choose" : "Friend_Find"));
}

void FriendMainMediator::fillDoll(Node& doll, int row) {
  const Friend* known = playerInRow(row);
  view().child<TableView>("main.dolls").identify(doll, known ? known->rid : "");
  // Parts are switched both on and off, so a doll filled earlier for another row keeps nothing of
  // it.
  for (const char* part : {"here", "chosen", "paper", "gift", "head"}) doll.child(part).setVisible(known != nullptr);
  doll.child("next").setVisible(!known);
  if (!known) {
    doll.child("away").setVisible(true);
    return doll.child<Label>("who").setText(text("Friend_UI49"));
  }
  const Friend& one = *known;
  const bool chosen = one.rid == _chosen;
  // For a friend just one of `here`, `away` and `chosen` is visible: being chosen hides the other
  // two.
  doll.child("here").setVisible(!chosen && one.online);
  doll.child("away").setVisible(!chosen && !one.online);
  doll.child("chosen").setVisible(chosen);
  doll.child("paper").setVisible(one.isNeighbour);
  doll.child("gift").setVisible(one.canReceive);
  doll.child<Label>("who").setText(one.shownName());
  auto& head = doll.child<Sprite>("head");
  head.setPicture(Pictures::get("head_Model_" + PlayerLooks(world()).getHeroOfHead(one.headId)));
  // Friends who are offline are darker.
  head.setColor(one.online || chosen ? Color::hex(0xFFFFFF) : Color::hex(0x8C86C4));
}

void FriendMainMediator::showChosen() {
  const auto& list = _friends.list(kGame);
  const auto one = std::ranges::find_if(list, [this](const Friend& any) { return any.rid == _chosen; });
  if (one == list.end()) return;
  setText("main.chosen.name", one->shownName());
  // His own name goes in front only if a remark has taken its place above, as in "QuietKettle,
  // Here now".
  setText("main.chosen.state", (one->remark.empty() ? "" : one->nickName + ", ") + lastSeenText(*this, *one));
  setText("main.chosen.words", one->slogan);
  setText("main.chosen.combat.number", GameStyle::amountText(static_cast<std::int64_t>(one->topHeroesCombat)));
  setText("main.chosen.combat.close", text("Friend_Close", Value::map({{"num", one->familiarity}})));
  const PlayerHeadWidget::Data head{
      .id = one->headId, .frameId = one->headFrameId, .level = one->level, .vipLevel = one->vipLevel};
  // The widget is made once and then only refreshed; adding one at each drawing would pile them up
  // in the same place.
  if (_head) {
    _head->refresh(head);
  } else {
    Node& place = child("main.chosen.head");
    _head = &addWidget<PlayerHeadWidget>(place, head);
    _head->view().setPosition(place.size().width / 2, place.size().height / 2);
  }
  // The button is grey instead of hidden, because those below would move up under the finger.
  child("main.chosen.btn_gift").setGray(!one->canReceive && !one->canSend);
  // The order matches takeOrGiveGift(), so the caption names what the tap will do: with both flags
  // set it offers to take.
  setText("main.chosen.btn_gift", text(one->canReceive ? "Friend_Take"
                                       : one->canSend  ? "Friend_Gift"
                                                       : "Friend_GiftDone"));
  child("main.chosen.btn_write").setGray(one->isNeighbour);
}

void FriendMainMediator::duel(const Friend& one) {
  // By the role id, because the list has another order when somebody comes or goes during the duel.
  _friends.requestFriendPk(one.rid, Route::to(kFriendView, {.tabType = _tab, .chosen = one.rid}));
}

// A waiting gift comes first. The last argument of requestGifts() is true for giving and false for
// taking, so a friend with both flags needs two taps, the second after `canReceive` has been
// cleared.
void FriendMainMediator::takeOrGiveGift(const Friend& one) {
  if (!one.canReceive && !one.canSend) return showTip(text("Friend_NoGifts"));
  _friends.requestGifts({one.rid}, !one.canReceive);
}

void FriendMainMediator::showCard(const Friend& one) {
  dispatch(EVT_SHOW_PLAYER_INFO, {.rid = one.rid, .showType = {}, .extraData = {}});
}

void FriendMainMediator::rename(const Friend& one) { popup(kFriendRemarkView, one); }

// The answer arrives after this call has ended, so the handler keeps a copy of the id and not the
// reference.
void FriendMainMediator::unfriend(const Friend& one) {
  popup(kAlertView,
        {.title = text("Friend_Part"),
         .content = text("Friend_PartSure", Value::map({{"name", one.shownName()}})),
         .okText = text("Friend_Part"),
         .sureBtn = true,
         .cancelBtn = true},
        [this, rid = one.rid](const AlertAnswer& answer) {
          if (answer.response == AlertResponse::kOK) _friends.requestRemoveFriend(rid);
        });
}

// All that the conversation needs is read into `talk` before the recent list changes, because
// `one` may no longer be valid after that.
void FriendMainMediator::openConversation(const Friend& one) {
  // Checked here as well as on the buttons, since enterWithData() also comes this way.
  if (one.isNeighbour) return showTip(text("Friend_PaperReads"));
  // The suggested words are for the first conversation only.
  const Value talk =
      Value::map({{"rid", one.rid}, {"nickname", one.shownName()}, {"hint", std::exchange(_data.placeholderText, {})}});
  // A copy, because `one` may stand in the list that changes here.
  _friends.addRecentFriend(Friend(one));
  refresh();
  openLink("view://chatTalkView&viewType=popup", talk);
}

void FriendMainMediator::fillRow(Node& row, const Friend& one) {
  view().child<TableView>("main.list").identify(row, one.rid);
  // A label without words is hidden.
  const auto say = [&](const char* path, const std::string& words) {
    row.child<Label>(path).setText(words);
    row.child(path).setVisible(!words.empty());
  };
  say("name", one.shownName());
  say("level", text("Friend_Level", Value::map({{"level", one.level}})));
  // The line holds what helps to decide on this tab: the message of a request, the reason for a
  // suggestion, otherwise the slogan.
  say("words", _tab == kApply ? one.message : _tab == kFind ? one.recommendDesc : one.slogan);
  // Unread messages take the place of the time last seen, and blocked players show neither.
  say("state", _tab == kBlackList       ? ""
               : one.unReadMsgCount > 0 ? text("Friend_Unread", Value::map({{"num", one.unReadMsgCount}}))
                                        : lastSeenText(*this, one));
  row.child("paper").setVisible(one.isNeighbour);
  Node& head = row.child("head");
  // A row can be filled many times, and without this each drawing would add another icon on top.
  head.removeChildren();
  Node& icon = head.add(get<IconFactory>().createPlayerIcon(one.headId, 56, one.headFrameId));
  icon.setPosition(head.size().width / 2, head.size().height / 2);

  const TabWords& words = kTabs[_tab - 1];
  std::string second = *words.second ? text(words.second) : "";
  // Neighbours, whom the server plays, can't read messages.
  if (_tab == kRecent && one.isNeighbour) second.clear();
  const auto button = [&](const char* name, const std::string& caption) {
    row.child(name).setVisible(!caption.empty());
    row.child<Label>(std::string(name) + ".name").setText(caption);
  };
  // Someone found with the type `Friend` gets no button to ask him.
  button("btn_first", _tab == kFind && one.recommendType == "Friend" ? "" : text(words.first));
  button("btn_second", second);
}

void FriendMainMediator::onFirstButton(int row) {
  const Friend* found = playerInRow(row);
  if (!found) return;
  // A copy, because the list may change before the answer comes.
  const Friend one = *found;
  switch (_tab) {
    case kFind:
      return popup(kFriendAddPopView, one);
    case kApply:
      return _friends.requestAnswer(one.rid, true);
    case kBlackList:
      // The list is requested again from its first block once the answer is there.
      return _friends.requestRemoveFromBlacklist(one.rid, one.nickName, bind([this] { requestTab(); }));
    default:
      // In practice this is the tab of conversations, because friends are shown as dolls, whose
      // duel button has its own handler.
      duel(one);
  }
}

void FriendMainMediator::onSecondButton(int row) {
  const Friend* one = playerInRow(row);
  if (!one) return;
  if (_tab == kApply) return _friends.requestAnswer(one->rid, false);
  // Only the tab of conversations gets here, as the other tabs with rows have no second caption.
  openConversation(*one);
}

// Both lists of ids are complete before the first request, so a change of the flags by that
// request can't disturb the loop. A friend can be in both: if one has a gift waiting and another
// has that and can also get one, two ids are taken from and one is given to.
void FriendMainMediator::takeAndGiveAllGifts() {
  std::vector<std::string> giving, waiting;
  for (const Friend& one : _friends.list(kGame)) {
    if (one.canReceive) waiting.push_back(one.rid);
    if (one.canSend) giving.push_back(one.rid);
  }
  if (waiting.empty() && giving.empty()) return showTip(text("Friend_NoGifts"));
  if (!waiting.empty()) _friends.requestGifts(waiting, false);
  if (!giving.empty()) _friends.requestGifts(giving, true);
}

}  // namespace qel
