#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/Value.h"
#include "qel/base/View.h"

namespace qel {

class Actor;

// The chat's own screens; what others open stands in api.h.

struct ChatMessageRef {
  std::int64_t message = 0;
  FIELDS(message)
};
inline constexpr Popup<ChatMessageRef> kOpenRedPocketView{"openRedPocketView"};

struct SendRedPocket {
  // The id of the item.
  std::string id;
  FIELDS(id)
};
inline constexpr Popup<SendRedPocket> kSendRedPocketView{"SendRedPocketView"};

inline constexpr Popup<> kDateBattlePopView{"DateBattlePopView"};

/// The result of a fight that somebody has shared, with a button to replay it.
struct ShownReport {
  // The id of the message.
  std::int64_t reportId = 0;
  // Empty for duels by invitation.
  std::string gameEnv;
  // Who fought, and whether the first of them won.
  std::vector<std::string> names;
  bool won = false;
  FIELDS(reportId, gameEnv, names, won)
};
inline constexpr Popup<ShownReport> kDateBattleReportResultView{"DateBattleReportResultView"};

/// {playerInfo, and a hero as protocol/chat.h describes it}
struct SharedHero {
  Value record;
  FIELDS(record)
};
inline constexpr Popup<SharedHero> kHeroShareShowView{"HeroShareShowView"};
/// {viewData: {nickName, relations, hero}}
inline constexpr View<SharedHero> kHeroRelationChatView{"HeroRelationChatView"};
/// All levels of one of a hero's relations.
struct RelationInfo {
  // A row of "HeroRelation".
  std::string id;
  int level = 0;
  FIELDS(id, level)
};
inline constexpr Popup<RelationInfo> kRelationInfoTipView{"RelationInfoTipView"};
/// Shows the hero of a message.
void showSharedHero(Actor& screen, std::int64_t message);

/// A complaint about what a player has written. `time` is the message's, in milliseconds.
struct ReportPlayer {
  std::string id, content;
  std::int64_t time = 0;
  FIELDS(id, content, time)
};
inline constexpr Popup<ReportPlayer> kChatReportPlayerView{"ChatReportPlayerView"};

}  // namespace qel
