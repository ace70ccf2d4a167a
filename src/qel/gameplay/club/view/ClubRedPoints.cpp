#include "qel/gameplay/club/view/ClubRedPoints.h"

#include <algorithm>
#include <array>

#include "qel/gameplay/club/ClubArenaSystem.h"
#include "qel/gameplay/club/controller/ClubBossSystem.h"
#include "qel/gameplay/club/model/ClubTolvek.h"
#include "qel/gameplay/minigame/api.h"

namespace qel {

std::span<const ClubRedPoint> clubRedPoints() {
  static constexpr ClubRedPoint kCalls[] = {
      {"members.plaque", [](Client& client) { return client.get<ClubSystem>().hasApplicants(); }},
      {"donate.plaque", [](Client& client) { return client.get<ClubSystem>().getClub().getCurDonateCount() > 0; }},
      {"giant.plaque",
       [](Client& client) {
         const auto& giants = client.get<ClubBossSystem>();
         return giants.getRedPointSta() || giants.isVisibleCondition();
       }},
      {"games.plaque",
       [](Client& client) {
         const auto& games = client.get<MiniGameSystem>();
         return std::ranges::any_of(
             std::array{MiniGameType::kPlaneWar, MiniGameType::kJump},
             [&](std::string_view type) { return games.hasSomethingNew(type) || games.hasPrizeToGet(type); });
       }},
      {"derby.plaque", [](Client& client) { return client.get<ClubArenaSystem>().hasRedPoint(); }},
      {"kettle", [](Client& client) { return client.get<ClubSystem>().kettleWhistles(); }},
      {"trunk.plaque", [](Client& client) { return ClubTolvek(client.world()).isTodayNotPlayed(); }}};
  return kCalls;
}

bool hasClubCalls(Client& client) {
  return client.get<ClubSystem>().getHasJoinClub() &&
         std::ranges::any_of(clubRedPoints(), [&client](const ClubRedPoint& call) { return call.waits(client); });
}

}  // namespace qel
