/*
 * Sends the mailbox requests and writes the letters and counts from the answers into the model.
 * Events go out only after that, so listeners already find the new state there. The unread count
 * also comes by push, and both ways go through syncUnreadCnt(). The texts of letters are left to
 * MailText.
 */
#include "qel/base/Events.h"
#include "qel/gameplay/mailbox/api.h"
#include "qel/gameplay/mailbox/model/MailText.h"
#include "qel/gameplay/mailbox/service/MailboxService.h"
#include "qel/launch/login/LoginSystem.h"

namespace qel {

using namespace protocol::mailbox;

MailboxSystem::MailboxSystem(Client& client) : Actor(client) {
  get<MailboxService>().listenNewMail([this](const Unread& news) {
    // Only the count is taken from the message. The list of letters isn't touched here, so whoever
    // shows it has to load it again.
    syncUnreadCnt(news.unRead);
    dispatch(EVT_MAILBOX_NEW_MAIL);
  });
}

void MailboxSystem::syncUnreadCnt(int count) {
  getMailboxModel().setUnreadCnt(count);
  dispatch(EVT_REDPOINT_REFRESH);
}

void MailboxSystem::requestAllMails(std::function<void()> callback) {
  get<MailboxService>().ask(kAllMails, {}, [this, callback = std::move(callback)](const Letters& all) {
    getMailboxModel().synchroniz(all.mails);
    dispatch(EVT_REDPOINT_REFRESH);
    // Runs last, when the model holds the new list; it may be empty.
    if (callback) callback();
  });
}

void MailboxSystem::requestReadMail(std::int64_t mailId) {
  get<MailboxService>().ask(
      kReadMail, {.mailId = mailId},
      [this](const ReadLetter& read) {
        // The answer brings the changed letter, so the list needn't be loaded again.
        getMailboxModel().synchronizSingleMail(read.mails);
        dispatch(EVT_MAILBOX_READ_SUCC);
        dispatch(EVT_REDPOINT_REFRESH);
      },
      {}, Service::Waiting::Hidden);
}

void MailboxSystem::requestGetMailRewards(std::int64_t mailId) {
  get<MailboxService>().ask(kMailRewards, {.mailId = mailId}, [this](const OpenedLetter& opened) {
    getMailboxModel().synchronizSingleMail(opened.mails);
    // The flag is `onekey`: false for a single letter here, true when requestGetAllMailsRewards()
    // takes several at once.
    dispatch(EVT_MAILBOX_GETREWARD_SUCC, {false, opened.rewards.read()});
    dispatch(EVT_REDPOINT_REFRESH);
  });
}

void MailboxSystem::requestGetAllMailsRewards(const std::vector<std::int64_t>& mailIds) {
  get<MailboxService>().ask(kAllMailRewards, {.mailIds = mailIds}, [this](const OpenedLetters& opened) {
    getMailboxModel().synchronizMails(opened.mails);
    dispatch(EVT_MAILBOX_GETREWARD_SUCC, {true, opened.rewards.read()});
    dispatch(EVT_REDPOINT_REFRESH);
  });
}

void MailboxSystem::requestUnreadMailCount() {
  get<MailboxService>().ask(
      kUnreadMails, {}, [this](const Unread& unread) { syncUnreadCnt(unread.unRead); }, {}, Service::Waiting::Hidden);
}

void MailboxSystem::requestEnterMail() {
  // The answer isn't used, so there is no handler and no sign of waiting.
  get<MailboxService>().ask(kEnterMailbox, {}, {}, {}, Service::Waiting::Hidden);
}

std::string MailboxSystem::getExpireTimeStr(double seconds) const {
  return MailText(world()).getExpireTimeStr(seconds);
}

Value MailboxSystem::contentParams(const Mail& mail) const {
  Value params = MailText(world()).params(mail.customData);
  // MailText is given only the world, so the name of the server is added here from the
  // LoginSystem, and only if the letter carries a server id.
  if (mail.customData.has("server"))
    params.set("server", get<LoginSystem>().getSecNameById(mail.customData["server"].asInt()));
  return params;
}

}  // namespace qel
