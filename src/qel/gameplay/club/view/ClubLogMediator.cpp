/*
 * Loads the club's log when the popup opens and shows each entry as a text with the time that has
 * passed since.
 */
#include "qel/gameplay/club/view/ClubLogMediator.h"

#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"
#include "legs/TimeUtil.h"
#include "protocol/club.h"
#include "qel/gameplay/club/api.h"

namespace qel {

using namespace protocol::club;

void ClubLogMediator::enterWithData() {
  // Stays hidden until the answer is here, so that a log still loading doesn't look empty.
  child("empty").setVisible(false);
  get<ClubSystem>().ask(
      kLogList, {}, bind([this](const ClubLog& log) {
        // Kept in the member because the table's callback reads the lines after this answer has
        // gone.
        _lines = log.lb;
        child("empty").setVisible(_lines.empty());
        view().child<TableView>("main.lines").show(_lines.size(), [this](Node& cell, int row) {
          const LogLine& line = _lines[static_cast<std::size_t>(row) - 1];
          cell.child<Label>("text").setText(text(line.key, line.params));
          cell.child<Label>("time").setText(get<ClubSystem>().getTimeStr(world().get<TimeUtil>().now() - line.time));
        });
      }));
}

}  // namespace qel
