/*
 * Pairs furniture nodes of the clubhouse with tests for something that waits there, and tells
 * whether any of these tests holds. The single table serves both uses, so a new entry also counts
 * for hasClubRedPoint().
 */
#include "qel/gameplay/club/view/ClubRedPoints.h"

#include <algorithm>
#include <array>

#include "qel/gameplay/club/ClubArenaSystem.h"
#include "qel/gameplay/club/controller/ClubBossSystem.h"
#include "qel/gameplay/club/model/ClubTolvek.h"
#include "qel/gameplay/minigame/api.h"

namespace qel {

std::span<const ClubRedPoint> clubRedPoints() {
  // The lambdas capture nothing and so convert to plain function pointers. The table is static,
  // which keeps the returned span valid after the call.
  static constexpr ClubRedPoint kRedPoints[] = {
      {"members.plaque", [](Client& client) { return client.get<ClubSystem>().hasApplicants(); }},
      {"donate.plaque", [](Client& client) { return client.get<ClubSystem>().getClub().getCurDonateCount() > 0; }},
      {"giant.plaque",
       [](Client& client) {
         const auto& bosses = client.get<ClubBossSystem>();
         return bosses.getRedPointSta() || bosses.isVisibleCondition();
       }},
      {"games.plaque",
       [](Client& client) {
         const auto& games = client.get<MiniGameSystem>();
         return std::ranges::any_of(
             std::array{MiniGameType::kPlaneWar, MiniGameType::kJump},
             [&](std::string_view type) { return games.hasSomethingNew(type) || games.hasPrizeToGet(type); });
       }},
      {"derby.plaque", [](Client& client) { return client.get<ClubArenaSystem>().hasRedPoint(); }},
      {"kettle", [](Client& client) { return client.get<ClubSystem>().hasDailyGift(); }},
      {"trunk.plaque", [](Client& client) { return ClubTolvek(client.world()).isTodayNotPlayed(); }}};
  return kRedPoints;
}

bool hasClubRedPoint(Client& client) {
  // Membership comes first, so no test runs for a player without a club. After that the search
  // stops at the first test that holds.
  return client.get<ClubSystem>().getHasJoinClub() &&
         std::ranges::any_of(clubRedPoints(),
                             [&client](const ClubRedPoint& redPoint) { return redPoint.waits(client); });
}

}  // namespace qel
