/*
 * Shows the messages of one chat channel as rows in a scroll view. showChannel() builds the rows
 * anew, takeNew() appends what has come since, and addOlder() puts one earlier message on top when
 * scrolled() finds the view at its upper end. These three go through addLine(), which makes a row
 * by way of makeCell(), fillCell() and fillBody() and enters it in _lines by message id.
 * _readsOlder decides whether new rows pull the view down, and _scrollsItself keeps scrolled()
 * from taking changes made by code for the player's.
 */
#include "qel/gameplay/chat/view/ChatMessageList.h"

#include <algorithm>
#include <cstdlib>

#include "config/ConfigReader.h"
#include "engine/Layout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RichText.h"
#include "engine/widgets/ScrollView.h"
#include "legs/DateText.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/chat/model/RedPocket.h"
#include "qel/gameplay/chat/view/ChatViews.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"

namespace qel {
namespace {

// takeNew() relies on this number too: with fewer rows than this, showChannel() had no reason to
// leave out earlier messages.
constexpr std::size_t kMessagesAtFirst = 10;
// In pixels: the widest text before it wraps, and how far from the newest message the list still counts as there.
constexpr float kWidestLine = 360, kSlack = 3;

/// The fight that a message shares.
ShownReport reportOf(const Message& message) {
  // For "won" it matters whether the field is there, not what it holds; fillBody() names the
  // winner by the same test.
  const Value& params = message.getParams();
  return {message.getId(), params["gameEnv"].text(), readFields<std::vector<std::string>>(params["names"]),
          params["won"].present()};
}

}  // namespace

void addOnTop(Node& content, const std::function<void()>& add) {
  // The old rows are noted before add() runs, then moved behind the new ones in their old order.
  // With rows A and B and a new N, the order goes from A B N to B N A to N A B.
  std::vector<Node*> rest;
  for (const auto& row : content.children()) rest.push_back(row.get());
  add();
  // The rows don't leave the stage, so one that is under a finger still hears the rest of the touch.
  for (Node* row : rest) row->moveTo(content);
}

std::string chatLine(const Actor& screen, const Message& message) {
  const Value& params = message.getParams();
  const auto heroName = [&](std::string_view id) {
    return screen.text(screen.world().config().row<HeroBaseRow>(id).name);
  };
  switch (message.getType()) {
    case MessageType::kSystem:
      return screen.text(params["key"].text(), params["params"]);
    case MessageType::kRedPocket:
      return screen.text("Chat_GivesPocket");
    case MessageType::kDateBattle:
      return message.getContent().empty() ? screen.text("Chat_CallsDuel") : message.getContent();
    case MessageType::kHeroSoul:
      return screen.text("Chat_ShowsSoul");
    case MessageType::kMainTeam:
      return screen.text("Chat_ShowsTeam");
    case MessageType::kReport:
      return screen.text("Chat_ShowsFight");
    case MessageType::kHero:
      return screen.text("Chat_ShowsHero", Value::map({{"hero", heroName(params["heroId"].view())}}));
    default: {
      // Plain player messages end up here. If nothing is left once the emoji are taken out, a
      // fixed phrase stands in, so that a strip is not blank.
      const std::string words = screen.get<ChatSystem>().getChat().getEmojiPackage().wordsOf(message.getContent());
      return words.empty() ? screen.text("Chat_OnlyPictures") : words;
    }
  }
}

std::string speakerOf(const Actor& screen, const Message& message) {
  if (message.getType() == MessageType::kSystem) return {};
  return screen.get<ChatSystem>().getChat().getSender(message.getSenderId())["nickname"].text();
}

ChatMessageList::ChatMessageList(Client& client, Node& view, Data data)
    : BaseWidget(client, view), _data(std::move(data)), _templates(loadLayout("asset/ui/ChatMessageCells.csb")) {
  keep(list().scrolled().connect([this] { scrolled(); }));
  // A lower window would hide the newest lines, which stand at the bottom.
  keep(client.stage().resized().connect([this] {
    // Whoever reads older messages keeps his place. The flag is tested when the size changes, the
    // scroll itself follows through after().
    if (!_readsOlder) after(0, [this] { scrollToNewest(); });
  }));
}

ScrollView& ChatMessageList::list() const { return view().as<ScrollView>(); }

// The range is the offset at which the list stands at its end. With a range of 500, an offset of
// 497 gives 3, which scrolled() still counts as the bottom, and 496 gives 4, which it doesn't.
float ChatMessageList::distanceToBottom() const { return list().range().y - list().offset().y; }

void ChatMessageList::showChannel(std::string_view channelId, std::int64_t message) {
  _channelId = channelId;
  // Set before the rows go, because a scroll signal from the half-built list would make scrolled()
  // change _readsOlder or add older rows.
  _scrollsItself = true;
  list().stop();
  list().content().removeChildren();
  _lines.clear();
  const std::vector<const Message*> messages = _system.getShowMessage(_channelId);
  std::size_t first = messages.size() > kMessagesAtFirst ? messages.size() - kMessagesAtFirst : 0;
  const auto sought = std::ranges::find(messages, message, &Message::getId);
  // Starts early enough to include the sought message. Of 25 messages the last ten begin at index
  // 15; a sought one at index 4 moves the start to 4, and one that isn't found gives 25, which
  // leaves 15.
  first = std::min(first, static_cast<std::size_t>(sought - messages.begin()));
  // The message before goes along even if it gets no row itself, since addLine() needs its time to
  // decide on a time line.
  for (std::size_t i = first; i < messages.size(); ++i) addLine(*messages[i], i ? messages[i - 1] : nullptr, false);
  if (ChatChannel* channel = _system.getChat().getChannel(_channelId)) channel->setNewMessageCnt(0);
  _scrollsItself = false;
  // This also lays out the new rows, without which the bounds measured below would mean nothing.
  // It clears _target, so that one is set last.
  scrollToNewest();
  if (sought == messages.end()) return;
  const Rect line = _lines.at(message)->worldBounds(), shown = list().worldBounds();
  // World heights grow upwards. If the list stands at 800 and the line's top is 350 above the
  // list's top, the new offset is 450. A line in the last screenful would need more than the
  // range, so the clamp leaves the list at its end.
  list().scrollTo({0, std::clamp(list().offset().y - (line.top() - shown.top()), 0.0f, list().range().y)});
  _target = message;
}

std::int64_t ChatMessageList::firstVisible() const {
  // The slack lets a row that showChannel() has put right at the upper edge count as in sight
  // despite rounding. A row that the edge cuts further is passed over for the next one.
  const float top = list().worldBounds().top() + kSlack;
  const auto first =
      std::ranges::find_if(_lines, [top](const auto& line) { return line.second->worldBounds().top() <= top; });
  // At the bottom this gives the message last asked for, if the list has not moved on since. So a
  // line too near the end to reach the upper edge is still found again after a rebuild.
  return _readsOlder && first != _lines.end() ? first->first : _target;
}

void ChatMessageList::scrollToNewest() {
  // The state is reset before the scroll, and the layout comes before it as well, because the
  // range depends on the height of the rows.
  _readsOlder = false;
  _unread = 0;
  _target = 0;
  adjustLayoutAround(view());
  list().scrollTo(list().range());
  if (_data.unread) _data.unread(0);
}

void ChatMessageList::scrolled() {
  if (_scrollsItself) return;
  const bool readsOlder = distanceToBottom() > kSlack;
  // The count is dropped at the moment the player comes back to the bottom; scrolling about among
  // older messages keeps it.
  if (_readsOlder && !readsOlder) _unread = 0, _target = 0;
  _readsOlder = readsOlder;
  if (_data.unread) _data.unread(_readsOlder ? _unread : 0);
  // A list that fits its window also has the offset 0, but its range is 0 too, so it doesn't ask
  // for older messages at each signal.
  if (list().offset().y <= 0.001f && list().range().y > 0) addOlder();
}

void ChatMessageList::addOlder() {
  const std::vector<const Message*> messages = _system.getShowMessage(_channelId);
  const auto shown =
      std::ranges::find_if(messages, [this](const Message* message) { return _lines.contains(message->getId()); });
  // Either the channel's first message is already shown, or none of its messages has a row to put
  // an older one before.
  if (shown == messages.begin() || shown == messages.end()) return;
  _scrollsItself = true;
  // The distance to the end is kept, as the new row changes the offset of what lies below it. With
  // range 500 and offset 0, a row 60 high makes the range 560 and the offset 60. The layout must
  // run in between to bring the range up to date.
  const float below = list().range().y - list().offset().y;
  const auto older = shown - 1;
  addLine(**older, older == messages.begin() ? nullptr : *(older - 1), true);
  adjustLayoutAround(view());
  // The view stays on the same lines.
  list().scrollTo({0, list().range().y - below});
  _scrollsItself = false;
}

void ChatMessageList::takeNew() {
  ChatChannel* channel = _system.getChat().getChannel(_channelId);
  if (!channel) return;
  // New messages are found by their ids, because a strip on the screen below may have reset the channel's count.
  channel->setNewMessageCnt(0);
  // New messages may belong before known ones, because the sources of a filter channel don't arrive in order.
  const std::int64_t first = _lines.size() < kMessagesAtFirst ? 0 : _lines.begin()->first;
  // An id below the lowest row is not new but an older message left to addOlder(). With rows for
  // 20 to 29, a message 15 is skipped, while 30 is taken. With fewer than kMessagesAtFirst rows
  // the bound is 0, so early messages that arrive late get in too.
  const auto isNew = [&](const Message* message) {
    return message->getId() > first && !_lines.contains(message->getId());
  };
  const std::vector<const Message*>& messages = channel->getMessages();
  // Without anything new, the rows, the offset and the count stay untouched.
  if (std::ranges::none_of(messages, isNew)) return;
  bool own = false;
  _scrollsItself = true;
  const Vec2 before = list().offset();
  for (std::size_t i = 0; i < messages.size(); ++i) {
    if (!isNew(messages[i])) continue;
    addLine(*messages[i], i ? messages[i - 1] : nullptr, false);
    // The player's own message brings the list to the bottom even from among older ones, which
    // also clears the count made here.
    own = own || _system.isMySend(*messages[i]);
    if (_readsOlder) ++_unread;
  }
  // Not done while older messages are read, because rows taken from the top would shift the lines
  // in view.
  if (!_readsOlder) forgetOld(messages);
  adjustLayoutAround(view());
  _scrollsItself = false;
  if (!_readsOlder || own) return scrollToNewest();
  // Offsets count from the top and the new rows were added at the end, so the old offset shows the
  // same lines.
  list().scrollTo(before);
  if (_data.unread) _data.unread(_unread);
}

void ChatMessageList::forgetOld(const std::vector<const Message*>& messages) {
  // More rows than messages means that some row's message is gone. Otherwise nothing is removed.
  if (_lines.size() <= messages.size()) return;
  const auto first =
      std::ranges::find_if(messages, [this](const Message* message) { return _lines.contains(message->getId()); });
  if (first == messages.end()) return;
  // What stands before the first row still held goes, including the time line above that row. The
  // entries in _lines must go with the nodes, since the map holds plain pointers that the content
  // owns.
  Node* oldest = _lines.at((*first)->getId());
  while (list().content().children().front().get() != oldest) list().content().children().front()->remove();
  std::erase_if(_lines, [id = (*first)->getId()](const auto& line) { return line.first < id; });
}

void ChatMessageList::addLine(const Message& message, const Message* before, bool atTop) {
  // The constant is in seconds, message times in milliseconds. With 300 the space is 300000: a
  // message six minutes after the one before gets a time line, one after four minutes doesn't. The
  // first message of a channel gets one unless it is dated too far ahead.
  const std::int64_t space = world().config().constant("Chat_Time_Space").integer() * 1000;
  // After a correction of the server's clock, messages may be dated in the future, or before earlier ones.
  const bool timed = message.getTime() <= world().serverMillis() + space &&
                     (!before || std::abs(message.getTime() - before->getTime()) > space);
  Node& content = list().content();
  // The time goes in before its message, and addOnTop() keeps that order.
  const auto add = [&] {
    if (timed) content.add(makeTime(message));
    _lines[message.getId()] = &content.add(makeCell(message));
  };
  atTop ? addOnTop(content, add) : add();
}

std::unique_ptr<Node> ChatMessageList::makeTime(const Message& message) const {
  std::unique_ptr<Node> row = _templates->child("time").clone();
  row->child<Label>("text").setText(TimeUtil::localDate(dates::kMoment, message.getTime() / 1000));
  return row;
}

std::unique_ptr<Node> ChatMessageList::makeCell(const Message& message) {
  const bool mine = _system.isMySend(message), news = message.getType() == MessageType::kSystem;
  // A system message takes its own template whoever its sender is, so that test comes first.
  std::unique_ptr<Node> cell = _templates->child(news ? "system" : mine ? "right" : "left").clone();
  fillCell(*cell, message);
  return cell;
}

void ChatMessageList::redraw(std::int64_t id) {
  const auto line = _lines.find(id);
  const Message* message = _system.getChat().getMessageById(id);
  // The row is filled again in place, so its pointer in _lines and its time line stay. A message
  // without a row is ignored.
  if (line != _lines.end() && message) fillCell(*line->second, *message);
}

void ChatMessageList::fillCell(Node& cell, const Message& message) {
  if (message.getType() == MessageType::kSystem) {
    // Copied into a string, because the tap handler below needs it after this call.
    const std::string link = message.getParams()["params"]["link"].text();
    cell.child<Label>("text").setText(chatLine(*this, message));
    cell.child("go").setVisible(!link.empty());
    if (!link.empty())
      onTap(cell, [this, link] {
        // The chat closes only if openLink() reports success.
        if (openLink(link)) dispatch(EVT_CHAT_VIEW_CLOSE);
      });
    return;
  }
  const bool mine = _system.isMySend(message);
  if (!mine) {
    const Value& sender = _system.getChat().getSender(message.getSenderId());
    cell.child<Label>("name").setText(sender["nickname"].text());
    cell.child("paper").setVisible(sender["paper"].present());
    Node& head = cell.child("head");
    // redraw() fills the same cell again, so the old icon has to go first, as do the children of
    // the body further down.
    head.removeChildren();
    Node& icon =
        head.add(get<IconFactory>().createPlayerIcon(sender["headImg"].text(), 52, sender["headFrame"].text()));
    icon.setPosition(head.size().width / 2, head.size().height / 2);
    // The handler keeps the id, not the message, which the channel may have dropped by the time of
    // the tap; it is looked up again then.
    onTap(head, [this, id = message.getId()] {
      if (const Message* said = _system.getChat().getMessageById(id)) showPlayer(*said);
    });
  }
  Node& body = cell.child("body");
  body.removeChildren();
  fillBody(body, message, mine);
}

void ChatMessageList::showPlayer(const Message& message) {
  dispatch(EVT_SHOW_PLAYER_INFO,
           {.rid = message.getSenderId(),
            .showType = {},
            .extraData = Value::map({{"content", message.getContent()}, {"time", message.getTime()}})});
}

void ChatMessageList::fillBody(Node& body, const Message& message, bool mine) {
  const std::int64_t id = message.getId();
  switch (message.getType()) {
    case MessageType::kPlayer: {
      Node& bubble = body.add(_templates->child(mine ? "mine" : "said").clone());
      auto& line = bubble.child<RichText>("text");
      line.setText(_system.getChat().getEmojiPackage().toMarkup(message.getContent()));
      if (line.size().width > kWidestLine) line.setWrapWidth(kWidestLine);
      return;
    }
    case MessageType::kRedPocket: {
      const RedPocket pocket(message);
      Node& card = body.add(_templates->child("pocket").clone());
      const bool had = !pocket.getSelfReward(world().get<Player>().getRid()).isNull();
      card.child<Label>("title").setText(text("PayRedPocket_Wishes1"));
      // A share already taken outranks the number left: whoever had one reads that, even if the
      // pocket is empty by now.
      card.child<Label>("state").setText(had                             ? text("Chat_PocketHad")
                                         : pocket.getLeftOpenTimes() > 0 ? text("Chat_PocketOpen")
                                                                         : text("Chat_PocketEmpty"));
      card.setGray(had || pocket.getLeftOpenTimes() == 0);
      // A gray card can be tapped as well.
      return onTap(card, [this, id] { popup(kOpenRedPocketView, {id}); });
    }
    case MessageType::kDateBattle: {
      Node& card = body.add(_templates->child("date").clone());
      const Value& params = message.getParams();
      const int status = message.getBattleStatus();
      card.child<Label>("cry").setText(chatLine(*this, message));
      const Value& names = params["names"];
      // Names are stored in a fixed order: the first is the winner's if "won" is there, else the
      // second.
      card.child<Label>("state").setText(
          status == DateBattleStatus::kFought
              ? text("DateBattle_Won", Value::map({{"name", names.at(params["won"].present() ? 0 : 1)}}))
              : text(status == DateBattleStatus::kWaits    ? "DateBattle_Waits"
                     : status == DateBattleStatus::kFights ? "DateBattle_Fights"
                                                           : "DateBattle_Over"));
      // A duel can be taken up while it waits, by anyone but its caller, and watched once it is
      // fought, so the two buttons don't show together.
      card.child("btn_take").setVisible(status == DateBattleStatus::kWaits && !mine && !_data.closeBattle);
      card.child("btn_watch").setVisible(status == DateBattleStatus::kFought && !_data.closeBattle);
      onTap(card.child("btn_take"), [this, id] { _system.requestTakeDate(id); });
      // The report is copied now, so the tap doesn't need the message. A later change comes in
      // through redraw(), which builds the card anew.
      return onTap(card.child("btn_watch"),
                   [this, report = reportOf(message)] { popup(kDateBattleReportResultView, report); });
    }
    default:
      return fillShared(body, message);
  }
}

void ChatMessageList::fillShared(Node& body, const Message& message) {
  const std::int64_t id = message.getId();
  const Value& params = message.getParams();
  Node& card = body.add(_templates->child("shown").clone());
  Node& things = card.child("things");
  card.child<Label>("title").setText(chatLine(*this, message));
  // The id comes separately because a shared hero has it as "heroId" beside its other fields,
  // while the heroes of a team have it as "id".
  const auto heroIcon = [this](const Value& id, const Value& hero) {
    const int quality = hero["quality"].asInt();
    return HeroIcon{id.text(), get<HeroSystem>().getHeroName(id.text(), quality).colorIndex, hero["level"].asInt(),
                    hero["star"].asInt()};
  };
  switch (message.getType()) {
    case MessageType::kHero:
      things.add(get<IconFactory>().createHeroIcon(heroIcon(params["heroId"], params), {.tips = false, .size = 56}));
      return onTap(card, [this, id] { showSharedHero(*this, id); });
    case MessageType::kMainTeam:
      // The card takes six heroes at most; further ones are left out.
      for (const Value& hero : params["team"].items())
        if (things.children().size() < 6)
          things.add(get<IconFactory>().createHeroIcon(heroIcon(hero["id"], hero), {.tips = false, .size = 48}));
      return onTap(card, [this, id] {
        if (const Message* shown = _system.getChat().getMessageById(id)) showPlayer(*shown);
      });
    case MessageType::kHeroSoul:
      things.add(get<IconFactory>().createRewardIcon(
          {.type = RewardType::kBattleSoul, .code = params["id"].text(), .amount = params["level"].integer(1)},
          {.showAmount = false, .size = 52}));
      things.make<Label>(text("Hero_LevelNum", Value::map({{"level", params["level"]}})), TextStyle{});
      return;
    case MessageType::kReport:
      things.make<Label>(params["names"].at(0).text() + " – " + params["names"].at(1).text(), TextStyle{});
      return onTap(card, [this, report = reportOf(message)] { popup(kDateBattleReportResultView, report); });
    // Other types keep a card with a title alone, and no tap.
    default:
      return;
  }
}

}  // namespace qel
