/*
 * Fills the popup from the ranking in ClubTolvekSystem: a table of the ranked players, a notice
 * when there are none, and the player's own row. Table cells and own row both go through fill(),
 * and differ only in the record and the Surface they pass. A tap on a table row dispatches an
 * event with that player's id.
 */
#include "qel/gameplay/club/view/ClubTolvekRankMediator.h"

#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/PlaceMedal.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"

namespace qel {

void ClubTolvekRankMediator::enterWithData() {
  const auto& ranks = get<ClubTolvekSystem>().getRanks();
  child("main.empty").setVisible(ranks.empty());
  auto& table = view().child<TableView>("main.rows");
  // The table counts rows from 1 and the ranking from 0, so a tap on row 1 opens ranks[0]. The
  // filling below shifts by the same 1; the two must stay equal, or a tap would open another
  // player than the one shown.
  table.onTap("", [this, &ranks](int row) {
    dispatch(EVT_SHOW_PLAYER_INFO,
             {.rid = ranks[static_cast<std::size_t>(row) - 1].rid, .showType = {}, .extraData = {}});
  });
  table.show(ranks.size(), [this, &ranks](Node& cell, int row) {
    fill(cell, ranks[static_cast<std::size_t>(row) - 1], Surface::Night);
  });
  // The player's own row stands below the list, because most players are not among the first ones.
  fill(child("main.own"), get<ClubTolvekSystem>().getOwnRank(), Surface::Lit);
}

void ClubTolvekRankMediator::fill(Node& row, const ClubTolvekSystem::RankRecord& one, Surface on) const {
  showPlace(row.child("rank"), one.rank, on);
  get<IconFactory>().showPlayer(row.child("head"), one.headImg, one.headFrame);
  row.child<Label>("name").setText(one.nickname);
  Node& gems = row.child("gems");
  // New gems are added to what already stands here, so those of an earlier fill must go first.
  gems.removeChildren();
  const ClubTolvek& tolvek = get<ClubTolvekSystem>().getTolvek();
  for (const ClubTolvek::Gems& some : tolvek.getRankGemsInfo(one.value)) {
    Node& gem = gems.add(child("gem").clone());
    gem.setVisible(true);
    gem.child<Sprite>("picture").setPicture(Pictures::icon(tolvek.getGemItem(some.quality), 30));
    gem.child<Label>("number").setStyle(Skin::text("number small", on));
    gem.child<Label>("number").setText(std::to_string(some.gemsNum));
  }
}

}  // namespace qel
