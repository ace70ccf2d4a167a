#include "protocol/minigame.h"
#include "protocol/pairs.h"
#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::minigame;

/// Somebody who has been far at hop.
void prepare(PlayerData& ann) { ann.set(kClubGames + "ClubGame_Jump.historyHighStage", 45); }

/// A play of it began a minute ago, whatever has been begun since.
void openPlay(Server& server) {
  PlayerData& ann = *server.player("1_1");
  const std::int64_t began = ann.world().serverMillis() - 60'000;
  ann.secret("minigame") =
      Value::map({{"open", Value::map({{"game", "ClubGame_Jump"}, {"seed", 5}, {"began", began}})}});
}

const HonestRequests kRequests(
    {
        {kInfo, R"({"game": "ClubGame_Jump"})"},
        {kFinish, R"({"game": "ClubGame_Jump", "params": {"score": 600, "isWin": false, "floor": 20}})"},
        {kStart, R"({"game": "ClubGame_Jump"})"},
        {kSweep, R"({"game": "ClubGame_Jump"})"},
        {kBuyTimes, R"({"game": "ClubGame_Jump"})"},
        {kCustom, R"({"game": "ClubGame_Jump", "params": {"op": "sweepBest"}})"},
        {kCircusRank, R"({"activityId": "Act_Hoops", "start": 1, "end": 1})"},
        {kCircusResult, R"({"activityId": "Act_Hoops", "score": 500, "ended": false})", kRefused},
        {protocol::pairs::kPick, R"({"cardType": "red"})"},
        {kRanks, R"({"game": "ClubGame_Jump", "start": 1, "end": 20})"},
    },
    {.player = prepare, .server = openPlay});

}  // namespace
}  // namespace qel
