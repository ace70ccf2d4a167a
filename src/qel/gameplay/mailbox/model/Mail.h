#pragma once

#include <cstdint>
#include <string>

#include "config/Rows.h"

namespace qel {

class World;

/// A kind of letter: its texts, as text keys, and its rewards.
struct MailTemplateRow {
  static const RowKind kTable;
  std::string id, title, name, appellation, content, reward, icon;
  int quickGet = 0, topStatus = 0;
  // Seconds until the letter is deleted, after it was read or after it was sent.
  std::int64_t expireAfterRead = 0, expireTime = 0;
  COLUMNS(id, title, name, appellation, content, reward, icon, quickGet, topStatus, expireAfterRead, expireTime)
};

/// A letter, as protocol/mailbox.h describes it. MailText makes its texts.
struct Mail {
  std::int64_t id = 0;
  // A row of "MailTemplate"
  std::string mail;
  // Server seconds when the letter came and when it expires; `expire` is 0 until its lifetime begins.
  std::int64_t time = 0, expire = 0;
  bool isRead = false, isReceived = false;
  Value customData;
  // A list of rewards, or the id of a row of "Reward".
  Value rewards;

  bool getIsRead() const { return isRead; }
  bool getIsReceiveItems() const { return isReceived; }
  bool isItemMailbox() const { return rewards.isText() ? !rewards.view().empty() : !rewards.empty(); }
  /// Whether the letter has rewards that the player can still take.
  bool hasRewardsLeft() const { return isItemMailbox() && !isReceived; }
  /// Whether the letter has expired, at `now` in server seconds.
  bool hasExpired(std::int64_t now) const { return expire && expire <= now; }
  /// Whether the letter counts for the red point.
  bool isNews() const { return !isRead || hasRewardsLeft(); }
  /// The player's level from which on "take all" includes this letter; 0 for never.
  int getQuickGet(World& world) const;
  bool isTakenWithAll(World& world) const;

  FIELDS(id, mail, time, expire, isRead, isReceived, customData, rewards)
};

}  // namespace qel
