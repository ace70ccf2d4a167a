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

/// The live fight of whatever mode: goes to the battle server, takes what it says, and brings the player's taps there.
class RTPVPController : public Actor {
 public:
  explicit RTPVPController(Client& client);

  /// An address of "" and the port 0 are the game's own server. EVT_RTPVP_CONN_SUCC follows, or EVT_RTPVP_CONN_FAIL.
  void enterRTPVP(const std::string& address, int port, const std::string& roomId, const Value& battleData,
                  std::string_view type);
  void connectSucc();
  /// Gives up, wherever the match is.
  void leave();
  /// Somebody who has lost the fight from sight asks for all of it. `gone` runs when there is none any more.
  void comeBack(std::function<void()> gone);

  /// Shows the fight on a stage of its own, and calls back when its end has been seen. An end without a reason was
  /// missed: the fight was over before the player had found his way back.
  void show(const RTPVPMatch& match, std::function<void(const BattleEnd&)> seen);

  // --- for the stage
  std::shared_ptr<LiveFeed> getFeed() const { return _feed; }
  void sendTap(int at, int id, const BattleInput& input);
  void sendHere(int frame, double check);
  /// A row of "Emoji", to the rival.
  void sendEmoji(const std::string& id);

 private:
  void takeMatch(const Value& told);
  void takeFrames(LiveFrames frames);
  std::shared_ptr<RTPVPBattleSession> fetchBattleData(const RTPVPMatch& match);

  RTPVPService& _service = get<RTPVPService>();
  std::string _roomId, _type;
  Value _battleData;
  // The battle server, until the next frame says whether that went well.
  Connection _reaching;
  std::shared_ptr<LiveFeed> _feed = std::make_shared<LiveFeed>();
  // For frames that were lost.
  bool _asking = false;
};

inline constexpr View<BattlePlay> kRtpvpBattleView{"rtpvpBattle"};

}  // namespace qel
