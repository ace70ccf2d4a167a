#pragma once

#include <string>
#include <vector>

#include "protocol/Ask.h"

namespace qel {
struct Mail;
struct Reward;
}  // namespace qel

/// What client and server say to each other about letters. They are no part of the player's data, since there may be
/// many.
namespace qel::protocol::mailbox {

struct Letters {
  Written<std::vector<Mail>> mails;
  FIELDS(mails)
};
inline constexpr Ask<Nothing, Letters> kAllMails{11601};

struct Letter {
  std::int64_t mailId = 0;
  FIELDS(mailId)
};
/// The letter as it is now.
struct ReadLetter {
  Written<Mail> mails;
  FIELDS(mails)
};
inline constexpr Ask<Letter, ReadLetter> kReadMail{11602};

struct OpenedLetter {
  Written<std::vector<Reward>> rewards;
  Written<Mail> mails;
  FIELDS(rewards, mails)
};
inline constexpr Ask<Letter, OpenedLetter> kMailRewards{11603};

struct SomeLetters {
  std::vector<std::int64_t> mailIds;
  FIELDS(mailIds)
};
/// The letters whose rewards were taken, and all these rewards.
struct OpenedLetters {
  Written<std::vector<Mail>> mails;
  Written<std::vector<Reward>> rewards;
  FIELDS(mails, rewards)
};
inline constexpr Ask<SomeLetters, OpenedLetters> kAllMailRewards{11604};

struct Unread {
  int unRead = 0;
  FIELDS(unRead)
};
inline constexpr Ask<Nothing, Unread> kUnreadMails{11605};
inline constexpr Ask<> kEnterMailbox{11606};

/// A letter has come.
inline constexpr qel::Push<Unread> kPushMail{1160};

enum ResultCode : int {
  // The letter has expired, or it holds nothing to take.
  kMailGone = 20101,
};

}  // namespace qel::protocol::mailbox
