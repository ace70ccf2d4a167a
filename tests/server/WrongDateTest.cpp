// A device's clock is wrong now and then. Whatever that began ends when it is right again.
#include <map>

#include "TestServer.h"
#include "common/Log.h"
#include "protocol/arena.h"
#include "protocol/campwar.h"
#include "protocol/shop.h"
#include "support/HonestRequests.h"

namespace qel {
namespace {

class WrongDate : public TestServer {
 protected:
  /// What the server says to everything that can be asked, by the request.
  std::map<std::string, std::int64_t> askEverything() {
    ask(kRequestPlayerInfo);
    server->poll();
    std::map<std::string, std::int64_t> answers;
    for (const HonestRequests* feature : HonestRequests::all()) {
      change(kAnn, [&](PlayerData& data) {
        data.set("player.level", 80);
        for (const char* currency : {"IR_Diamond", "IR_Gold"})
          data.set(std::string("player.bag.") + currency + ".count", 50'000'000);
        data.set("player.bag.IR_Power.count", 300);
        if (feature->needs.player) feature->needs.player(data);
        if (feature->needs.server) feature->needs.server(server->game());
      });
      for (const HonestRequest& request : feature->requests) {
        clock.advance(1);
        answers[std::to_string(request.opcode) + " " + request.params] = code(request.opcode, request.params);
      }
    }
    return answers;
  }
  /// A day after somebody has played `daysAhead` of the real date.
  std::map<std::string, std::int64_t> nextDayAfter(double daysAhead) {
    start();
    winCampaign(kBob);
    winCampaign();
    askEverything();
    clock.advance(daysAhead * 86400);
    askEverything();
    clock.advance((1 - daysAhead) * 86400);
    return askEverything();
  }
};

TEST_F(WrongDate, LeavesNoDoorShut) {
  Log::setSink([](auto, auto, auto) {});
  const ManualClock begun = clock;
  const auto rightDate = nextDayAfter(0);
  clock = begun;
  for (const auto& [request, answer] : nextDayAfter(31)) {
    // Whom one has met, where an army stands and what a shop has drawn is another matter.
    constexpr int kByChance[] = {protocol::arena::kArenaRevenge,  protocol::arena::kGetAllOnekeyStronger,
                                 protocol::campwar::kTeamGoMarch, protocol::campwar::kQueryTakeAwayTeam,
                                 protocol::campwar::kHpCure,      protocol::shop::kShopBuy};
    if (std::ranges::find(kByChance, std::stoi(request)) == std::end(kByChance))
      EXPECT_EQ(answer, rightDate.at(request)) << request.substr(0, 200);
  }
  Log::setSink({});
}

}  // namespace
}  // namespace qel
