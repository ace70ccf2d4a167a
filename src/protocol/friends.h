#pragma once

/// What client and server say to each other about friends.
///
///   player.friendInfo {applyCount, friendCount, given, taken}   gifts of today
///
/// A card is {rid, nickname, level, combat, topHeroesCombat, headImg, headFrame, vipLevel, clubName, slogan, groupId,
/// online, lastOfflineTime, paper}; friends' have canSend, canReceive, close and remark besides, applications a message
/// and applyTime, proposals recommendType and recommendFactor.
namespace qel::protocol::friends {

enum Opcode : int {
  kFriendList = 11401,        // {met: [rid]} -> {friends, applies, met: the cards of these}
  kFindFriends = 11402,       // {name} -> {players}; without a name those who might fit
  kApplyFriend = 11403,       // {rid, message} -> {joined}: the other had asked, too
  kAnswerApply = 11404,       // {rid, yes}
  kRemoveFriend = 11405,      // {rid}
  kBlackListPage = 11406,     // {start, count} -> {players, total}
  kAddToBlackList = 11407,    // {rid}
  kLeaveBlackList = 11408,    // {rid}
  kSimpleFriendInfo = 11409,  // {rid} -> {isFriend, close}
  kGiveGifts = 11410,         // {rids}
  kTakeGifts = 11411,         // {rids} -> {rewards}
  kFriendRemark = 11412,      // {rid, remark}
  kFriendPk = 11417,          // {rid} -> {records, won}
};

/// {}: somebody asked, accepted, or sent something.
inline constexpr int kPushFriends = 1140;

enum ResultCode : int {
  kFriendsFull = 20111,     // the player's own list
  kOthersFull = 20112,      // the other's list, or mat
  kNotForFriends = 20113,   // one of both wants nothing of the other
  kTooManyApplies = 20114,  // sent today
  kGiftLimit = 20115,
  kAlreadyFriends = 20116,
  kBadWords = 20117,
  kNoRoomForGifts = 20118,  // the player's Pep is full: they wait
};

}  // namespace qel::protocol::friends
