/*
 * Shows the letters as a rack of cells with the open letter beside it, and passes the player's
 * taps to MailboxSystem as requests. The letters stay in the model; the view keeps only their ids
 * in rack order and the id of the open one, and looks the letters up again when it needs them.
 * Events and loaded lists lead to refresh(), which rebuilds the order, the rack and the letter.
 * Two timers update the remaining time and look for expired letters.
 */
#include "qel/gameplay/mailbox/view/MailboxMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/mailbox/model/MailText.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

constexpr std::size_t kColumns = 3, kLeastCells = 12;

// `rewards` is either the id of a reward row or the list itself; both end up as one merged list.
Rewards rewardsOf(World& world, const Mail& mail) {
  const auto& system = world.get<RewardSystem>();
  const Rewards all = RewardSystem::mergeRewards(
      {mail.rewards.isText() ? system.getContent(mail.rewards.view()) : readFields<Rewards>(mail.rewards)});
  // A letter whose rewards were taken shows the full list. Filtering it too could drop a hero that
  // the player owns only because of this letter.
  return mail.isReceived ? all : system.withoutOwnedHeroes(all);
}

}  // namespace

void MailboxMediator::enterWithData() {
  showTopInfo(*this, text("Mail_UI1"));
  onTap("rack.btn_all", &MailboxMediator::takeAll);
  // `_open` is read at the time of the tap, so the request is for the letter then shown.
  onTap("letter.btn_get", [this] { _mails.requestGetMailRewards(_open); });
  view().child<TableView>("rack.list").onTap("", [this](int row) {
    get<Audio>().play("Se_unfold");
    // Table rows count from 1 and `_order` from 0.
    open(static_cast<std::size_t>(row - 1));
  });
  mapEvent(EVT_MAILBOX_READ_SUCC, &MailboxMediator::refresh);
  mapEvent(EVT_MAILBOX_GETREWARD_SUCC, &MailboxMediator::onRewards);
  const auto fetch = [this] { _mails.requestAllMails(bind([this] { refresh(); })); };
  mapEvent(EVT_MAILBOX_NEW_MAIL, [fetch](const None&) { fetch(); });
  every(30, [this] { showRemaining(); });
  askEvery(30, [this, fetch] {
    const std::int64_t now = world().get<TimeUtil>().now();
    const auto& mails = _mails.getMailboxModel().getMailList();
    // The server has deleted letters that have expired, so the list must be loaded again.
    if (std::ranges::any_of(mails, [now](const auto& known) { return known.second.hasExpired(now); })) fetch();
  });
  // Shows the letters already in the model at once, before the answer to requestAllMails()
  // arrives.
  refresh();
  _mails.requestEnterMail();
  _mails.requestAllMails(bind([this] {
    refresh();
    // Opens the newest letter at the start.
    if (_open == 0) open(0);
  }));
}

void MailboxMediator::refresh() {
  const MailboxModel& model = _mails.getMailboxModel();
  _order.clear();
  for (const Mail* mail : model.sorted()) _order.push_back(mail->id);
  // The open letter may be gone after a reload; showLetter() then shows the "empty" node.
  if (!model.getMail(_open)) _open = 0;
  // The rack has only full rows, and at least one free cell for the cat.
  const std::size_t cells = std::max(kLeastCells, (_order.size() / kColumns + 1) * kColumns);
  // 11 letters give (11 / 3 + 1) * 3 = 12 cells, and 12 letters give 15. With no letters the
  // minimum of 12 applies.
  view()
      .child<TableView>("rack.list")
      .show(
          cells, [this](Node& cell, int row) { fillCell(cell, static_cast<std::size_t>(row - 1)); }, true);
  child("rack.btn_all").setGray(model.getOneKeyMailUnreadCnt() == 0);
  showLetter();
}

