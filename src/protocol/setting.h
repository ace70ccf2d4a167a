#pragma once

/// What client and server say to each other about the player's looks, gift codes and complaints.
///
///   player.headImg, player.headFrame              what they wear
///   player.playerBackground                       what the foyer looks out on
///   player.hasHeadImg, player.headFrames {id: 1}  what they have won
///   player.hasPlayerBackground {id: 1}            places that are open to them before their time
///   player.bonusRewardInfo.giftedId {box: 1}      gift boxes that were opened
namespace qel::protocol::setting {

enum Opcode : int {
  kChangeHeadImg = 10901,     // {headImg}: a row of "PlayerHead"
  kChangeHeadFrame = 10902,   // {headFrame}: a row of "Frame"
  kBugFeedback = 10903,       // {question}
  kExchangeCode = 10904,      // {content}: the outcome comes as a push
  kOpenGiftBox = 10905,       // {mythGiftId} -> {rewards}
  kChangeBackground = 10906,  // {playerBackground}: a row of "HomeBackground"
};

/// {status, rewards, frameId}: what became of a gift code. The player's data has changed by then.
inline constexpr int kPushCodeOutcome = 1090;

enum CodeStatus : int {
  kCodeGood = 0,
  kCodeUsed = 20007,
  kCodePassed = 20006,  // it counted for a time
  kCodeUnknown = 20010,
};

}  // namespace qel::protocol::setting
