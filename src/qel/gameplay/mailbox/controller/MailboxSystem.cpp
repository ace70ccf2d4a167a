#include "qel/base/Events.h"
#include "qel/gameplay/mailbox/api.h"
#include "qel/gameplay/mailbox/model/MailText.h"
#include "qel/gameplay/mailbox/service/MailboxService.h"
#include "qel/launch/login/LoginSystem.h"

namespace qel {

using namespace protocol::mailbox;

MailboxSystem::MailboxSystem(Client& client) : Actor(client) {
  get<MailboxService>().listenNewMail([this](const Value& push) {
    syncUnreadCnt(push);
    dispatch(EVT_MAILBOX_NEW_MAIL);
  });
}

void MailboxSystem::recount() {
  getMailboxModel().updateUnreadMailCnt();
  dispatch(EVT_REDPOINT_REFRESH);
}

void MailboxSystem::syncUnreadCnt(const Value& data) {
  if (!data.contains("unRead")) return;
  getMailboxModel().setUnreadCnt(static_cast<int>(data["unRead"].integer()));
  dispatch(EVT_REDPOINT_REFRESH);
}

void MailboxSystem::requestAllMails(std::function<void()> callback) {
  get<MailboxService>().ask(kAllMails, {}, [this, callback = std::move(callback)](const Value& data) {
    getMailboxModel().synchroniz(data["mails"]);
    recount();
    if (callback) callback();
  });
}

void MailboxSystem::requestReadMail(std::int64_t mailId) {
  get<MailboxService>().ask(
      kReadMail, Value::map({{"mailId", mailId}}),
      [this](const Value& data) {
        getMailboxModel().synchronizSingleMail(data["mails"]);
        getMailboxModel().updateUnreadMailCnt();
        dispatch(EVT_MAILBOX_READ_SUCC);
        dispatch(EVT_REDPOINT_REFRESH);
      },
      {}, Service::Waiting::Hidden);
}

void MailboxSystem::requestGetMailRewards(std::int64_t mailId) {
  get<MailboxService>().ask(kMailRewards, Value::map({{"mailId", mailId}}), [this](const Value& data) {
    getMailboxModel().synchronizSingleMail(data["mails"]);
    getMailboxModel().updateUnreadMailCnt();
    dispatch(EVT_MAILBOX_GETREWARD_SUCC, {false, readFields<Rewards>(data["rewards"])});
    dispatch(EVT_REDPOINT_REFRESH);
  });
}

void MailboxSystem::requestGetAllMailsRewards(const std::vector<std::int64_t>& mailIds) {
  Value ids = Value::list();
  for (const std::int64_t id : mailIds) ids.push(id);
  get<MailboxService>().ask(kAllMailRewards, Value::map({{"mailIds", ids}}), [this](const Value& data) {
    getMailboxModel().synchronizMails(data["mails"]);
    getMailboxModel().updateUnreadMailCnt();
    dispatch(EVT_MAILBOX_GETREWARD_SUCC, {true, readFields<Rewards>(data["rewards"])});
    dispatch(EVT_REDPOINT_REFRESH);
  });
}

void MailboxSystem::requestUnreadMailCount() {
  get<MailboxService>().ask(
      kUnreadMails, {}, [this](const Value& data) { syncUnreadCnt(data); }, {}, Service::Waiting::Hidden);
}

void MailboxSystem::requestEnterMail() {
  get<MailboxService>().ask(kEnterMailbox, {}, {}, {}, Service::Waiting::Hidden);
}

std::string MailboxSystem::getExpireTimeStr(double seconds) const {
  return MailText(world()).getExpireTimeStr(seconds);
}

Value MailboxSystem::contentParams(const Mail& mail) const {
  Value params = MailText(world()).params(mail.customData);
  if (mail.customData.has("server"))
    params.set("server", get<LoginSystem>().getSecNameById(static_cast<int>(mail.customData["server"].integer())));
  return params;
}

}  // namespace qel
