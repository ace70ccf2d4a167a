/*
 * Declares a popup that is opened with a ShowTalk and keeps a channel id and a list pointer, null
 * until it is set.
 */
#pragma once

#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/chat/api.h"

namespace qel {

class ChatMessageList;

/// A conversation with one person.
class ChatTalkMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ShowTalk& data);

 private:
  void showNewMessages();
  std::string _channelId;
  ChatMessageList* _list = nullptr;
};

}  // namespace qel
