/*
 * Keeps the letters in a map by id and counts the ones that are news. Each update from a list ends
 * in updateUnreadMailCnt(), so both counts match the map afterwards.
 */
#include "qel/gameplay/mailbox/model/MailboxModel.h"

namespace qel {

void MailboxModel::synchroniz(const Value& mails) {
  _mails.clear();
  synchronizMails(mails);
}

void MailboxModel::synchronizSingleMail(const Value& mail) { synchronizMails(Value::list({mail})); }

void MailboxModel::synchronizMails(const Value& mails) {
  for (const Value& mail : mails.items()) {
    if (!mail.isMap()) continue;
    const Mail read = readFields<Mail>(mail);
    // A letter with a known id replaces the old one as a whole.
    _mails[read.id] = read;
  }
  updateUnreadMailCnt();
}

// The pointer stays valid until synchroniz() clears the map, so callers should keep the id
// instead.
const Mail* MailboxModel::getMail(std::int64_t id) const {
  const auto found = _mails.find(id);
  return found == _mails.end() ? nullptr : &found->second;
}

std::vector<const Mail*> MailboxModel::sorted() const {
  std::vector<const Mail*> mails;
  // Walks the map backwards, so the highest id comes first.
  for (auto it = _mails.rbegin(); it != _mails.rend(); ++it) mails.push_back(&it->second);
  return mails;
}

void MailboxModel::updateUnreadMailCnt() {
  _unread = _oneKey = 0;
  for (const auto& [id, mail] : _mails) {
    if (!mail.isNews()) continue;
    ++_unread;
    if (mail.hasRewardsLeft() && mail.isTakenWithAll(_world)) ++_oneKey;
  }
}

}  // namespace qel