void MailboxMediator::fillCell(Node& cell, std::size_t index) {
  const std::size_t last = view().child<TableView>("rack.list").rows() - 1;
  const Mail* mail = index < _order.size() ? _mails.getMailboxModel().getMail(_order[index]) : nullptr;
  // An empty cell doesn't react to touches, because there is nothing to open.
  cell.setTouchable(mail != nullptr);
  // The cat sits only in the last cell, which refresh() keeps free of letters.
  cell.child("cat").setVisible(!mail && index == last);
  cell.child("letter").setVisible(mail != nullptr);
  cell.child("label").setVisible(mail != nullptr && !mail->isNews());
  cell.child("label_new").setVisible(mail != nullptr && mail->isNews());
  // The open letter loses this mark at once, even while `label_new` stays because it is unread or
  // has rewards left.
  cell.child("new").setVisible(mail != nullptr && mail->isNews() && mail->id != _open);
  cell.child("lit").setVisible(mail != nullptr && mail->id == _open);
  if (!mail) return;
  const std::string from = text(world().config().row<MailTemplateRow>(mail->mail).name, _mails.contentParams(*mail));
  for (const char* label : {"label.from", "label_new.from"}) cell.child<Label>(label).setText(from);
  // Rewards go before the read state: a letter that was read but still has rewards stays a parcel.
  const char* picture = mail->hasRewardsLeft() ? "parcel" : mail->isRead ? "letterOpen" : "letterNew";
  auto& letter = cell.child<Sprite>("letter");
  letter.setPicture(Pictures::icon(picture, 66));
  letter.setRotation(mail->isNews() && mail->id != _open ? -5.0f : 0.0f);
}

void MailboxMediator::open(std::size_t index) {
  // Taps on free cells end here, and so does open(0) when there are no letters.
  if (index >= _order.size()) return;
  _open = _order[index];
  const Mail* mail = _mails.getMailboxModel().getMail(_open);
  if (mail && !mail->isRead) _mails.requestReadMail(_open);
  // Shows the letter without waiting for the read request; EVT_MAILBOX_READ_SUCC refreshes the
  // rack once more.
  refresh();
  // Only opening a letter scrolls here. refresh() also runs for events, when the player may be in
  // the middle of the text.
  view().child<ScrollView>("letter.texts").scrollTo({});
}

void MailboxMediator::showLetter() {
  const Mail* mail = _mails.getMailboxModel().getMail(_open);
  child("letter").setVisible(mail != nullptr);
  child("empty").setVisible(mail == nullptr);
  // An empty rack gets other words than a rack where no letter is chosen.
  setText("empty.words", text(_order.empty() ? "Empty_Mail" : "Mail_Choose"));
  if (!mail) return;
  const auto& row = world().config().row<MailTemplateRow>(mail->mail);
  const Value params = _mails.contentParams(*mail);
  setText("letter.title", text(row.title, params));
  setText(
      "letter.from",
      text("Mail_From", Value::map({{"from", text(row.name, params)}, {"name", world().get<Player>().getNickName()}})));
  setText("letter.texts.greeting", text(row.appellation, params));
  // Looks at the text without its parameters, so markup inside a parameter doesn't choose the rich
  // node.
  const bool rich = MailText::isRichText(text(row.content));
  child("letter.texts.content").setVisible(!rich);
  child("letter.texts.marked").setVisible(rich);
  if (rich)
    setRichText("letter.texts.marked", row.content, params);
  else
    setText("letter.texts.content", text(row.content, params));

  Node& goods = child("letter.goods.rewards");
  // showLetter() runs at every refresh, so the icons of the previous run have to go first.
  goods.removeChildren();
  const Rewards rewards = rewardsOf(world(), *mail);
  get<IconFactory>().fill(goods, rewards, {.size = 84});
  for (const auto& cell : goods.children()) cell->setGray(mail->isReceived);
  child("letter.goods").setVisible(!rewards.empty());
  child("letter.line").setVisible(!rewards.empty());
  child("letter.btn_get").setVisible(mail->hasRewardsLeft());
  child("letter.taken").setVisible(mail->isItemMailbox() && mail->isReceived);
  showRemaining();
}

void MailboxMediator::showRemaining() {
  const Mail* mail = _mails.getMailboxModel().getMail(_open);
  if (!mail) return;
  // `expire` is 0 until the lifetime begins, and then there is no remaining time to show.
  child("letter.rest").setVisible(mail->expire > 0);
  setText("letter.rest.expire",
          _mails.getExpireTimeStr(static_cast<double>(mail->expire - world().get<TimeUtil>().now())));
}

void MailboxMediator::takeAll() {
  std::vector<std::int64_t> waiting;
  // The same test as for the model's `_oneKey` count, which decides whether the button is gray.
  for (const Mail* mail : _mails.getMailboxModel().sorted())
    if (mail->hasRewardsLeft() && mail->isTakenWithAll(world())) waiting.push_back(mail->id);
  if (waiting.empty()) return showTip(text("Mail_NothingToTake"));
  _mails.requestGetAllMailsRewards(waiting);
}

void MailboxMediator::onRewards(const MailRewards& taken) {
  // Updates the rack even when no rewards came back; only the popup depends on them.
  refresh();
  if (!taken.rewards.empty()) popup(kGetRewardView, {.rewards = RewardSystem::mergeRewards({taken.rewards})});
}

}  // namespace qel
