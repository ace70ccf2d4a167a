#pragma once

#include <cstdint>
#include <string>

#include "common/Value.h"

namespace qel {

class World;

/// Any other player, as lists of friends, applications and proposals show them.
class Friend {
 public:
  /// Takes what is there: a card of protocol/friends.h, or what other screens know of a player.
  void synchronize(World& world, const Value& data);

  /// What the player calls him.
  const std::string& shownName() const { return remark.empty() ? nickName : remark; }

  std::string rid, nickName, avatar, unionName, remark, headId, headFrameId, slogan, groupId, message;
  std::string recommendType, recommendFactor, recommendDesc;
  int level = 0, vipLevel = 0, familiarity = 0, unReadMsgCount = 0;
  double combat = 0, topHeroesCombat = 0;
  std::int64_t lastOfflineTime = 0, applyTime = 0;
  bool online = false, canSend = false, canReceive = false, paper = false;
  Value heroes;

 private:
  void setRecommendDesc(World& world);
};

}  // namespace qel
