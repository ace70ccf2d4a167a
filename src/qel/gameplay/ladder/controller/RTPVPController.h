#pragma once

#include <functional>
#include <memory>
#include <string>

#include "qel/battle/interactor/LiveFeed.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/ladder/api.h"
#include "qel/gameplay/ladder/service/RTPVPService.h"

namespace qel {

class RTPVPBattleSession;

/// A live fight of any mode: connects to the battle server, receives its frames, and sends the player's taps.
class RTPVPController : public Actor {
 public:
  explicit RTPVPController(Client& client);

  /// An address of "" and the port 0 are the game's own server. EVT_RTPVP_CONN_SUCC follows, or EVT_RTPVP_CONN_FAIL.
  void enterRTPVP(const std::string& address, int port, const std::string& roomId, const Value& battleData,
                  std::string_view type);
  void connectSucc();
  /// Gives up the match, whatever its step.
  void leave();
  /// Asks for the whole fight again, after a lost connection or a restart. `gone` runs when there is none any more.
  void comeBack(std::function<void()> gone);

  /// Shows the fight on a screen of its own. `seen` runs when the player has seen the end. An end without a reason
  /// means that the fight was over before the player came back.
  void show(const RTPVPMatch& match, std::function<void(const BattleEnd&)> seen);

  // --- for the screen of the fight
  std::shared_ptr<LiveFeed> getFeed() const { return _feed; }
  void sendTap(int at, int id, const BattleInput& input);
  void sendSignOfLife(int frame, double check);
  /// Sends an emoji to the rival: a row of "Emoji".
  void sendEmoji(const std::string& id);

 private:
  void onMatch(const Value& told);
  void onFrames(LiveFrames frames);
  std::shared_ptr<RTPVPBattleSession> fetchBattleData(const RTPVPMatch& match);

  RTPVPService& _service = get<RTPVPService>();
  std::string _roomId, _type;
  Value _battleData;
  // Delays the answer to enterRTPVP() until the next frame.
  Connection _reaching;
  std::shared_ptr<LiveFeed> _feed = std::make_shared<LiveFeed>();
  // The client has asked for frames that were lost, and waits for the answer.
  bool _asking = false;
};

inline constexpr View<BattlePlay> kRtpvpBattleView{"rtpvpBattle"};

}  // namespace qel
