/*
 * Lists sample requests for the chess and hands them to HonestRequests with prepare, which writes
 * a run in progress and the cards that the bodies use.
 */
#include "protocol/autochess.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::autochess;

void prepare(PlayerData& ann) {
  // pieces has 12 places, of which 0 and 7 are taken. Selling names place 0, and buying takes the
  // first of the three bottles in the shop.
  ann.set(kRun, json(R"({"stageId": 2, "challengeTimes": 1, "coins": 15, "level": 1, "isLock": 0,
          "shop": ["AutoChessH019_1", "AutoChessH002_1", "AutoChessH011_1"], "count": 4, "beaten": 3,
          "pieces": [{"id": "AutoChessH014_1"}, {}, {}, {}, {}, {}, {}, {"id": "AutoChessH012_2"}, {}, {}, {}, {}]})"));
  // Exactly the three materials of kComposeCard: two copies of AutoChessH012_2 and one of
  // AutoChessH026_2, each of quality 1.
  ann.set(kCards, json(R"({"AutoChessH012_2": {"1": 2}, "AutoChessH026_2": {"1": 1}})"));
}

const HonestRequests kRequests(
    {
        {kFlopCard, "{}"},
        {kBuyFightCard, R"({"cardIndex": 0})"},
        {kJoinFightCard, R"({"cardIndex": 0})"},
        {kSellFightCard, R"({"cardIndex": "0"})"},
        {kLevelupShop, "{}"},
        {kRefreshShop, "{}"},
        {kLockShop, R"({"isLock": 1})"},
        {kRefreshAllData, "{}"},
        {kFinishAccounts, "{}"},
        {kComposeCard, R"({"cardId": "AutoChessH012_2", "quality": 2, "materials": {
            "1": {"consumeCardId": "AutoChessH012_2", "consumeCardQuality": 1},
            "2": {"consumeCardId": "AutoChessH012_2", "consumeCardQuality": 1},
            "3": {"consumeCardId": "AutoChessH026_2", "consumeCardQuality": 1}}})"},
    },
    {.player = prepare});

}  // namespace
}  // namespace qel
