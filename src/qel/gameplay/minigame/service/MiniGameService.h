#pragma once

#include "protocol/minigame.h"
#include "qel/base/Service.h"

namespace qel {

/// The requests of the games that are always there, and of those on the way of the campaign. protocol/minigame.h says
/// what each takes and gives.
class MiniGameService : public Service {
 public:
  using Service::Service;
  void getClubGameInfo(Value params, Answered answered, Waiting waiting) {
    send(protocol::minigame::kInfo, std::move(params), std::move(answered), {}, waiting);
  }
  void getClubGameSweep(Value params, Answered answered) { ask(protocol::minigame::kSweep, params, answered); }
  void requestClubGameStart(Value params, Answered answered, Failed failed = {}) {
    ask(protocol::minigame::kStart, params, answered, failed);
  }
  void requestClubGameFinish(Value params, Answered answered, Failed failed = {}) {
    ask(protocol::minigame::kFinish, params, answered, failed);
  }
  void requestClubGameBuyTimes(Value params, Answered answered) {
    ask(protocol::minigame::kBuyTimes, params, answered);
  }
  void requestClubGameCustom(Value params, Answered answered) { ask(protocol::minigame::kCustom, params, answered); }
  void requestClubGameRankData(Value params, Answered answered) { ask(protocol::minigame::kRanks, params, answered); }
  void requestEnterMiniGame(Value params, Answered answered, Failed failed) {
    ask(protocol::minigame::kEnterMiniGame, params, answered, failed);
  }
  void requestFinishMiniGame(Value params, Answered answered, Failed failed) {
    ask(protocol::minigame::kFinishMiniGame, params, answered, failed);
  }

 private:
  void ask(int opcode, Value& params, Answered& answered, Failed failed = {}) {
    send(opcode, std::move(params), std::move(answered), std::move(failed));
  }
};

}  // namespace qel
