// Damaged requests in the middle of each mode, where the server accepts other requests than at home.
#include <gtest/gtest.h>

#include "common/File.h"
#include "common/Log.h"
#include "fuzz/Fuzz.h"
#include "protocol/Frame.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "support/ExperiencedPlayer.h"
#include "support/SourceFolder.h"

namespace qel {
namespace {

/// Sends damaged copies of each request right before the player's own one. The server can't store meanwhile and so
/// undoes their effects, and the player goes on as if nothing had happened.
class Intruder {
 public:
  Intruder(GameServer& server, Fuzz& fuzz)
      : _server(server),
        _fuzz(fuzz),
        _asked(server.asked().connect([this](const PlayerData& player, int opcode, const Value& params) {
          if (!_busy && opcode != kRequestPlayerInfo) intrude(player.roleId(), opcode, params);
        })),
        _storing(server.beforeStoring().connect([this] {
          if (_busy) throw std::runtime_error("nothing of this stays");
        })) {}

 private:
  void intrude(const std::string& role, int opcode, const Value& params) {
    constexpr int kTimes = 20;
    // Restored afterwards, so that the player's own request gets the same random numbers.
    const GeneralRandom chance = _server.world().random();
    _busy = true;
    for (int i = 0; i < kTimes; ++i) {
      const Value other = _fuzz.damaged(params);
      Fuzz::noteTried(role + " asks " + std::to_string(opcode) + " " + writeJson(other));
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

/// The environment variable QEL_SEED chooses the mode with which it begins.
TEST(FuzzModes, SurviveDamagedRequests) {
  Log::setSink([](auto, auto, auto) {});
  Fuzz fuzz;
  std::vector<std::string> tours = listFolder(QEL_SOURCE_FOLDER "/tests/modes");
  std::erase_if(tours, [](const std::string& file) { return !file.ends_with(".json"); });
  while (fuzz.hasTime()) {
    ExperiencedPlayer player;
    player.open("homeView").run(1);
    // Close what opens by itself at home, because it would hold up every tour at its first step.
    for (int i = 0; i < 9 && player.viewName() != "homeView"; ++i) {
      player.client().scene().popups().closeAllPopups();
      player.run(1);
    }
    const Intruder intruder(player.server(), fuzz);
    try {
      player.tour(QEL_SOURCE_FOLDER "/tests/modes/" + fuzz.pick(tours));
    } catch (const std::exception&) {
      // The tours are not made for a player who has everything, so a step may fail.
    }
  }
  Log::setSink({});
}

}  // namespace
}  // namespace qel
