// What strangers may send in the middle of a mode, where other things are allowed than at home.
#include <gtest/gtest.h>

#include "common/File.h"
#include "common/Log.h"
#include "fuzz/Fuzz.h"
#include "protocol/Frame.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "support/GrownUp.h"
#include "support/SourceFolder.h"

namespace qel {
namespace {

/// Asks damaged requests before each one that a player makes. A server that can't store undoes what they did, so the
/// player goes on as if nothing had been.
class Intruder {
 public:
  Intruder(GameServer& server, Fuzz& fuzz)
      : _server(server),
        _fuzz(fuzz),
        _asked(server.asked().connect([this](const PlayerData& player, int opcode, const Value& params) {
          if (!_busy && opcode != kRequestPlayerInfo) intrude(player.roleId(), opcode, params);
        })),
        _storing(server.storing().connect([this] {
          if (_busy) throw std::runtime_error("nothing of this stays");
        })) {}

 private:
  void intrude(const std::string& role, int opcode, const Value& params) {
    constexpr int kTimes = 20;
    // What follows draws what it would have drawn.
    const GeneralRandom chance = _server.world().random();
    _busy = true;
    for (int i = 0; i < kTimes; ++i) {
      const Value other = _fuzz.damaged(params);
      Fuzz::tries(role + " asks " + std::to_string(opcode) + " " + writeJson(other));
      _server.request(role, opcode, other);
    }
    _busy = false;
    _server.world().random() = chance;
  }

  GameServer& _server;
  Fuzz& _fuzz;
  bool _busy = false;
  const Connection _asked, _storing;
};

/// QEL_SEED says with which mode it begins.
TEST(FuzzModes, GoOnWhateverIsSentMeanwhile) {
  Log::setSink([](auto, auto, auto) {});
  Fuzz fuzz;
  std::vector<std::string> tours = listFolder(QEL_SOURCE_FOLDER "/tests/modes");
  std::erase_if(tours, [](const std::string& file) { return !file.ends_with(".json"); });
  while (fuzz.goesOn()) {
    GrownUp player;
    player.open("homeView").run(1);
    // Whatever greets her there would keep every tour from its first step.
    for (int i = 0; i < 9 && player.viewName() != "homeView"; ++i) {
      player.client().scene().popups().closeAllPopups();
      player.run(1);
    }
    const Intruder intruder(player.server(), fuzz);
    try {
      player.tour(QEL_SOURCE_FOLDER "/tests/modes/" + fuzz.of(tours));
    } catch (const std::exception&) {
      // A tour knows no player who has everything already, and may miss a step.
    }
  }
  Log::setSink({});
}

}  // namespace
}  // namespace qel
