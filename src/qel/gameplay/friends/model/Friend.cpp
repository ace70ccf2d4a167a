/*
 * Merges what is known about a player into his record and derives the sentence that says why he is
 * suggested. Fields that the data leaves out keep their values, so a short card can follow a full
 * one.
 */
#include "qel/gameplay/friends/model/Friend.h"

#include "common/Fields.h"
#include "common/OneOf.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/World.h"

namespace qel {

void Friend::synchronize(World& world, const Value& data) {
  if (!data.isMap()) return;
  // `other` is a second name for the same field, tried only when `has` denies the first.
  const auto take = [&](auto& field, const char* key, const char* other = nullptr) {
    const Value& value = data.has(key) || !other ? data[key] : data[other];
    if (value.present()) fields::read(value, field);
  };
  take(rid, "rid", "id");
  take(nickName, "nickname");
  // Must follow `rid`: a player without a name is shown by his id.
  if (nickName.empty()) nickName = rid;
  take(level, "level");
  take(avatar, "avatar");
  take(combat, "combat");
  take(topHeroesCombat, "topHeroesCombat");
  take(lastOfflineTime, "lastOfflineTime", "offlineTime");
  take(vipLevel, "vip", "vipLevel");
  take(unionName, "clubName"), take(remark, "remark"), take(headId, "headImg", "headId"),
      take(headFrameId, "headFrame");
  take(applyTime, "applyTime");
  take(recommendType, "recommendType");
  take(recommendFactor, "recommendFactor");
  take(familiarity, "close");
  take(unReadMsgCount, "unReadMsgCount");
  take(slogan, "slogan");
  take(groupId, "groupId");
  take(message, "message");
  if (data.has("heroes")) heroes = data["heroes"];
  // These flags count even when they are false.
  const std::pair<const char*, bool*> flags[] = {
      {"online", &online}, {"canSend", &canSend}, {"canReceive", &canReceive}, {"paper", &isNeighbour}};
  for (const auto& [key, flag] : flags)
    if (data.contains(key)) *flag = data[key].present() && data[key].number(1) != 0;
  setRecommendDesc(world);
}

// Needs the freshly merged type and factor, so it runs last. An unknown type that gives an empty
// key leaves the old sentence standing.
void Friend::setRecommendDesc(World& world) {
  const Value& reasons = world.config().constant("Friend_Recommend_Desc");
  std::string key = reasons[recommendType].text();
  if (recommendType.empty()) {
    // The pick is random, so merging the same player twice can change his sentence.
    const Value& any = reasons["NoReason"];
    if (!any.empty()) key = oneOf(world.random(), any).text();
  } else if (recommendType == "Level") {
    // Factor "0" takes `at(1)`, any other factor takes `at(0)`.
    key = reasons["Level"].at(recommendFactor == "0" ? 1 : 0).text();
  }
  if (!key.empty()) recommendDesc = world.strings().get(key, Value::map({{"factor", recommendFactor}}));
}

}  // namespace qel
