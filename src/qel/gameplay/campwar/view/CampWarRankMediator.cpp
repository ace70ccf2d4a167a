/*
 * Shows two rankings side by side: the camps by points, from a single request, and the players by
 * honour, loaded page by page. The pages are joined in _players, which the list's rows, the taps
 * and the player's own row all read. Ranks count from 1, so rank n is found at index n - 1. Seats
 * and banners of the camps come from the game model and not from the ranking.
 */
#include "qel/gameplay/campwar/view/CampWarRankMediator.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "qel/gameplay/arena/model/GroupRow.h"
#include "qel/gameplay/campwar/view/CampWarViews.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/PagedList.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {
namespace {

Picture crest(std::string_view campId, float height) {
  return Pictures::icon("camp" + std::to_string(SeatHall::campOf(campId)), height);
}

}  // namespace

void CampWarRankMediator::enterWithData() {
  const auto ask = [this](int first, int last, const PagedList::PageLoaded& came) {
    _system.requestGroupBattleRank(first, last,
                                   bind([this, came](const std::optional<protocol::campwar::HonourRanking>& page) {
                                     // A failed page is reported with an empty value and leaves
                                     // _players and _own as they were.
                                     if (!page) return came({});
                                     _own = page->own;
                                     // Pages are appended in the order in which they arrive, so
                                     // the index matches the rank only if they are asked for one
                                     // after another. What is reported is the length of the whole
                                     // list, not of the page: a second page of 20 gives 40.
                                     _players.insert(_players.end(), page->ranks.begin(), page->ranks.end());
                                     came(static_cast<int>(_players.size()));
                                   }));
  };
  auto& list = bindWidget<PagedList>(
      "main.people",
      {.ask = ask,
       .fill = [this](Node& row, int rank) { fill(row, _players.at(static_cast<std::size_t>(rank) - 1)); },
       .fillOwn = [this](Node& row) { return fillOwn(row); },
       .empty = text("CampWar_Rank_Empty")});
  list.rows().onTap("", [this](int rank) {
    dispatch(EVT_SHOW_PLAYER_INFO,
             {.rid = _players.at(static_cast<std::size_t>(rank) - 1).rid, .showType = {}, .extraData = {}});
  });
  onTap("main.btn_prizes", [this] { popup(kCampWarRankRewardView); });
  // With no camps this only empties the column, which stays so until the answer below fills it.
  showCamps({});
  _system.requestRank(bind([this](const protocol::campwar::CampRanking& ranking) { showCamps(ranking.camps); }));
}

void CampWarRankMediator::showCamps(const std::vector<protocol::campwar::CampRanking::Camp>& camps) {
  Node& column = child("main.camps");
  column.removeChildren();
  int rank = 0;
  // The place shown is the position in the server's list; nothing is sorted here.
  for (const protocol::campwar::CampRanking::Camp& one : camps) {
    Node& card = column.add(child("camp").clone());
    card.setName(one.id);
    const auto camp = _game.getCamps().find(one.id);
    // A camp that the game doesn't know is shown with no seats and a factor of 1, which also hides
    // its banner.
    const int seats = camp == _game.getCamps().end() ? 0 : camp->second.seats;
    const double attributeFactor = camp == _game.getCamps().end() ? 1 : camp->second.attributeFactor;
    card.child<Label>("rank").setText(std::to_string(++rank));
    card.child<Sprite>("crest").setPicture(crest(one.id, 44));
    card.child<Label>("name").setText(text(world().config().row<GroupRow>(one.id).name));
    card.child<Label>("points").setText(
        text("CampWar_Rank_Points", Value::map({{"num", GameStyle::amountText(one.points)}})));
    card.child<Label>("seats").setText(std::to_string(seats));
    card.child("banner").setVisible(attributeFactor > 1 && !_game.getCampSeason().isRestDay);
    // The factor becomes a percentage: 1.15 gives 15. Rounding is needed because 1.15 - 1 is
    // slightly below 0.15 in floating point, and cutting off the decimals would give 14.
    card.child<Label>("banner.text")
        .setText(text("CampWar_Banner", Value::map({{"num", std::lround((attributeFactor - 1) * 100)}})));
    card.child("own").setVisible(one.id == _game.getMyCampId());
  }
}

void CampWarRankMediator::fill(Node& row, const Ranked& player) {
  // Rank 0 means that the player has no place, and a dash is shown.
  row.child<Label>("rank").setText(player.rank > 0 ? std::to_string(player.rank) : "–");
  get<IconFactory>().showPlayer(row.child("head"), player.headImg);
  row.child<Label>("name").setText(player.nickname);
  row.child<Sprite>("crest").setPicture(crest(player.campId, 24));
  row.child<Label>("honour").setText(GameStyle::amountText(player.honour));
}

bool CampWarRankMediator::fillOwn(Node& row) {
  const Player& player = world().get<Player>();
  // The list is newer than what the hall knows of the player.
  const auto listed = std::ranges::find(_players, player.getRid(), &Ranked::rid);
  // If the player is on a page that has been loaded, that entry is used. Otherwise a row is put
  // together from the player's data, the place sent with the last page, and the honour the game
  // knows.
  fill(row, listed != _players.end() ? *listed
                                     : Ranked{.rank = _own,
                                              .rid = player.getRid(),
                                              .nickname = player.getNickName(),
                                              .headImg = player.getHeadId(),
                                              .campId = _game.getMyCampId(),
                                              .honour = static_cast<std::int64_t>(_game.getMember().honour)});
  // The row is filled in either case; the result only decides whether it is seen.
  return _game.isOpen();
}

}  // namespace qel
