#pragma once

#include <string>
#include <vector>

#include "protocol/Ask.h"

namespace qel {
struct Reward;
}

/// What client and server say to each other about the player's looks, gift codes and complaints.
///
///   player.headImg, player.headFrame              the portrait and the frame that others see
///   player.playerBackground                       the background of the home screen
///   player.hasHeadImg, player.headFrames {id: 1}  portraits and frames that the player has won
///   player.hasPlayerBackground {id: 1}            backgrounds that the player can use before they are unlocked
///   player.bonusRewardInfo.giftedId {box: 1}      gift boxes that were opened
namespace qel::protocol::setting {

struct Head {
  // A row of "PlayerHead"
  std::string headImg;
  FIELDS(headImg)
};
inline constexpr Ask<Head> kChangeHeadImg{10901};
struct HeadFrame {
  // A row of "Frame"
  std::string headFrame;
  FIELDS(headFrame)
};
inline constexpr Ask<HeadFrame> kChangeHeadFrame{10902};
struct HomeScreen {
  // A row of "HomeBackground"
  std::string playerBackground;
  FIELDS(playerBackground)
};
inline constexpr Ask<HomeScreen> kChangeBackground{10906};

struct Complaint {
  std::string question;
  FIELDS(question)
};
inline constexpr Ask<Complaint> kBugFeedback{10903};

struct GiftCode {
  std::string content;
  FIELDS(content)
};
/// The result comes as a kPushCodeOutcome.
inline constexpr Ask<GiftCode> kExchangeCode{10904};

struct GiftBox {
  std::string mythGiftId;
  FIELDS(mythGiftId)
};
struct OpenedBox {
  Written<std::vector<Reward>> rewards;
  FIELDS(rewards)
};
inline constexpr Ask<GiftBox, OpenedBox> kOpenGiftBox{10905};

/// The result of a gift code: {status: a CodeStatus, rewards, frameId}. The player's data has changed by then.
inline constexpr int kPushCodeOutcome = 1090;

enum CodeStatus : int {
  kCodeGood = 0,
  kCodeUsed = 20007,
  // As many players as the code was made for have used it.
  kCodeUsedUp = 19999,
  // The code has expired.
  kCodePassed = 20006,
  kCodeUnknown = 20010,
};

}  // namespace qel::protocol::setting
