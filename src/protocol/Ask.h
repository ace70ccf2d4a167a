#pragma once

#include "common/CheckedFields.h"

namespace qel {

/// For requests without parameters, and for answers without data.
struct Nothing {
  template <class F>
  void fields(F&) {}
};

/// A kind of request: its number, the type of its parameters and the type of its answer.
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
/// Clients send it with Service::ask, and the server answers it in Server::handle. A field that older clients don't
/// send has to be a std::optional.
template <class Params = Nothing, class Reply = Nothing>
struct Ask {
  int opcode;
  constexpr operator int() const { return opcode; }
};

/// A kind of push, which the server sends unasked: its number and the type of its data. PlayerData::push and
/// Server::tell send it, Service::onPush receives it.
template <class Data = Nothing>
struct Push {
  int opcode;
  constexpr operator int() const { return opcode; }
};

}  // namespace qel
