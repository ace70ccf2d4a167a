/*
 * Shows one of two paged rankings for a club boss, players by damage or clubs by defeat, depending
 * on _data.clubs. The list calls ask for a range of ranks; the answer is appended to _hitters or
 * _clubs, the own row is filled, and came reports the new total. The list's rows are then filled
 * by rank from the stored entries.
 */
#include "qel/gameplay/club/view/ClubBossRankMediator.h"

#include <memory>

#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "legs/DateText.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/club/service/ClubService.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/PagedList.h"
#include "qel/gameplay/common/PlaceMedal.h"
#include "qel/gameplay/common/PlayerHeadWidget.h"

namespace qel {

using namespace protocol::club;

void ClubBossRankMediator::enterWithData(const ClubBossRank& data) {
  _data = data;
  const std::string bossName = text(get<ClubBossSystem>().rules().getPoint(data.pointId)["EnemyName"].view());
  setText("main.title", text(data.clubs ? "Club_Boss_UI34" : "Club_Boss_UI31", Value::map({{"name", bossName}})));
  // Hidden until the first answer brings the data for it.
  child("main.own").setVisible(false);
  // Only rows of players open a player's details; club rows get no tap handler.
  if (!data.clubs) {
    const auto show = [this](const std::string& rid) {
      dispatch(EVT_SHOW_PLAYER_INFO, {.rid = rid, .showType = {}, .extraData = {}});
    };
    view().child<TableView>("main.list.rows").onTap("", [this, show](int row) {
      // Rows count from 1, the vector from 0.
      show(_hitters[static_cast<std::size_t>(row) - 1].rid);
    });
    onTap("main.own.Panel_Icon", [this, show] { show(_own); });
  }
  // The list knows nothing of the two kinds of ranking; this function and fillRow choose by the
  // same flag, so the vector that is filled is also the one read.
  const auto ask = [this](int first, int last, const Came& came) {
    if (_data.clubs) return askClubs(first, last, came);
    askHitters(first, last, came);
  };
  const auto fillRow = [this](Node& row, int rank) {
    // Ranks start at 1, so rank 11 is read from index 10. This holds only while pages are appended
    // in order and without gaps.
    const auto place = static_cast<std::size_t>(rank) - 1;
    if (_data.clubs) return fill(row, _clubs[place]);
    fill(row, _hitters[place]);
  };
  bindWidget<PagedList>("main.list", {.ask = ask,
                                      .fill = fillRow,
                                      .fillOwn = {},
                                      .empty = text(data.clubs ? "ClubBoss_NotFallen" : "ClubBoss_NotYet"),
                                      .perPage = 10});
}

void ClubBossRankMediator::askHitters(int first, int last, const Came& came) {
  const auto take = [this, came](const BossDamageRanking& page) {
    // Pages add up: after two full pages of 10 the vector holds 20 entries, and came gets 20, not
    // the size of the last page.
    _hitters.insert(_hitters.end(), page.lb.begin(), page.lb.end());
    child("main.own").setVisible(page.pr.has_value());
    if (page.pr) {
      // _own has to be set before fill, which compares with it to mark the player's row, and
      // before came, after which the list's rows can be filled.
      _own = page.pr->rid;
      fill(child("main.own"), *page.pr);
    }
    came(static_cast<int>(_hitters.size()));
  };
  // On failure came gets an empty value and the entries collected so far stay.
  get<ClubService>().ask(kDamageRank, {.pointId = _data.pointId, .start = first, .end = last}, bind(take),
                         bind([came] { came({}); }));
}

void ClubBossRankMediator::askClubs(int first, int last, const Came& came) {
  const auto take = [this, came](const BossDefeatRanking& page) {
    _clubs.insert(_clubs.end(), page.lb.begin(), page.lb.end());
    // Unlike a player's entry, the own club's is part of each answer, so its row is shown without
    // a test.
    _own = page.selfClub.clubId;
    child("main.own").setVisible(true);
    fill(child("main.own"), page.selfClub);
    came(static_cast<int>(_clubs.size()));
  };
  get<ClubService>().ask(kPointPassRank, {.pointId = _data.pointId, .start = first, .end = last}, bind(take),
                         bind([came] { came({}); }));
}

/// The player's own row below the list has a lit surface, the rows of the list a dark one.
Surface ClubBossRankMediator::surfaceOf(const Node& row) const {
  // The comparison is by address, so callers must pass the node itself, not a clone.
  return &row == &child("main.own") ? Surface::Lit : Surface::Night;
}

void ClubBossRankMediator::fill(Node& row, const BossDamageRanking::Hitter& hitter) const {
  showPlace(row.child("Image_rank"), hitter.rank, surfaceOf(row));
  get<IconFactory>().showPlayer(row.child("Panel_Icon"), hitter.headImg, hitter.headFrame);
  row.child<Label>("Text_name").setText(hitter.nickname);
  row.child<Label>("Text_out").setText(GameStyle::amountText(static_cast<std::int64_t>(hitter.dps)));
  // find may return null, as a row need not have this mark.
  if (Node* mine = row.find("Image_mySelf")) mine->setVisible(hitter.rid == _own);
}

void ClubBossRankMediator::fill(Node& row, const BossDefeatRanking::ClubRow& club) const {
  showPlace(row.child("Image_rank"), club.rank, surfaceOf(row));
  Node& emblem = row.child("Panel_Icon");
  // The own row is filled again with each page, so the old emblem must go before a new one is
  // added.
  emblem.removeChildren();
  emblem.make<Sprite>(Pictures::icon(club.headImg, 54)).setPosition(emblem.size().width / 2, emblem.size().height / 2);
  row.child<Label>("Text_name").setText(club.clubName);
  // A club without a time has not defeated the boss. Otherwise ts is cut from milliseconds to
  // whole seconds: 90500 becomes 90.
  row.child<Label>("Text_out")
      .setText(club.ts ? TimeUtil::localDate(dates::kSecond, *club.ts / 1000) : text("ClubBoss_NotFallen"));
  if (Node* mine = row.find("Image_mySelf")) mine->setVisible(club.clubId == _own);
}

}  // namespace qel
