#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "qel/base/Actor.h"
#include "sdk/Sdk.h"

namespace qel {

/// The kinds of posters that players can share, rows of "ShareConfig".
struct ShareId {
  static constexpr const char *kMonthSignIn = "Share1", *kHomeTeam = "Share2", *kCombatRank = "Share6",
                              *kHero = "Share8", *kNewHero = "Share9";
};

/// Opens a poster of a hero or of the main team, which can be saved as a picture.
struct SharePoster {
  // `heroId` is "" for a poster of the main team.
  std::string shareId = ShareId::kHomeTeam, heroId;
  bool isNewHero = false;
  // The number in the poster's text: a rank, or days.
  int number = 0;
  FIELDS(shareId, heroId, isNewHero, number)
};
inline constexpr View<SharePoster> kShareMonthSignInView{"shareMonthSignInView"};
inline constexpr View<SharePoster> kShareCombatRankView{"shareCombatRankView"};
inline constexpr View<SharePoster> kShareHeroView{"shareHeroView"};
inline constexpr View<SharePoster> kShareHomeTeamView{"shareHomeTeamView"};

/// Shares pictures and texts with other apps, one at a time, and requests the reward for it. Without a publisher's SDK
/// the picture is only saved on the device.
class ShareSystem : public Actor {
 public:
  explicit ShareSystem(Client& client);

  struct UserData {
    std::string title, msg, screenShotFilepath;
  };
  struct Shared {
    std::string errorCode, message, shareId, screenShotPath;
    UserData userData;
    bool succeeded() const { return errorCode == "shareSuccess"; }
  };
  using GotId = std::function<void(const std::string& shareId)>;
  using Done = std::function<void(const Shared& shared)>;

  /// `channelId` is a row of "ShareChannel".
  void share(const std::string& channelId, const UserData& userData, GotId gotId, Done done);
  /// Whether a button should offer such a poster, because the player has a rare hero or a complete team to show.
  bool isOffered(std::string_view kind, std::string_view heroId = {}) const;
  /// Opens a poster; does nothing for a kind without one.
  void openShareView(const std::string& kind, SharePoster poster = {});
  bool isMatchedPlatform(const std::string& channelId) const;
  /// Requests the reward for sharing. `done` is only called if there was one left to get.
  void requestGetShareReward(const std::string& kind, std::function<void(const Value& data)> done);

 private:
  void initShareSystem();
  void onShareToSdk(const SdkShareEnd& end);
  /// Whether another share can begin. A share that never ended is forgotten after kShareTimeout.
  bool canShare();
  std::string source() const;

  struct Info {
    Done handler;
    UserData userData;
  };
  // The shares that have not ended, by share id.
  std::map<std::string, Info> _infos;
  bool _sharing = false;
  // Server seconds when the last share began.
  std::int64_t _lastStart = 0;
};

}  // namespace qel
