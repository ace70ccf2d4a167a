#include "protocol/minigame.h"

#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::minigame;

/// A play of hop that began a minute ago, of somebody who has been far.
void prepare(PlayerData& ann) {
  const std::int64_t began = ann.world().serverMillis() - 60'000;
  ann.secret("minigame") =
      Value::map({{"open", Value::map({{"game", "ClubGame_Jump"}, {"seed", 5}, {"began", began}})}});
  ann.set(kClubGames + "ClubGame_Jump.historyHighStage", 45);
}

const HonestRequests kRequests(
    {
        {kInfo, R"({"game": "ClubGame_Jump"})"},
        {kFinish, R"({"game": "ClubGame_Jump", "params": {"score": 600, "isWin": false, "floor": 20}})"},
        {kStart, R"({"game": "ClubGame_Jump"})"},
        {kSweep, R"({"game": "ClubGame_Jump"})"},
        {kBuyTimes, R"({"game": "ClubGame_Jump"})"},
        {kCustom, R"({"game": "ClubGame_Jump", "params": {"op": "sweepBest"}})"},
        {kRanks, R"({"game": "ClubGame_Jump", "start": 1, "end": 20})"},
    },
    {.player = prepare});

}  // namespace
}  // namespace qel
