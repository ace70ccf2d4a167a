#include "protocol/minigame.h"
#include "protocol/pairs.h"
#include "server/features/minigame/MiniGames.h"
#include "support/HonestRequests.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

using namespace protocol::minigame;

/// The player has got far in the game Hop, and in the campaign.
void prepare(PlayerData& ann) {
  ann.set(kClubGames + "ClubGame_Jump.historyHighStage", 45);
  wonUpTo("M04P08")(ann);
}

/// Begins plays of a minute ago. Called before each request, so that a result can be reported.
void openPlay(Server& server) {
  PlayerData& ann = *server.player("1_1");
  const std::int64_t began = ann.world().serverMillis() - 60'000;
  ann.secret("minigame") =
      Value::map({{"open", Value::map({{"game", "ClubGame_Jump"}, {"seed", 5}, {"began", began}})}});
  ann.secret("stageGame") = Value::map({{"pointId", "M04G01"}, {"began", began}});
}

/// Gives the player a score in the club's ranking.
void playWell(Server& server) {
  PlayerData& ann = *server.player("1_1");
  ann.set(kClubGames + "ClubGame_Jump.week", rankingMonday(ann.world()));
  ann.set(kClubGames + "ClubGame_Jump.weeklyHighScore", 1240);
}

const HonestRequests kRequests(
    {
        {kInfo, R"({"game": "ClubGame_Jump"})"},
        {kFinish, R"({"game": "ClubGame_Jump", "params": {"score": 600, "isWin": false, "floor": 20}})"},
        {kFinishMiniGame,
         R"({"pointId": "M04G01", "params": {"kills": {}, "hurts": 3, "time": 50000, "isWin": true}})"},
        {kEnterMiniGame, R"({"pointId": "M04G01"})"},
        {kStart, R"({"game": "ClubGame_Jump"})"},
        {kSweep, R"({"game": "ClubGame_Jump"})"},
        {kBuyTimes, R"({"game": "ClubGame_Jump"})"},
        {kCustom, R"({"game": "ClubGame_Jump", "params": {"op": "sweepBest"}})"},
        {kCircusRank, R"({"activityId": "Act_Hoops", "start": 1, "end": 1})"},
        {kCircusResult, R"({"activityId": "Act_Hoops", "score": 500, "ended": false})", kRefused},
        {protocol::pairs::kPick, R"({"cardType": "red"})"},
        {kRanks, R"({"game": "ClubGame_Jump", "start": 1, "end": 20})"},
    },
    {.player = prepare, .server = openPlay, .screens = playWell});

}  // namespace
}  // namespace qel
