/*
 * Builds a constant list of sample shop requests with JSON bodies, where only kShopAutoSell is
 * marked kRefused.
 */
#include "protocol/shop.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::shop;

const HonestRequests kRequests({
    {kShopBuy, R"({"shopId": "Shop1", "positionId": "2", "amount": 1, "goodsId": "Shop1_2"})"},
    {kShopRefresh, R"({"shopId": "Shop1"})"},
    {kShopAutoSell, "{}", kRefused},
});

}  // namespace
}  // namespace qel
