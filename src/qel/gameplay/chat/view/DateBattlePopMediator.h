#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/chat/api.h"

namespace qel {

/// Sends an invitation to a duel with a short text. Shows its price and rewards, and how many are left today.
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
