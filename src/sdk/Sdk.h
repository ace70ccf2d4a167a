#pragma once

#include <functional>
#include <string>

#include "common/Value.h"
#include "qel/base/Actor.h"

namespace qel {

/// What a publisher's account service reports. `errorCode` is "loginSuccess" or "switchAccountSuccess" when it went
/// well.
struct SdkResult {
  std::string errorCode;
  std::string message;
  bool succeeded() const { return errorCode == "loginSuccess" || errorCode == "switchAccountSuccess"; }
};
inline constexpr Event<SdkResult> EVT_LOGIN{"EVT_LOGIN"};
inline constexpr Event<SdkResult> EVT_SWITCH_ACCOUNT{"EVT_SWITCH_ACCOUNT"};
inline constexpr Event<SdkResult> EVT_LOG_OUT{"EVT_LOG_OUT"};

/// A picture and some words to be shared in another app.
struct SdkShare {
  // A row of "ShareChannel"
  std::string shareType;
  std::string title, msg, picture;
  std::string serverName, serverId, roleId, roleName;
  Value shareSdkParam;
  /// Called once with the share's id, which comes again with EVT_SHARE when sharing has ended.
  std::function<void(const std::string& shareId)> getShareIdFunc;
};
struct SdkShareEnd {
  std::string errorCode, shareId, message;
};
inline constexpr Event<SdkShareEnd> EVT_SHARE{"EVT_SHARE"};

/// The bridge to a publisher's accounts. In a build without a publisher getSdkSource() is empty, and players type a
/// name instead.
class Sdk : public Actor {
 public:
  /// What a distribution channel can do. Functions that the channel lacks are empty.
  struct Channel {
    std::string source, vendor;
    /// The results of these three come back through onLogin, onSwitchAccount and onLogOut.
    std::function<void()> login, switchAccount, logOut;
    /// What the login service needs to know the account.
    std::function<Value()> globalData;
    std::function<void(const Value& report)> report;
    std::function<void(const SdkShare& post)> share;
    /// Takes money for an order {orderId, price}, then tells the game server. Without it there is only play money.
    std::function<void(const Value& order)> pay;
    /// Whether the channel's shop has a row of "Pay"; without this function it has all.
    std::function<bool(const std::string& payId)> sells;
  };
  /// Called when sharing has ended, before EVT_SHARE.
  using ShareHandler = std::function<void(const SdkShareEnd& end)>;

  using Actor::Actor;
  void setChannel(Channel channel) { _channel = std::move(channel); }

  const std::string& getSdkSource() const { return _channel.source; }
  const std::string& getVendor() const { return _channel.vendor; }
  void setOpenId(std::string openId) { _openId = std::move(openId); }
  /// Empty before the login.
  const std::string& getOpenId() const { return _openId; }
  Value getGlobalData() const { return _channel.globalData ? _channel.globalData() : Value::map(); }

  void login() const { call(_channel.login); }
  void switchAccount() const { call(_channel.switchAccount); }
  void logOut();
  /// How far the player is: "enterServer", "createPlayer".
  void report(const Value& report) const;
  /// Whether the publisher takes real money; otherwise there is only play money.
  bool takesMoney() const { return _channel.pay != nullptr; }
  /// Starts a payment. False when no publisher takes money.
  bool pay(const Value& order) const;
  bool isMatchedPlatform(const std::string& payId) const { return !_channel.sells || _channel.sells(payId); }

  /// True without a publisher, too: the picture simply stays where it was put.
  bool canShare() const { return _channel.share || _channel.source.empty(); }
  void share(const SdkShare& post) const;
  const ShareHandler& getShareHandler() const { return _shareHandler; }
  void setShareHandler(ShareHandler handler) { _shareHandler = std::move(handler); }
  void onShare(const SdkShareEnd& end) const;

  void onLogin(const SdkResult& result) const { dispatch(EVT_LOGIN, result); }
  void onSwitchAccount(const SdkResult& result) const { dispatch(EVT_SWITCH_ACCOUNT, result); }
  void onLogOut(const SdkResult& result) const { dispatch(EVT_LOG_OUT, result); }

 private:
  static void call(const std::function<void()>& operation) {
    if (operation) operation();
  }

  Channel _channel;
  std::string _openId;
  ShareHandler _shareHandler;
};

}  // namespace qel
