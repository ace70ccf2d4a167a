/*
 * Shows a ranking as a list that loads page by page. `_data.evn` decides where the records come
 * from: a club's list is found by the game's type, an activity's list by the activity's id.
 * `PagedList` calls `ask` for missing places, and its cells are then filled from the list that
 * `list` returns.
 */
#include "qel/gameplay/minigame/view/MiniGameRankMediator.h"

#include <limits>

#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "qel/base/Service.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/PagedList.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/gameplay/rank/api.h"

namespace qel {

void MiniGameRankMediator::enterWithData(const ShowMiniGameRank& data) {
  // Stored first, because `list` and all callbacks below read it.
  _data = data;
  const RankList* ranks = list();
  // A club's list begins anew each week.
  if (_data.evn == MiniGameEvn::kClub) setText("main.title.text", text("MiniGame_Rank_Week"));
  bindWidget<PagedList>(
      "main.bg_node",
      {.ask = [this](int first, int last, PagedList::PageLoaded came) { ask(first, last, std::move(came)); },
       .fill =
           [this](Node& cell, int row) {
             // The list is looked up anew for each cell. A place without a record leaves its cell
             // as it is.
             if (const BaseRankRecord* record = list()->getRecordByRank(row)) fill(cell, *record);
           },
       .fillOwn = [this](Node& cell) { return fillOwn(cell); },
       .empty = text(get<ClubSystem>().getHasJoinClub() || _data.evn == MiniGameEvn::kActivity ? "MiniGame_Rank_Empty"
                                                                                               : "MiniGame_NoClub"),
       .held = ranks ? ranks->getRecordCount() : 0,
       .perPage = RankList::kPage,
       .most = _data.rankNum > 0 ? _data.rankNum : std::numeric_limits<int>::max()});
  // Another activity's end, or any while a club's ranking is open, leaves the popup open.
  mapEvent<ActivityEvent>(EVT_ACTIVITY_CLOSE, [this](const ActivityEvent& closed) {
    if (_data.evn == MiniGameEvn::kActivity && closed.activityId == _data.activityId) close();
  });
}

// May return null, so callers test the result before they read counts or the player's own record.
RankList* MiniGameRankMediator::list() const {
  const auto& games = get<MiniGameSystem>();
  return _data.evn == MiniGameEvn::kClub ? games.getClubRankListOjById(_data.type)
                                         : games.getRankListOjById(_data.activityId);
}

// Requests the places from `first` to `last`. `came` gets the number of records held after the
// answer, or nothing when the request failed.
void MiniGameRankMediator::ask(int first, int last, std::function<void(std::optional<int>)> came) {
  auto& games = get<MiniGameSystem>();
  const std::function<void(bool)> answer = bind([this, came = std::move(came)](bool ok) {
    const RankList* ranks = list();
    came(ok && ranks ? std::optional(ranks->getRecordCount()) : std::nullopt);
  });
  if (_data.evn == MiniGameEvn::kActivity)
    return get<RankSystem>().requestSubRankData(protocol::rank::kMiniGame, _data.activityId, first, last, answer);
  // This request answers with the server's value instead of a bool, so success is read from it
  // first.
  if (const BasicClubGame* game = games.getGameByType(_data.type))
    games.requestClubGameRankData(game->getId(), first, last,
                                  [answer](const Value& page) { answer(Service::succeeded(page)); });
}

void MiniGameRankMediator::fill(Node& row, const BaseRankRecord& record) {
  constexpr const char* kDucks[] = {"duckGold", "duckSilver", "duckBronze"};
  const int rank = record.getRank();
  // The places 1 to 3 use the entries 0 to 2; all others, also a missing place, get the blue one.
  if (auto* duck = dynamic_cast<Cutout*>(row.find("duck")))
    duck->setCutout(rank >= 1 && rank <= 3 ? kDucks[rank - 1] : "duckBlue");
  // With `rankNum` 50, place 50 is listed and place 51 isn't, so a text is added to that name.
  // With 0, any place from 1 counts.
  const bool listed = rank >= 1 && (_data.rankNum == 0 || rank <= _data.rankNum);
  row.child<Label>("ranklabel").setText(rank >= 1 ? std::to_string(rank) : "-");
  row.child<Label>("namelabel")
      .setText(listed ? record.getNickName() : record.getNickName() + ": " + text("NinjaJumpText_13"));
  row.child<Label>("highscorelabel").setText(GameStyle::amountText(static_cast<std::int64_t>(record.getScore())));
  // Not every row has this mark, so it is searched for and may be null.
  if (Node* mine = row.find("mine")) mine->setVisible(record.getRid() == world().get<Player>().getRid());
  get<IconFactory>().showPlayer(row.child("iconnode"), record.getHeadId(), record.getHeadFrameId());
}

/// Fills the player's own row. A player without a place has such a row only for games that run as an activity.
bool MiniGameRankMediator::fillOwn(Node& row) {
  const RankList* ranks = list();
  const BaseRankRecord* own = ranks ? ranks->getSelfRecord() : nullptr;
  // In an activity, a record without a place passes this test, and `fill` shows "-" as its place.
  if (!own || (_data.evn == MiniGameEvn::kClub && own->getRank() < 1)) return false;
  fill(row, *own);
  return true;
}

}  // namespace qel
