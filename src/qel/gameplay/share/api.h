#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "qel/base/Actor.h"
#include "sdk/Sdk.h"

namespace qel {

/// What can be shown to the world outside; rows of "ShareConfig".
struct ShareId {
  static constexpr const char *kMonthSignIn = "Share1", *kHomeTeam = "Share2", *kCombatRank = "Share6",
                              *kHero = "Share8", *kNewHero = "Share9";
};

/// A poster of a hero, or of the main team, to be kept as a picture.
struct SharePoster {
  std::string shareId = ShareId::kHomeTeam, heroId;
  bool isNewHero = false;
  // That its words tell: a rank, or days.
  int number = 0;
  FIELDS(shareId, heroId, isNewHero, number)
};
inline constexpr View<SharePoster> kShareMonthSignInView{"shareMonthSignInView"};
inline constexpr View<SharePoster> kShareCombatRankView{"shareCombatRankView"};
inline constexpr View<SharePoster> kShareHeroView{"shareHeroView"};
inline constexpr View<SharePoster> kShareHomeTeamView{"shareHomeTeamView"};

/// Hands pictures and words to apps outside, one at a time, and asks for what that earns. Without a publisher's own
/// way out the picture stays in the player's folder.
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
  /// Whether there is something worth showing: a rare hero, a whole team. For the buttons that lead to posters.
  bool isOffered(std::string_view kind, std::string_view heroId = {}) const;
  /// Nothing for a kind that has no poster.
  void openShareView(const std::string& kind, SharePoster poster = {});
  bool isMatchedPlatform(const std::string& channelId) const;
  /// Calls back only when there was something left to earn.
  void requestGetShareReward(const std::string& kind, std::function<void(const Value& data)> done);

 private:
  void initShareSystem();
  void onShareToSdk(const SdkShareEnd& end);
  /// One at a time; a share that never ended is forgotten after a while.
  bool canShare();
  std::string source() const;

  struct Info {
    Done handler;
    UserData userData;
  };
  // By share id
  std::map<std::string, Info> _infos;
  bool _sharing = false;
  // s
  std::int64_t _lastStart = 0;
};

}  // namespace qel
