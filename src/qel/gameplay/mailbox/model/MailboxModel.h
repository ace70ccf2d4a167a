#pragma once

#include <map>
#include <vector>

#include "qel/gameplay/mailbox/model/Mail.h"

namespace qel {

/// The letters that the client knows of, and how many of them are news.
class MailboxModel {
 public:
  explicit MailboxModel(World& world) : _world(world) {}

  /// Replaces all letters.
  void synchroniz(const Value& mails);
  /// Updates one letter.
  void synchronizSingleMail(const Value& mail);
  /// Updates several letters.
  void synchronizMails(const Value& mails);

  const std::map<std::int64_t, Mail>& getMailList() const { return _mails; }
  const Mail* getMail(std::int64_t id) const;
  /// All letters, the newest first.
  std::vector<const Mail*> sorted() const;

  /// The number of letters that are unread or have rewards to take.
  int getUnreadCnt() const { return _unread; }
  void setUnreadCnt(int count) { _unread = count; }
  /// The number of letters whose rewards "take all" would take.
  int getOneKeyMailUnreadCnt() const { return _oneKey; }
  void setOneKeyMailUnreadCnt(int count) { _oneKey = count; }
  /// Counts both numbers again, from the list of letters.
  void updateUnreadMailCnt();

 private:
  World& _world;
  std::map<std::int64_t, Mail> _mails;
  // See getUnreadCnt() and getOneKeyMailUnreadCnt().
  int _unread = 0, _oneKey = 0;
};

}  // namespace qel
