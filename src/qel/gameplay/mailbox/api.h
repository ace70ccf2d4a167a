#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/base/Actor.h"
#include "qel/gameplay/mailbox/model/MailboxModel.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

inline constexpr View<> kMailboxView{"mailboxView"};

inline constexpr Event<> EVT_MAILBOX_READ_SUCC{"EVT_MAILBOX_READ_SUCC"};
/// A letter has come that the list doesn't hold yet.
inline constexpr Event<> EVT_MAILBOX_NEW_MAIL{"EVT_MAILBOX_NEW_MAIL"};
struct MailRewards {
  // The rewards come from several letters at once.
  bool onekey = false;
  Rewards rewards;
};
inline constexpr Event<MailRewards> EVT_MAILBOX_GETREWARD_SUCC{"EVT_MAILBOX_GETREWARD_SUCC"};

/// Loads letters, marks them as read, takes their rewards, and knows how many are unread.
class MailboxSystem : public Actor {
 public:
  explicit MailboxSystem(Client& client);

  MailboxModel& getMailboxModel() { return world().get<MailboxModel>(); }

  void requestAllMails(std::function<void()> callback = {});
  void requestReadMail(std::int64_t mailId);
  void requestGetMailRewards(std::int64_t mailId);
  void requestGetAllMailsRewards(const std::vector<std::int64_t>& mailIds);
  void requestUnreadMailCount();
  void requestEnterMail();

  std::string getExpireTimeStr(double seconds) const;
  /// The values for the placeholders in a letter's texts.
  Value contentParams(const Mail& mail) const;

 private:
  void syncUnreadCnt(int count);
};

}  // namespace qel
