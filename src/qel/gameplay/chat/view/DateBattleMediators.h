#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/chat/view/ChatViews.h"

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

/// Who won a fight that somebody showed, and the way to watch it.
class DateBattleReportResultMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ShownReport& data);
};

}  // namespace qel
