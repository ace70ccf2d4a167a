#pragma once

#include "common/CheckedFields.h"

namespace qel {

/// For requests without parameters, and answers that say no more than yes.
struct Nothing {
  template <class F>
  void fields(F&) {}
};

/// What a client may ask for: its number, what goes, and what comes.
///
///   struct Letter {
///     std::int64_t mailId = 0;
///     FIELDS(mailId)
///   };
///   struct OpenedLetter {
///     Written<std::vector<Reward>> rewards;
///     Written<Mail> mails;
///     FIELDS(rewards, mails)
///   };
///   inline constexpr Ask<Letter, OpenedLetter> kMailRewards{11603};
///
/// Clients ask by Service::ask, Server::handle answers. A field that a client of yesterday doesn't send is an
/// std::optional.
template <class Params = Nothing, class Reply = Nothing>
struct Ask {
  int opcode;
  constexpr operator int() const { return opcode; }
};

/// What the server says by itself: its number, and what comes. PlayerData::push and Server::tell say it,
/// Service::onPush hears it.
template <class Data = Nothing>
struct Push {
  int opcode;
  constexpr operator int() const { return opcode; }
};

}  // namespace qel
