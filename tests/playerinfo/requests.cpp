/*
 * Gives HonestRequests one sample JSON body for each of four player requests, built as a constant
 * before the tests run.
 */
#include "protocol/playerinfo.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::playerinfo;

const HonestRequests kRequests({
    {kPlayerInfo, R"({"rid": "n1_1", "showType": ""})"},
    {kCompareTeams, R"({"rid": "n1_1", "type": "common"})"},
    {kPlayerHero, R"({"rid": "2_1", "heroId": "H002", "type": "common"})"},
    {kPraisePlayer, R"({"rid": "2_1"})"},
});

}  // namespace
}  // namespace qel
