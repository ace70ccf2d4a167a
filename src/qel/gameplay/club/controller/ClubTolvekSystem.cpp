/*
 * Handles the club's packs of gems: opening, reopening and finishing them, along with the finders'
 * ranking and the announcements of finds. _tolvek supplies the counts, costs and records by which
 * tryReopenPack() and tryFinish() decide whether to act at once, ask first or refuse.
 * Announcements collect in _announces, whose last entry marks where the next request goes on.
 */
#include "qel/gameplay/club/controller/ClubTolvekSystem.h"

#include <algorithm>
#include <iterator>

#include "common/Fields.h"
#include "protocol/club.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/gameplay/club/service/ClubService.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/ItemTipsView.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/utils/Audio.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

using namespace protocol::club;

namespace {
constexpr const char* kSkip = "ClubTolvek_Skip";
// How many announcements are kept when the screen opens. Older ones are removed.
constexpr std::size_t kMostAnnounces = 100;
}  // namespace

ClubTolvekSystem::ClubTolvekSystem(Client& client) : Actor(client), _tolvek(client.world()) {
  const auto changed = [this](const Value&) { dispatch(EVT_CLUB_TOLVEK_REWARD_CHANGE); };
  keep(world().get<PlayerSync>().onChange("playerClub.playerTVInfo", changed));
  // The data can also be removed as a whole, which onChange alone isn't relied on to report. Both
  // cases lead to the same event.
  keep(world().get<PlayerSync>().onDelete("playerClub.playerTVInfo", changed));
}

void ClubTolvekSystem::requestOpenNewPack(Opened opened, std::function<void()> failed) {
  get<ClubService>().ask(kOpenNewPack, {}, bind([this, opened = std::move(opened)](const Written<TolvekPack>& pack) {
                           opened(pack.read());
                           dispatch(EVT_REDPOINT_REFRESH);
                         }),
                         std::move(failed));
}

void ClubTolvekSystem::tryReopenPack(int index, Opened opened) {
  // This check comes before all others, so without reopenings left neither a question nor the view
  // for getting diamonds appears.
  if (_tolvek.getLeaveDiamondReopenCount() < 1) {
    get<Audio>().play("Se_Ty_Error");
    return showTip(text("EightPieceText21"));
  }
  get<Audio>().play("Se_Click_Common_1");
  const auto again = [this, index, opened = std::move(opened)] {
    get<ClubService>().ask(kReopenPack, {.index = index}, bind([this, opened](const Written<TolvekPack>& pack) {
                             dispatch(EVT_CLUB_TOLVEK_REOPEN_SUCC);
                             opened(pack.read());
                           }));
  };
  const std::vector<TolvekPack> packs = _tolvek.getRecordList();
  // Packs count from 1, so index 1 is place 0. An index of 0 wraps round to the largest value,
  // fails the size check below and counts as not the best.
  const auto place = static_cast<std::size_t>(index) - 1;
  const bool best = place < packs.size() && _tolvek.isBest(packs[place]), free = _tolvek.getFreeReopenCount() > 0;
  // A free reopening goes ahead without a question unless it would give up a best pack.
  if (free && !best) return again();
  const std::int64_t cost = _tolvek.getDiamondReopenCost();
  // The balance matters only when the reopening isn't free. With 40 diamonds and a cost of 50, the
  // player is shown where to get more, and no request is sent.
  if (!free && world().get<Bag>().count(CurrencyIdKind::kDiamond) < cost)
    return popup(kSourceView, {.id = std::string(CurrencyIdKind::kDiamond)});
  std::string question = free ? std::string() : text("EightPieceText28", Value::map({{"num", cost}}));
  // With a free reopening the question is empty so far, so only the warning about the best pack
  // appears. Otherwise the warning precedes the price.
  if (best) question = text("TolVek_Best") + " " + question;
  popup(kAlertView, {.title = text("EightPieceText29"), .content = question, .sureBtn = true, .pays = !free},
        [again](const AlertAnswer& answer) {
          if (answer.response == AlertResponse::kOK) again();
        });
}

void ClubTolvekSystem::tryFinish() {
  const int closed = _tolvek.getLeaveOpenCount();
  // With no closed packs left nothing would be lost, so the question is skipped.
  if (closed < 1) return requestFinish();
  popup(kAlertView,
        {.content = text("TolVek_FinishAsk", Value::map({{"num", closed}})),
         .okText = text("TolVek_Finish"),
         .sureBtn = true,
         .cancelBtn = true},
        [this](const AlertAnswer& answer) {
          if (answer.response == AlertResponse::kOK) requestFinish();
        });
}

void ClubTolvekSystem::requestFinish() {
  get<ClubService>().ask(kTolvekFinish, {}, bind([this](const TakenRewards& got) {
                           popup(kGetRewardView, {.rewards = got.rewards.read()});
                         }));
}

void ClubTolvekSystem::requestGetAnnounce(bool first) {
  // Only finds after the last known one are asked for, which relies on _announces being in order
  // of time. An empty list asks from 0.
  const std::int64_t since = _announces.empty() ? 0 : _announces.back().time;
  const auto take = [this, first](const Finds& finds) {
    // After a broken connection several answers may hold the same finds.
    const std::int64_t last = _announces.empty() ? 0 : _announces.back().time;
    // The limit is read once before copying, so entries added here don't shift it. With 500 as the
    // last time, an answer with 500 and 510 adds only 510.
    std::ranges::copy_if(finds.announces, std::back_inserter(_announces),
                         [last](const Announce& find) { return find.time > last; });
    // Trimming happens only on the screen's first request: 130 entries lose the 30 oldest. The
    // newest stays at the end, so the next request still starts from the right time.
    if (_announces.size() > kMostAnnounces && first)
      _announces.erase(_announces.begin(), _announces.end() - static_cast<std::ptrdiff_t>(kMostAnnounces));
    dispatch(EVT_CLUB_TOLVEK_RECEIVE_ANNOUNCE, {first});
  };
  get<ClubService>().ask(kGetAnnounce, {.since = since}, bind(take), {}, Service::Waiting::Hidden);
}

void ClubTolvekSystem::requestTolvekRank(int first, int last, std::function<void()> came) {
  get<ClubService>().ask(
      kTolvekRank, {.start = first, .end = last}, bind([this, came = std::move(came)](const GemRanking& finders) {
        const Player& player = world().get<Player>();
        _ranks = finders.lb;
        // A player without a place in the ranking gets a record with just his id, name and
        // picture, so _ownRank can be shown either way.
        _ownRank = finders.pr.value_or(
            RankRecord{.rid = player.getRid(), .nickname = player.getNickName(), .headImg = player.getHeadId()});
        came();
      }));
}

bool ClubTolvekSystem::isSkipAnim() const { return client().storage().boolean(kSkip); }
void ClubTolvekSystem::setSkipAnim(bool skip) { client().storage().set(kSkip, skip); }

void ClubTolvekSystem::sortQualityList(std::vector<int>& qualities) { std::ranges::sort(qualities); }

void ClubTolvekSystem::playOpenGemsAudio(int quality) const {
  // Purple and every quality with a higher number share the special sound.
  get<Audio>().play(quality >= static_cast<int>(GemQuality::purple) ? "Se_Alert_Gem" : "Se_Effect_Gem_Break");
}

}  // namespace qel
