/*
 * Quotes the words complained about, if there are any, and offers a button for each reason, which
 * sends the complaint and closes the popup once answered.
 */
#include "qel/gameplay/chat/view/ChatReportPlayerMediator.h"

#include "engine/widgets/Label.h"
#include "qel/gameplay/chat/service/ChatService.h"

namespace qel {

void ChatReportPlayerMediator::enterWithData(const ReportPlayer& data) {
  // The texts "ChatReport_Reason1" to "ChatReport_Reason4" must exist, and the number is sent as
  // the reason.
  constexpr int kReasons = 4;
  setText("main.words.content", data.content);
  child("main.words").setVisible(!data.content.empty());
  for (int reason = 1; reason <= kReasons; ++reason) {
    Node& button = child("main.reasons").add(child("reason").clone());
    button.child<Label>("name").setText(text("ChatReport_Reason" + std::to_string(reason)));
    onTap(button, [this, data, reason] {
      get<ChatService>().send(protocol::chat::kReportPlayer,
                              {.rid = data.id, .content = data.content, .time = data.time, .reason = reason},
                              bind([this](const Value& answer) {
                                // A failure brings no tip here, but the popup closes all the same.
                                if (Service::succeeded(answer)) showTip(text("ChatReport_Done"));
                                close();
                              }));
    });
  }
}

}  // namespace qel
