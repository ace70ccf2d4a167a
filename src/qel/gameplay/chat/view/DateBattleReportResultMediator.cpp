#include "qel/gameplay/chat/view/DateBattleReportResultMediator.h"

#include "qel/gameplay/chat/api.h"

namespace qel {

void DateBattleReportResultMediator::enterWithData(const ShownReport& data) {
  auto& system = get<ChatSystem>();
  if (const Message* message = system.getChat().getMessageById(data.reportId)) {
    const Value& names = message->getParams()["names"];
    const bool won = message->getParams()["won"].present();
    setText("main.names", names.at(0).text() + " – " + names.at(1).text());
    setText("main.result", text("DateBattle_Won", Value::map({{"name", names.at(won ? 0 : 1)}})));
  }
  onTap("main.btn_replay", [this, data] {
    if (data.gameEnv.empty())
      get<ChatSystem>().requestDateBattleReport(data.reportId);
    else
      get<ChatShareSystem>().requestReport(data.reportId);
  });
}

}  // namespace qel
