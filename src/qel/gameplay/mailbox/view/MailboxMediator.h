#pragma once

#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/mailbox/api.h"

namespace qel {

/// The mailbox: a rack with all letters, and the open one beside it.
class MailboxMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();

 private:
  void refresh();
  void fillCell(Node& cell, std::size_t index);
  void open(std::size_t index);
  void showLetter();
  void showRemaining();
  void takeAll();
  void onRewards(const MailRewards& taken);

  MailboxSystem& _mails = get<MailboxSystem>();
  std::vector<std::int64_t> _order;
  // The id of the open letter; 0 for none.
  std::int64_t _open = 0;
};

}  // namespace qel
