#pragma once

#include <map>
#include <vector>

#include "qel/gameplay/mailbox/model/Mail.h"

namespace qel {

/// The letters that the client knows of, and how many of them are news.
class MailboxModel {
 public:
  explicit MailboxModel(World& world) : _world(world) {}

  /// All letters, in place of those before.
  void synchroniz(const Value& mails);
  /// One letter that has changed.
  void synchronizSingleMail(const Value& mail);
  /// Several of them.
  void synchronizMails(const Value& mails);

  const std::map<std::int64_t, Mail>& getMailList() const { return _mails; }
  const Mail* getMail(std::int64_t id) const;
  /// The newest first.
  std::vector<const Mail*> sorted() const;

  /// Not read, or with goods in it.
  int getUnreadCnt() const { return _unread; }
  void setUnreadCnt(int count) { _unread = count; }
  /// Those of them that are taken all at once.
  int getOneKeyMailUnreadCnt() const { return _oneKey; }
  void setOneKeyMailUnreadCnt(int count) { _oneKey = count; }
  /// Counts both from the list, as taking letters does.
  void updateUnreadMailCnt();

 private:
  World& _world;
  std::map<std::int64_t, Mail> _mails;
  int _unread = 0, _oneKey = 0;
};

}  // namespace qel
