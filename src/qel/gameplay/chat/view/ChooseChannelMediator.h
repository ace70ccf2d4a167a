#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/chat/api.h"

namespace qel {

/// The player chooses which channels a strip shows.
class ChooseChannelMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ChatSources& data);

 private:
  ChatSources _data;
};

}  // namespace qel
