#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/chat/api.h"

namespace qel {

/// Calls for a duel, with some words: what it costs, what it brings, how many are left today.
class DateBattlePopMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void refresh();
  void showRules();
  void showRewards();
  void onClickSend();
  ChatSystem& _system = get<ChatSystem>();
};

}  // namespace qel
