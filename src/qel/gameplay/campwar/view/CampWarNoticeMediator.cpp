/*
 * Shows the camp's notice with its author and date, drawn from the game model. It draws at once
 * with what the model holds, asks the server for the present notice, and draws again whenever
 * EVT_CAMPWAR_CHANGED arrives.
 */
#include "qel/gameplay/campwar/view/CampWarNoticeMediator.h"

#include "legs/DateText.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/campwar/view/CampWarViews.h"

namespace qel {

void CampWarNoticeMediator::enterWithData() {
  onTap("write", [this] { popup(kCampWarNoticeEditView); });
  mapEvent(EVT_CAMPWAR_CHANGED, &CampWarNoticeMediator::refresh);
  refresh();
  // The server sends nothing when the notice changes.
  _system.requestGroupNoticeInfo();
}

void CampWarNoticeMediator::refresh() {
  const CampWarGame& game = _system.getCurrentCampWarGame();
  const Value& notice = game.getGroupNotice();
  const bool town = game.getCampWarGameModeType() == CampWarGameModeType::kCampMode;
  const std::string author = notice["releasePerson"].text();
  setText("title", text(town ? "CampWar_CampNotice_Text" : "CampWar_CampNotice_Cross_Text"));
  setText("name", text("CampWar_Notice_Name_Text",
                       Value::map({{"nickname", author.empty() ? text("CampWar_Notice_Default_Name") : author}})));
  setText("content", game.getNoticeWords());
  // createTime is in milliseconds and the date needs seconds: 1700000000000 becomes 1700000000.
  // Without a notice the result is 0, and today's date is shown.
  const std::int64_t written = notice["createTime"].integer() / 1000;
  setText("time", TimeUtil::localDate(dates::kDate, written ? written : world().get<TimeUtil>().now()));
  child("write").setVisible(notice["canUpdate"].boolean());
}

}  // namespace qel
