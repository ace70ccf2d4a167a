#include "qel/gameplay/rank/view/RankRow.h"

#include "engine/Skin.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/rank/model/RankRecord.h"

namespace qel {

std::string rankText(int rank) { return rank > 0 ? GameStyle::amountText(rank) : "\u2013"; }

void fillRankRow(const Actor& screen, Node& row, const BaseRankRecord& record, const std::string& value) {
  const auto label = [&](const char* name) -> Label& { return row.child<Label>(name); };
  label("rank_num").setText(rankText(record.getRank()));
  label("name").setText(record.getNickName());
  label("club").setText(record.getUnionName());
  label("club").setVisible(!record.getUnionName().empty());
  label("value").setText(value);
  const int change = record.getChangeNum();
  label("change").setVisible(change != 0);
  label("change").setText(change > 0 ? "\u25B2" + std::to_string(change) : "\u25BC" + std::to_string(-change));
  label("change").setStyle(Skin::text(change > 0 ? "number small good" : "number small bad"));
  row.child("paper").setVisible(record.isPaper());
  Node& head = row.child("head");
  head.removeChildren();
  Node& icon = head.add(screen.get<IconFactory>().createPlayerIcon(record.getHeadId(), 46, record.getHeadFrameId()));
  icon.setPosition(head.size().width / 2, head.size().height / 2);
}

}  // namespace qel
