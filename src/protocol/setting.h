#pragma once

#include <string>
#include <vector>

#include "protocol/Ask.h"

namespace qel {
struct Reward;
}

/// What client and server say to each other about the player's looks, gift codes and complaints.
///
///   player.headImg, player.headFrame              what they wear
///   player.playerBackground                       what the foyer looks out on
///   player.hasHeadImg, player.headFrames {id: 1}  what they have won
///   player.hasPlayerBackground {id: 1}            places that are open to them before their time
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
struct Outlook {
  // A row of "HomeBackground"
  std::string playerBackground;
  FIELDS(playerBackground)
};
inline constexpr Ask<Outlook> kChangeBackground{10906};

struct Complaint {
  std::string question;
  FIELDS(question)
};
inline constexpr Ask<Complaint> kBugFeedback{10903};

struct GiftCode {
  std::string content;
  FIELDS(content)
};
/// The outcome comes as a push.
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

/// {status, rewards, frameId}: what became of a gift code. The player's data has changed by then.
inline constexpr int kPushCodeOutcome = 1090;

enum CodeStatus : int {
  kCodeGood = 0,
  kCodeUsed = 20007,
  // By as many as it was for.
  kCodeUsedUp = 19999,
  // It counted for a time.
  kCodePassed = 20006,
  kCodeUnknown = 20010,
};

}  // namespace qel::protocol::setting
