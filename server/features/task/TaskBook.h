#pragma once

#include <string>

#include "server/core/Server.h"

namespace qel {

/// A set of tasks. Each is a row of `table` with "Condition" and "Reward", and its state is in the player's data at
/// `path` + id, as {taskStatus, taskValues}. A feature with tasks of its own (a club, a ladder, an activity) keeps a
/// book of them:
///
///   const TaskBook book{"Task", "player.club.taskCenter."};
///   server.onDeed([=](PlayerData& player, const Deed& deed) { book.count(player, deed); });
///   book.begin(player, "Club_Task_1");                        // now it counts
///   return book.claim(player, request.params["taskId"].text());
struct TaskBook {
  std::string table;
  // The path in the player's data below which the tasks are stored. It ends with a dot.
  std::string path;

  /// Whether the player can do a task in so many days, today included. False while the function in "Unlock" is locked,
  /// for a task that asks for logins on more days, and on the last day for a task that is out of reach.
  bool isOpen(PlayerData& player, std::string_view id, std::int64_t days) const;
  /// Puts a task into the book unless it is there, with what the player has done for it already.
  void begin(PlayerData& player, const std::string& id) const;
  /// Begins a task anew, as on a new day.
  void beginAnew(PlayerData& player, const std::string& id) const;
  /// Counts what the player has done for all tasks in the book that ask for it.
  void count(PlayerData& player, const Deed& deed) const;
  /// Updates all values that follow from what the player has.
  void measure(PlayerData& player) const { count(player, {}); }
  /// Gives a task's reward: {rewards}, or the reason to refuse.
  Answer claim(PlayerData& player, const std::string& id) const;
  /// Like claim(), but the caller gives the reward: 0 when it may be taken, else the ResultCode to refuse with.
  int take(PlayerData& player, const std::string& id) const;
  /// Returns the entries of all rewards that were earned and not claimed, and marks them as claimed. For the moment
  /// when the time for these tasks is over.
  Value takeUnclaimed(PlayerData& player) const;

 private:
  const Value& row(PlayerData& player, std::string_view id) const;
};

}  // namespace qel
