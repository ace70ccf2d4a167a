/*
 * Fills the nodes of one ranking row from a record. fillRankRow sets the whole row and may be
 * repeated on the same node. showRankedLevel is an optional addition that must come after it,
 * because fillRankRow empties the head on which the level is placed.
 */
#include "qel/gameplay/rank/RankRow.h"

#include <cstdlib>

#include "engine/Pictures.h"
#include "engine/Skin.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/CampCrest.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/rank/model/BaseRankRecord.h"

namespace qel {

std::string rankText(int rank) { return rank > 0 ? GameStyle::amountText(rank) : "\u2013"; }

void showRankChange(Label& label, int change) {
  // A change of 3 shows an upward triangle and 3, a change of -2 a downward one and 2. For 0 a
  // text is set as well, but it stays hidden.
  label.setVisible(change != 0);
  label.setText((change > 0 ? "\u25B2" : "\u25BC") + std::to_string(std::abs(change)));
  GameStyle::setTrendText(label, change > 0);
}

void fillRankRow(const Actor& screen, Node& row, const BaseRankRecord& record, const std::string& value) {
  const auto label = [&](const char* name) -> Label& { return row.child<Label>(name); };
  label("rank_num").setText(rankText(record.getRank()));
  // Names up to this rank have large letters.
  constexpr int kLarge = 3;
  const bool isOwn = record.getRid() == screen.world().get<Player>().getRid();
  TextStyle letters = label("name").style();
  // Both sizes are set explicitly, so that filling the same row again with a lower rank brings the
  // letters back to 22.
  letters.size = isOwn || record.getRank() <= kLarge ? 28 : 22;
  label("name").setStyle(letters);
  label("name").setText(record.getTitle());
  // The row of a club has the role id and the camp of its leader.
  const bool isClub = !record.getClubIcon().empty();
  row.child("mine").setVisible(isOwn && !isClub);
  const std::string& camp = record.getCampId();
  row.child("camp").setVisible(!isClub && !camp.empty());
  // The crest is looked up only when a camp is set. The row of a club may get the picture too, but
  // the node was hidden just above.
  if (!camp.empty()) row.child<Sprite>("camp").setPicture(Pictures::icon(campCrest(camp), 22));
  label("club").setText(record.getSubtitle());
  label("club").setVisible(!record.getSubtitle().empty());
  label("value").setText(value);
  showRankChange(label("change"), record.getChangeNum());
  row.child("paper").setVisible(!isClub && record.isNeighbour());
  constexpr float kHead = 46;
  Node& head = row.child("head");
  // Without this, filling a row again would stack a second icon, and a level label, on the old
  // ones.
  head.removeChildren();
  Node& icon =
      isClub ? head.make<Sprite>(Pictures::icon(record.getClubIcon(), kHead))
             : head.add(screen.get<IconFactory>().createPlayerIcon(record.getHeadId(), kHead, record.getHeadFrameId()));
  icon.setPosition(head.size().width / 2, head.size().height / 2);
}

void showRankedLevel(Node& row, const BaseRankRecord& record) {
  Node& head = row.child("head");
  Label& level = head.make<Label>(std::to_string(record.getLevel()), Skin::text("number small outlined"));
  // Anchor and position both use the right edge, so longer numbers grow to the left.
  level.setAnchor({1, 0}).setPosition(head.size().width, 0);
}

}  // namespace qel
