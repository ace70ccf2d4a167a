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
  /// Adds a task without progress, unless the book has it already. Call measure() afterwards to count what the player
  /// has reached before.
  void begin(PlayerData& player, const std::string& id) const;
  /// Adds a task without progress, or sets back the progress of a task that the book has already.
  void beginAnew(PlayerData& player, const std::string& id) const;
  /// Counts what the player has done for all tasks in the book that ask for it.
  void count(PlayerData& player, const Deed& deed) const;
  /// Updates the progress of goals that can be measured, such as the player's level: see TaskGoal.
  void measure(PlayerData& player) const { count(player, {}); }
  /// Gives the player a task's reward. The answer has {rewards}, or the reason why the player can't have it.
  Answer claim(PlayerData& player, const std::string& id) const;
  /// Marks a task's reward as claimed, but leaves it to the caller to give it. Returns 0, or the ResultCode to refuse
  /// with.
  int take(PlayerData& player, const std::string& id) const;
  /// Returns the entries of all rewards that were earned and not claimed, and marks them as claimed. For the moment
  /// when the time for these tasks is over.
  Value takeUnclaimed(PlayerData& player) const;

 private:
  const Value& row(PlayerData& player, std::string_view id) const;
};

}  // namespace qel
