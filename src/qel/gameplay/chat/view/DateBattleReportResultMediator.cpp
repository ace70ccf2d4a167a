/*
 * Names the two fighters and the winner, and requests the replay from one of two systems,
 * depending on gameEnv.
 */
#include "qel/gameplay/chat/view/DateBattleReportResultMediator.h"

#include "qel/gameplay/chat/api.h"

namespace qel {

void DateBattleReportResultMediator::enterWithData(const ShownReport& data) {
  // Without exactly two names, both texts stay as the layout has them.
  if (data.names.size() == 2) {
    setText("main.names", data.names[0] + " – " + data.names[1]);
    setText("main.result", text("DateBattle_Won", Value::map({{"name", data.names[data.won ? 0 : 1]}})));
  }
  onTap("main.btn_replay", [this, data] {
    if (data.gameEnv.empty())
      get<ChatSystem>().requestDateBattleReport(data.reportId);
    else
      get<ChatShareSystem>().requestReport(data.reportId);
  });
}

}  // namespace qel
