#pragma once

#include <cstdint>
#include <string>

#include "config/Rows.h"

namespace qel {

class World;

/// What a letter says and brings; texts are keys.
struct MailTemplateRow {
  static const RowKind kTable;
  std::string id, title, name, appellation, content, reward, icon;
  int quickGet = 0, topStatus = 0;
  // Seconds
  std::int64_t expireAfterRead = 0, expireTime = 0;
  COLUMNS(id, title, name, appellation, content, reward, icon, quickGet, topStatus, expireAfterRead, expireTime)
};

/// A letter, as protocol/mailbox.h describes it. Its words are MailText's.
struct Mail {
  std::int64_t id = 0;
  // A row of "MailTemplate"
  std::string mail;
  std::int64_t time = 0, expire = 0;
  bool isRead = false, isReceived = false;
  Value customData;
  // Entries, or the id of a row of "Reward"
  Value rewards;

  bool getIsRead() const { return isRead; }
  bool getIsReceiveItems() const { return isReceived; }
  bool isItemMailbox() const { return rewards.isText() ? !rewards.view().empty() : !rewards.empty(); }
  /// Its goods are still in it.
  bool waits() const { return isItemMailbox() && !isReceived; }
  /// Nobody keeps it any longer. In server seconds.
  bool hasRunOut(std::int64_t now) const { return expire && expire <= now; }
  /// Counts for the red point.
  bool isNews() const { return !isRead || waits(); }
  /// From which level on all rewards at once include its own; 0 for never.
  int getQuickGet(World& world) const;
  bool isQuick(World& world) const;

  FIELDS(id, mail, time, expire, isRead, isReceived, customData, rewards)
};

}  // namespace qel
