#pragma once

/// What client and server say to each other about letters. They are no part of the player's data, since there may be
/// many: {id, mail: a row of "MailTemplate", time and expire (seconds; 0 never), isRead, isReceived, customData,
/// rewards}.
namespace qel::protocol::mailbox {

enum Opcode : int {
  kAllMails = 11601,        // {} -> {mails: all}
  kReadMail = 11602,        // {mailId} -> {mails: it}
  kMailRewards = 11603,     // {mailId} -> {mails: it, rewards}
  kAllMailRewards = 11604,  // {mailIds} -> {mails: those that were taken, rewards}
  kUnreadMails = 11605,     // {} -> {unRead}
  kEnterMailbox = 11606,    // {}
};

enum ResultCode : int {
  kMailGone = 20101,  // run out, or nothing in it to take
};

/// {unRead}: a letter has come.
inline constexpr int kPushMail = 1160;

}  // namespace qel::protocol::mailbox
