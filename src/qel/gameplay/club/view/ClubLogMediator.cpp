#include "qel/gameplay/club/view/ClubLogMediator.h"

#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"
#include "legs/TimeUtil.h"
#include "protocol/club.h"
#include "qel/gameplay/club/api.h"

namespace qel {

using namespace protocol::club;

void ClubLogMediator::enterWithData() {
  child("empty").setVisible(false);
  get<ClubSystem>().ask(kLogList, Value::map(), bind([this](const Value& data) {
                          _lines = data["lb"];
                          child("empty").setVisible(_lines.empty());
                          view().child<TableView>("main.lines").show(_lines.size(), [this](Node& cell, int row) {
                            const Value& line = _lines.at(static_cast<std::size_t>(row) - 1);
                            const std::int64_t ago = world().get<TimeUtil>().now() - line["time"].integer();
                            cell.child<Label>("text").setText(text(line["key"].view(), line["params"]));
                            cell.child<Label>("time").setText(get<ClubSystem>().getTimeStr(ago));
                          });
                        }));
}

}  // namespace qel
