/*
 * Supplies one well-formed request for each friend opcode listed here, together with the stored
 * data that the requests refer to. The three functions are handed to `kRequests` as its needs.
 * Code such as `GrownServer` runs the player and server ones before it sends anything, so an id in
 * a request must match what they store.
 */
#include "protocol/friends.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::friends;

void prepare(PlayerData& ann) {
  // Replaces the whole friends record. 2_1 is the friend named by the gift and remark requests,
  // and n2_1 the applicant whom kAnswerApply accepts.
  ann.secret("friends") = json(R"({"friends": {"2_1": {"close": 1, "got": true}}, "applies": {"n2_1": {}}})");
}

void prepareServer(Server& server) {
  // The other half of the friendship, so that both sides list each other.
  server.player("2_1")->secret("friends") = json(R"({"friends": {"1_1": {"close": 1}}})");
}

/// Gives Ann some neighbours as friends.
void befriendNeighbours(Server& server) {
  // This assignment overwrites what `prepare` stored, so friend 2_1 and applicant n2_1 are
  // repeated here. The record of n52_1 is left empty on purpose of variety: it has neither `close`
  // nor `got`.
  server.player("1_1")->secret("friends") =
      json(R"({"friends": {"2_1": {"close": 1, "got": true}, "n5_1": {"close": 12}, "n12_1": {"close": 5, "got": true},
               "n31_1": {"close": 3}, "n44_1": {"close": 2}, "n52_1": {}}, "applies": {"n2_1": {}, "n8_1": {}}})");
}

const HonestRequests kRequests(
    {
        {kFriendList, "{}"},
        {kFindFriends, R"({"name": "Kettle"})"},
        {kApplyFriend, R"({"rid": "n1_1", "message": "Hello!"})"},
        {kAnswerApply, R"({"rid": "n2_1", "yes": true})"},
        {kGiveGifts, R"({"rids": ["2_1"]})"},
        {kTakeGifts, R"({"rids": ["2_1"]})"},
        {kFriendRemark, R"({"rid": "2_1", "remark": "Bobby"})"},
        {kRemoveFriend, R"({"rid": "n2_1"})"},
        {kAddToBlackList, R"({"rid": "n3_1"})"},
        {kLeaveBlackList, R"({"rid": "n3_1"})"},
        {kBlackListPage, R"({"start": 1, "count": 20})"},
        {kSimpleFriendInfo, R"({"rid": "2_1"})"},
        {kFriendPk, R"({"rid": "n1_1"})"},
    },
    {.player = prepare, .server = prepareServer, .screens = befriendNeighbours});

}  // namespace
}  // namespace qel
