#pragma once

#include <cstdint>
#include <string>

#include "common/Value.h"

namespace qel {

class World;

/// Another player, as the lists of friends, friend requests and suggestions show him.
class Friend {
 public:
  /// Takes the fields that `data` has: a card of protocol/friends.h, or what other screens know about a player.
  void synchronize(World& world, const Value& data);

  /// The name that the player gave him, or else his own.
  const std::string& shownName() const { return remark.empty() ? nickName : remark; }

  std::string rid, nickName, avatar, unionName, remark, headId, headFrameId, slogan, groupId, message;
  std::string recommendType, recommendFactor, recommendDesc;
  // `familiarity` counts the gifts between him and the player.
  int level = 0, vipLevel = 0, familiarity = 0, unReadMsgCount = 0;
  double combat = 0, topHeroesCombat = 0;
  // In server seconds; 0 when unknown.
  std::int64_t lastOfflineTime = 0, applyTime = 0;
  // `canSend`: the player can send him a gift today. `canReceive`: a gift of his waits. `isNeighbour`: the server plays
  // him, so he is no real player.
  bool online = false, canSend = false, canReceive = false, isNeighbour = false;
  Value heroes;

 private:
  void setRecommendDesc(World& world);
};

}  // namespace qel
